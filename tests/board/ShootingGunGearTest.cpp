#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "tests/Board.h"

namespace ombrik {
namespace {

TEST_F(BoardTest, GunsHitTheEnemiesOnTheField) {
    Place(". . . . . .\n. Spinner ProductionTwo UZI . .\n. . . . . .\n. . . . . .");
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    const auto enemy =
        Assets::Load<ScriptableTroop>("battle/troops/Caveman")
            ->InstantiateAndInitializeTroop(false, 100, 1, 1, SuperHyperTier::None, Vec3{2, 0, 0});
    enemy->MovementController->AddMovementBlocker(&*enemy);
    Wait(10);
    EXPECT_TRUE(!enemy || enemy->HealthController->Health() < enemy->HealthController->MaxHealth());
}

}  // namespace
}  // namespace ombrik
