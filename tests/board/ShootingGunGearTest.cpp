/*
 * Plays fights on small boards to check a gear that fires whole magazines. Over a minute its
 * releases must match the rate it displays and its shots must reach an enemy, at several merge
 * tiers, and a later fight must not open with shots kept from the one before. The boards are laid
 * out as text, the gun is fetched by column and row, and the game state is set to Combat before
 * the enemy appears.
 */
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "board/modules/GearMergeModule.h"
#include "board/production/GearSpawnerController.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/data/Random.h"
#include "tests/Board.h"

namespace ombrik {
namespace {

using ShootingGunGearTest = BoardTest;
struct GunTest : BoardTest, testing::WithParamInterface<int> {};

TEST_P(GunTest, OnAStrongBoardFillsAsManyMagazinesAsItPromisesAndAllItsGunsHit) {
    Place(
        "ProductionFour ProductionFour ProductionFour Spinner\nSpinner ProductionFour UZI ProductionFour\n"
        ". Spinner ProductionFour Spinner");
    const auto gun = GearAt(2, 1).As<GearSpawnerController>();
    // The parameters 0, 1 and 2 are numbers of merges, so the first case plays the gun unmerged.
    for (int merges = 0; merges < GetParam(); ++merges) gun->MergeModule().IncrementMergeTier();
    Wait(0.1);
    Random::Shared().Seed(1);  // some shots go astray
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const auto enemy =
        Assets::Load<ScriptableTroop>("battle/troops/Caveman")
            ->InstantiateAndInitializeTroop(false, 1e7f, 1, 1, SuperHyperTier::None, Vec3{2, 0, 0});
    enemy->MovementController->AddMovementBlocker(this);  // there is always somebody to shoot at
    int hits = 0;
    enemy->HealthController->OnHealthChanged.Add([&](auto&&...) { ++hits; });
    Wait(60);
    const int magazines = gun->NumberOfReleases();
    // The displayed value is taken as releases per second: 0.5 promises 30 magazines in the 60
    // seconds, and 26 to 34 would pass.
    EXPECT_NEAR(static_cast<float>(magazines) / (60 * gun->LastDisplayValue()), 1, 0.15f);
    // The shift doubles the bound with each merge, to more than 3, 6 or 12 hits for each magazine.
    EXPECT_GT(hits, 3 * (1 << GetParam()) * magazines) << "each gun has twelve shots";
}
TEST_F(ShootingGunGearTest, AGunBeginsNoFightWithTheMagazineOfTheLast) {
    Place("Spinner ProductionSeven UZI");
    const auto gun = GearAt(2, 0).As<GearSpawnerController>();
    const auto fight = [] {
        GameStateManager::Instance()->SetGameState(GameState::Combat);
        return Assets::Load<ScriptableTroop>("battle/troops/Structure")
            ->InstantiateAndInitializeTroop(false, 1e7f, 1, 1, SuperHyperTier::None, Vec3{2, 0, 0});
    };
    fight();
    ASSERT_TRUE(StepUntil([&] { return gun->NumberOfReleases() > 0; }));
    GameStateManager::Instance()->SetGameState(GameState::Store);
    Wait(0.5);
    const auto enemy = fight();
    Wait(1.5);
    EXPECT_FALSE(enemy->HealthController->IsHurt());
}

INSTANTIATE_TEST_SUITE_P(Merges, GunTest, testing::Values(0, 1, 2));

}  // namespace
}  // namespace ombrik
