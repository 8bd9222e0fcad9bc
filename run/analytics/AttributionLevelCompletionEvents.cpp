/*
 * Looks up a completed level among the milestones and, if it is there, sends the first token of
 * its pair to two analytics providers.
 */
#include "run/analytics/AttributionLevelCompletionEvents.h"

#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(AttributionMilestones, Tokens)

void AttributionLevelCompletionEvents::TrackIfMilestone(int completedLevel) {
    const auto milestones = Assets::Load<AttributionMilestones>("sdk/Milestones");
    const auto found = milestones->Tokens.find(completedLevel);
    if (found == milestones->Tokens.end()) return;
    const std::string& token = found->second[0];
    Log::Information(
        Format("[AttributionLevelCompletion] Level {0} milestone hit — token: {1}", completedLevel, token));
    // The token itself serves as the event's name, so it must match the asset's text exactly.
    Grindle::TrackCustomEventWithContext(
        token, {}, {}, {AnalyticsProvider::Attribution, AnalyticsProvider::TeskerAnalytics});
}

}  // namespace ombrik
