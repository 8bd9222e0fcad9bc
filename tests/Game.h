#pragma once

#include <gmock/gmock.h>

#include <chrono>

#include "framework/BaseGameContext.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/CheatSettings.h"

namespace ombrik {

// Frames are simulated faster than the disk and the local server can work. So each one waits for them a
// moment, and on a busy machine there are more frames.
template <class Condition>
bool StepUntil(Condition condition) {
    const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    for (int frame = 0; frame < 1800 || std::chrono::steady_clock::now() < patience; ++frame) {
        if (condition()) return true;
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(1.0 / 60);
    }
    return condition();
}

// The whole game, started as a new player starts it.
class GameTest : public testing::Test {
protected:
    GameTest() {
        Engine::Reset();
        CheatSettings::PlayWithoutLessons();
        Scenes::Load("Boot");
        const bool hasStarted = StepUntil([] { return Scenes::Find("MainScene") != nullptr; });
        if (!hasStarted) throw Error("The game does not start.");
    }
    ~GameTest() override { Engine::Reset(); }

    LogCapture log;
};

}  // namespace ombrik
