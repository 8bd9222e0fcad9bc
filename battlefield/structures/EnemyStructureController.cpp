/*
 * Watches a structure during combat, wears its health down once its side has nobody else left, and
 * handles its fall. OnCreated fills in the references that content left empty, and OnFirstFrame
 * subscribes to the kill event and fetches both managers, which IsLeftAlone needs. The follow-up
 * to a kill is OnAfterKillAnimation, called directly or handed to the chest.
 */
#include "battlefield/structures/EnemyStructureController.h"

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/units/TroopController.h"
#include "common/pooling/ResourceManager.h"
#include "framework/popups/PopupSystem.h"
#include "platform/core/Clock.h"
#include "platform/core/Error.h"
#include "platform/data/Describe.h"
#include "run/hud/MiniBossCollectableHead.h"

namespace ombrik {

DESCRIBE(EnemyStructureController, _type, _spawnTransform, (_healthController, Optional), _spawnOffset,
         _originOffsetForDamage, _decayStrategy, (_fire, Optional), DamageWhenNoAllies, DropChest)

void EnemyStructureController::Heal() { _healthController->Initialize(_healthController->MaxHealth()); }

void EnemyStructureController::OnCreated() {
    if (!_healthController) _healthController = Owner()->GetComponent<TroopHealthController>();
    if (!_spawnTransform) _spawnTransform = Owner();
    if (const auto unit = Owner()->GetComponent<TroopController>()) unit->CanPushMovementControllers = false;
}

void EnemyStructureController::OnFirstFrame() {
    // OnKilled is virtual, so this one subscription also reaches the override of a derived class.
    _healthController->OnKilled.Add(this, &EnemyStructureController::OnKilled);
    _enemyManager = CharacterManagerContainer::Instance()->EnemyManager;
    _allyManager = CharacterManagerContainer::Instance()->AllyManager;
}

void EnemyStructureController::Update() {
    // The order matters: the managers are only asked during combat and only for structures that
    // can decay.
    const bool crumbles = DamageWhenNoAllies && IsInCombat() && IsLeftAlone();
    if (_fire) _fire->SetActive(crumbles);
    if (!crumbles) return;
    constexpr double shareOfASecond = 0.1;
    // Scaled by the frame time to a tenth of the maximum per second: 500 health loses 50 a second
    // and is gone after about 10 seconds without healing.
    _healthController->DamageThis(_healthController->MaxHealth() * shareOfASecond * Clock::DeltaTime());
}

bool EnemyStructureController::IsLeftAlone() const {
    // One character may still be there, but none may be waiting to spawn.
    const bool isLast =
        _enemyManager->AllCharacters().size() <= 1 && _enemyManager->NumSpawnsRemaining() <= 0;
    switch (_decayStrategy) {
        case DecayStrategy::DecayWhenNoAllies:
            return isLast && _allyManager->AllCharacters().empty();
        case DecayStrategy::DecayWhenNoEnemiesRemaining:
            return isLast;
    }
    // Reached only with a value outside the two strategies, since both cases return.
    throw OutOfRangeError("A structure can't decay like that: " + NameOf(_decayStrategy) + ".");
}

void EnemyStructureController::OnKilled(TroopHealthController&) {
    // A trial battle has nowhere to show what a chest holds.
    if (!DropChest || !PopupSystem::Current()) {
        if (OnAfterKillAnimation) OnAfterKillAnimation();
        return;
    }
    if (const auto chest = ResourceManager::SpawnFromPool("StructureChest", _spawnTransform->Position()))
        chest->GetComponent<MiniBossCollectableHead>()->Initialize(nullptr, true, OnAfterKillAnimation);
}

}  // namespace ombrik
