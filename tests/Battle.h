/*
 * Loads the battle scene into a reset engine and steps it until the opening battle has an outcome,
 * so that a test finds an empty field. Tests then release units and let time pass with Wait, which
 * is what moves the simulation on.
 */
#pragma once

#include <gmock/gmock.h>

#include <string>

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "debug/scenes/BattleTrial.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "tests/LeftOnField.h"

namespace ombrik {

// An empty battlefield, ten units wide, in the middle of a combat.
class BattlefieldTest : public testing::Test {
protected:
    BattlefieldTest() {
        Engine::Reset();
        const auto loading = Scenes::Load("Battle");
        while (BattleTrial::Outcome().empty()) {  // the scene begins with a battle without armies
            Engine::Step(Frame);
            if (loading->IsDone()) loading->Done().Result();  // raises the error that prevents the battle
        }
    }
    ~BattlefieldTest() override { Engine::Reset(); }

    static constexpr double Frame = 1.0 / 60;
    static void Wait(double seconds) {
        // Half a frame of tolerance absorbs the rounding errors of the sum: half a second gives 30
        // steps, never a 31st, and zero seconds give none.
        for (double passed = 0; passed < seconds - Frame / 2; passed += Frame) Engine::Step(Frame);
    }

    static Ref<TroopController> Release(bool isAlly, Vec3 place, const std::string& troop = "Caveman") {
        return Assets::Load<ScriptableTroop>("battle/troops/" + troop)
            ->InstantiateAndInitializeTroop(isAlly, 100, 1, 1, SuperHyperTier::None, place);
    }
    // A unit without skills.
    static Ref<TroopController> ReleaseDummy(bool isAlly, Vec3 place) {
        const auto unit = Release(isAlly, place);
        // This has to follow the release, which sets the unit up from its troop's definition.
        unit->TargetStrategy = TargetingStrategies::None;
        unit->AIModule->ForceUseSkills({});
        unit->MovementController->AddMovementBlocker(&*unit->MovementController);
        unit->HealthController->Initialize(100);
        return unit;
    }

    // Members exist before the constructor's body runs and outlast the destructor's, so this one
    // is there while the scene loads, too.
    LogCapture log;
};

}  // namespace ombrik
