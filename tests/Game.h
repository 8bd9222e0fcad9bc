#pragma once

#include <gmock/gmock.h>

#include "framework/OmbrikContext.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {

// The whole game, started as a new player starts it.
class GameTest : public testing::Test {
protected:
    GameTest() {
        Engine::Reset();
        Scenes::Load("Boot");
        const bool hasStarted = StepUntil([] { return Scenes::Find("MainScene") != nullptr; });
        if (!hasStarted) throw Error("The game does not start.");
    }
    ~GameTest() override { Engine::Reset(); }

    template <class Condition>
    static bool StepUntil(Condition condition) {
        for (int frame = 0; frame < 600 && !condition(); ++frame) Engine::Step(1.0 / 60);
        return condition();
    }

    LogCapture log;
};

}  // namespace ombrik
