#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "board/production/GearSpawnerController.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/data/Random.h"
#include "tests/Board.h"

namespace ombrik {
namespace {

struct GunTest : BoardTest, testing::WithParamInterface<std::pair<std::string, int>> {};

TEST_P(GunTest, OnAStrongBoardFillsAsManyMagazinesAsItPromisesAndAllItsGunsHit) {
    const auto [name, guns] = GetParam();
    Place(std::string("ProductionFour ProductionFour ProductionFour Spinner\nSpinner ProductionFour ") +
          name + " ProductionFour\n. Spinner ProductionFour Spinner");
    Wait(0.1);
    const auto gun = GearAt(2, 1).As<GearSpawnerController>();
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
    EXPECT_NEAR(static_cast<float>(magazines) / (60 * gun->LastDisplayValue()), 1, 0.15f);
    EXPECT_GT(hits, 3 * guns * magazines) << "each gun has twelve shots";
}
INSTANTIATE_TEST_SUITE_P(Tiers, GunTest, testing::Values(std::pair{"UZI", 1}, std::pair{"UZI*2", 2}));

}  // namespace
}  // namespace ombrik
