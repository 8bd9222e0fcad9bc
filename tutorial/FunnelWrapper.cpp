/*
 * Sends a funnel step to analytics and then adds it to the saved list that is searched before the
 * next sending.
 */
#include "tutorial/FunnelWrapper.h"

#include <algorithm>

#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

namespace {

bool HasSent(const GameVariables& save, const std::string& step) {
    const auto& steps = save.CompletedTutorialFunnelSteps;
    return std::ranges::find(steps, step) != steps.end();
}

}  // namespace

void FunnelWrapper::TrackFunnel(const std::string& funnel, const std::string& step, const Json& properties) {
    // Nothing is recorded here either, so a step held back can still be sent later.
    if (AccessProcess::IsGranted() && !CheatSettings::IsFunnelTrackingEnabled()) return;
    const auto save = GetData<GameVariables>();
    // Without a save the sending could not be remembered, so nothing is sent.
    if (step.empty() || !save || HasSent(*save, step)) return;
    Grindle::TrackFunnel(funnel, step, properties);
    save->CompletedTutorialFunnelSteps.push_back(step);
    save->Save();
}

}  // namespace ombrik
