#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "tests/Board.h"

namespace ombrik {
namespace {

struct GunTest : BoardTest, testing::WithParamInterface<const char*> {};

// A merged gear has several guns, all of which have to aim.
TEST_P(GunTest, HitsTheEnemiesOnTheField) {
    Place(std::string(". . . . . .\n. Spinner ProductionTwo ") + GetParam() +
          " . .\n. . . . . .\n. . . . . .");
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const auto enemy =
        Assets::Load<ScriptableTroop>("battle/troops/Caveman")
            ->InstantiateAndInitializeTroop(false, 100, 1, 1, SuperHyperTier::None, Vec3{2, 0, 0});
    enemy->MovementController->AddMovementBlocker(&*enemy);
    Wait(10);
    EXPECT_TRUE(!enemy || enemy->HealthController->Health() < enemy->HealthController->MaxHealth());
}
INSTANTIATE_TEST_SUITE_P(Tiers, GunTest, testing::Values("UZI", "UZI*2"));

}  // namespace
}  // namespace ombrik
