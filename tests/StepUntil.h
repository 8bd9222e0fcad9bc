#pragma once

#include <chrono>

#include "platform/scene/Engine.h"
#include "platform/system/MainThread.h"

namespace ombrik {

// Steps frames of that many seconds until the condition holds, and says whether it does. Frames are simulated faster than
// disks and servers can work, so each one waits for them a moment, and on a busy machine there are more frames.
template <class Condition>
bool StepUntil(Condition condition, double seconds = 1.0 / 60) {
    const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(60);  // of busy machines
    for (int frame = 0; frame < 1800 || std::chrono::steady_clock::now() < patience; ++frame) {
        if (condition()) return true;
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(seconds);
    }
    return condition();
}

}  // namespace ombrik
