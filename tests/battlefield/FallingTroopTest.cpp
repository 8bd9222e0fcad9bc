/*
 * Follows things thrown onto the battlefield until they turn into a unit or a spell. Throw makes a
 * falling unit and subscribes to OnSpawned before any frame runs, so that landed is filled on
 * touchdown. A falling object and what comes of it are separate: the first is gone once the second
 * is there.
 */
#include "battlefield/units/FallingTroopController.h"

#include "battlefield/spells/ASpell.h"
#include "battlefield/units/TroopStatsModule.h"
#include "platform/physics/Rigidbody.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

class FallingTroopTest : public BattlefieldTest {
protected:
    // Drops a unit from above the middle of the field.
    Ref<FallingTroopController> Throw(bool isAlly, Vec3 from = {0, 3, 0}) {
        const auto falling =
            Assets::Load<ScriptableTroop>("battle/troops/Caveman")
                ->InstantiateAndInitializeFallingTroop(isAlly, 100, 2, 3, SuperHyperTier::None);
        falling->Owner()->SetPosition(from);
        falling->OnSpawned.Add([this](TroopController& unit) { landed = &unit; });
        return falling;
    }

    Ref<TroopController> landed;
};

TEST_F(FallingTroopTest, BecomesTheUnitWhereItComesDown) {
    const auto falling = Throw(false);
    falling->OverrideYPosition(0.5f);
    Wait(0.3);
    EXPECT_TRUE(falling);
    EXPECT_FALSE(landed);
    EXPECT_LT(falling->Owner()->Find("Body")->LocalRotation().Rotate({1, 0, 0}).X, 0);  // looks to the left
    // Stops in the very frame of the landing, before the unit can walk off, and gives up after 180
    // frames.
    for (int frame = 0; frame < 180 && !landed; ++frame) Engine::Step(Frame);
    ASSERT_TRUE(landed);
    EXPECT_FALSE(falling);
    EXPECT_FALSE(landed->IsAlly());
    EXPECT_NEAR(landed->Owner()->Position().Y, 0.5f, 0.02f);
    EXPECT_EQ(landed->Power, 100);
    // Made with the same arguments but without the fall, as a measure: both ways must lead to the
    // same health and damage.
    const auto walker = Assets::Load<ScriptableTroop>("battle/troops/Caveman")
                            ->InstantiateAndInitializeTroop(false, 100, 2, 3, SuperHyperTier::None, {});
    EXPECT_EQ(landed->HealthController->MaxHealth(), walker->HealthController->MaxHealth());
    EXPECT_EQ(landed->StatsModule->GetStatValue(StatNames::DAMAGE),
              walker->StatsModule->GetStatValue(StatNames::DAMAGE));
}

TEST_F(FallingTroopTest, RisesAboveItsLandingPlaceWhenItMust) {
    // Starts at -2 with its landing place at 0, so it can only come down there if it first rises
    // above it.
    const auto falling = Throw(true, {0, -2, 0});
    falling->OverrideVelocityProfile({});
    falling->OverrideYPosition(0);
    falling->GuaranteeUpwardArc();
    float speed = 0;
    // Takes the speed at the moment of the throw, before gravity has eaten into it. If the event
    // did not come, it would stay 0 and fail the check.
    falling->OnThrown.Add([&] { speed = falling->Owner()->GetComponent<Rigidbody>()->Velocity.Y; });
    Wait(0.1);
    EXPECT_GE(speed, 7);
    Wait(2);
    EXPECT_TRUE(landed);
}

TEST_F(FallingTroopTest, WhatAGearThrowsKeepsItsPower) {
    const auto thrown =
        Instantiate(Assets::Load<SceneObject>("board/ThrownTNT"))->GetComponent<FallingEntityController>();
    thrown->SetSpawnObject(Assets::Load<SceneObject>("battle/spells/TNT"));
    thrown->SetPower(80);
    thrown->Owner()->SetPosition({0, 3, 0});
    // Ends as soon as the thrown object is gone, so the spell is looked up right after it appears.
    for (int frame = 0; frame < 180 && thrown; ++frame) Engine::Step(Frame);
    const auto spell = Scenes::FindFirst<ASpell>();
    ASSERT_TRUE(spell);
    EXPECT_EQ(spell->Power(), 80);
}

TEST_F(FallingTroopTest, WaitsForItsDelayAndVanishesWithTheCombat) {
    const auto late = Throw(true);
    late->OverrideVelocityProfile({.DelayTimer = 2});
    Wait(1.9);
    EXPECT_TRUE(late);
    // Set 0.1 seconds before the delay of 2 runs out. The check follows at 2.1, when the fall
    // would otherwise have begun.
    GameStateManager::Instance()->SetGameState(GameState::Store);
    Wait(0.2);
    EXPECT_FALSE(late);
    EXPECT_FALSE(landed);
}

}  // namespace
}  // namespace ombrik
