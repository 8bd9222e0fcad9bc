#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "board/production/GearSpawnerController.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/data/Random.h"
#include "tests/Board.h"

namespace ombrik {
namespace {

struct GunTest : BoardTest, testing::WithParamInterface<const char*> {
    static Ref<TroopController> PlaceEnemy(float power) {
        const auto enemy =
            Assets::Load<ScriptableTroop>("battle/troops/Caveman")
                ->InstantiateAndInitializeTroop(false, power, 1, 1, SuperHyperTier::None, Vec3{2, 0, 0});
        enemy->MovementController->AddMovementBlocker(&*enemy);
        return enemy;
    }
};

// A merged gear has several guns, all of which have to aim.
TEST_P(GunTest, HitsTheEnemiesOnTheField) {
    Place(std::string(". . . . . .\n. Spinner ProductionTwo ") + GetParam() +
          " . .\n. . . . . .\n. . . . . .");
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const auto enemy = PlaceEnemy(100);
    Wait(10);
    EXPECT_TRUE(!enemy || enemy->HealthController->Health() < enemy->HealthController->MaxHealth());
}

TEST_P(GunTest, OnAStrongBoardFillsAsManyMagazinesAsItPromises) {
    Place(std::string("ProductionFour ProductionFour ProductionFour Spinner\nSpinner ProductionFour ") +
          GetParam() + " ProductionFour\n. Spinner ProductionFour Spinner");
    Wait(0.1);
    const auto gun = GearAt(2, 1).As<GearSpawnerController>();
    Random::Shared().Seed(1);  // whom it aims at decides how long it turns
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    for (int i = 0; i < 60; ++i) {  // there is always somebody to shoot at
        if (TroopHelper::GetAllyTroops(false).size() < 3) PlaceEnemy(1e7f);
        Wait(1);
    }
    EXPECT_NEAR(static_cast<float>(gun->NumberOfReleases()) / (60 * gun->LastDisplayValue()), 1, 0.15f);
}
INSTANTIATE_TEST_SUITE_P(Tiers, GunTest, testing::Values("UZI", "UZI*2"));

}  // namespace
}  // namespace ombrik
