/*
 * Boots the game in a reset engine and steps it until the main scene exists, so that a test's body
 * begins in a running game. The lessons are switched off after the reset and before the boot scene
 * loads.
 */
#pragma once

#include <gmock/gmock.h>

#include "framework/BaseGameContext.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "sdk_bridge/CheatSettings.h"
#include "tests/StepUntil.h"

namespace ombrik {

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
