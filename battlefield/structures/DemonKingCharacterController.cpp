/*
 * Counts a cooldown down during combat and then places a new object a random distance in front of
 * its owner, passing on the owner's power and side. The countdown starts from
 * _specialAttackCooldown and is refilled from _spawnCooldown.
 */
#include "battlefield/structures/DemonKingCharacterController.h"

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/structures/SummonedTroop.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(DemonKingCharacterController, _spawnCooldown, _spawnObject, _specialAttackCooldown)

void DemonKingCharacterController::Update() {
    // Outside combat the countdown pauses and keeps its value.
    if (!IsInCombat()) return;
    if (_specialAttackCooldown > 0) {
        _specialAttackCooldown -= static_cast<float>(Clock::DeltaTime());
        return;
    }
    _specialAttackCooldown = _spawnCooldown;
    const auto king = Owner()->GetComponent<TroopController>();
    const float ahead = Random::Shared().Float(1, 4);
    // Forward is to the right for allies and to the left for enemies: from X 10, a distance of 2.5
    // gives 12.5 or 7.5.
    const Vec3 place{Owner()->Position().X + (king->IsAlly() ? ahead : -ahead),
                     TroopHelper::GetCharacterManager(king->IsAlly())->GetYSpawn(), 0};
    if (const auto troop = Instantiate(_spawnObject, place)->GetComponent<SummonedTroop>()) {
        troop->SummonerPower = king->Power;
        troop->IsAlly = king->IsAlly();
    }
}

}  // namespace ombrik
