/*
 * A hook in the input phase ends the engine's pause once per request; while frames catch up, the
 * request stays waiting.
 */
#include "trials/PutAside.h"

#include <utility>

#include "platform/scene/Engine.h"
#include "platform/scene/ScreenFrame.h"

namespace ombrik {

namespace {

bool isTakenUp = false;
const FrameHook takeUp(FramePhase::Input, 0, [] {
    if (!ScreenFrame::IsCatchingUp() && std::exchange(isTakenUp, false)) Engine::SetPaused(false);
});

}  // namespace

void TakeUpInNextFrame() { isTakenUp = true; }

}  // namespace ombrik
