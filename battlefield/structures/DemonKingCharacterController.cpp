#include "battlefield/structures/DemonKingCharacterController.h"

#include "battlefield/structures/SummonedTroop.h"
#include "battlefield/units/TroopController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"
#include "run/flow/CharacterManagerContainer.h"
#include "run/flow/GameStateManager.h"

namespace ombrik {

DESCRIBE(DemonKingCharacterController, _spawnCooldown, _spawnObject, _specialAttackCooldown)

void DemonKingCharacterController::Update() {
    if (GameStateManager::Instance()->CurrentGameState() != GameState::Combat) return;
    if (_specialAttackCooldown > 0) {
        _specialAttackCooldown -= static_cast<float>(Clock::DeltaTime());
        return;
    }
    _specialAttackCooldown = _spawnCooldown;
    const float x = Owner()->Position().X + Random::Shared().Float(-4, -1);
    const auto spawned = Instantiate(
        _spawnObject, Vec3{x, CharacterManagerContainer::Instance()->EnemyManager->GetYSpawn(), 0});
    if (const auto troop = spawned->GetComponent<SummonedTroop>())
        troop->SummonerPower = Owner()->GetComponent<TroopController>()->Power;
}

}  // namespace ombrik
