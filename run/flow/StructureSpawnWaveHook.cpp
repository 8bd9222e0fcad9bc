#include "run/flow/StructureSpawnWaveHook.h"

#include <utility>

#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/units/TroopController.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/scene/SceneObject.h"
#include "run/generation/FightDetail.h"

namespace ombrik {

namespace {

constexpr Vec2 structureSpawnOffset{2, -2};  // from the middle of the view

}  // namespace

Task<> StructureSpawnWaveHook::Execute(CancellationToken, bool isRevive) {
    if (_spawnedStructure) Destroy(_spawnedStructure->Owner());  // it wasn't beaten: nobody is paid for it
    SpawnStructure(isRevive);
    return Task<>::Completed();
}

void StructureSpawnWaveHook::SpawnStructure(bool isRevive) {
    const float distance = std::exchange(_firstSpawn, false) ? Distance() : 0;
    const auto unit = _wave->Structure->InstantiateAndInitializeTroop(
        false, _wave->FightGearPower, HealthMultiplier(), 1, SuperHyperTier::None);
    const auto object = unit->Owner();
    _spawnedStructure = object->GetComponent<EnemyStructureController>();
    const Vec2 offset = structureSpawnOffset + _spawnedStructure->SpawnOffset();
    object->SetPosition({_cameraTracking->Position().X + distance + offset.X, offset.Y, 0});

    const auto* parent = _wave->TryGetExtraFightRule<StructureParentComponent>();
    if (!parent || _wave->FightIndex() == 0 || isRevive) return;
    object->SetParent(parent->GetParent(), true);
    object->SetPosition(object->Position() + parent->GetOffset());
}

float TowerStructureSpawnWaveHook::HealthMultiplier() const {
    const auto* rule = Wave()->TryGetExtraFightRule<StructureHealthMultiplierComponent>();
    return rule ? rule->GetStructureHealthMultiplier() : 1;
}

}  // namespace ombrik
