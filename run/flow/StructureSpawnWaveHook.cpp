/*
 * Puts up the enemy structure of a fight, and replaces it when the step runs again. Execute clears
 * away the one it made before, then SpawnStructure builds another from the fight's data and places
 * it relative to the tracked camera object. Nothing is awaited, so the returned task is already
 * complete.
 */
#include "run/flow/StructureSpawnWaveHook.h"

#include <utility>

#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "run/flow/EnemyManager.h"
#include "run/generation/FightDetail.h"

namespace ombrik {

DESCRIBE(WavesSettings, StructureSpawnOffset, HeroBuildingStructureSpawnOffset)

Vec2 StructureSpawnWaveHook::GlobalSpawnOffset() {
    const auto settings = Assets::Load<WavesSettings>("run/Waves");
    return GetSiegeTowerService()->PlayerTower() ? settings->HeroBuildingStructureSpawnOffset
                                                 : settings->StructureSpawnOffset;
}

Task<> StructureSpawnWaveHook::Execute(CancellationToken, bool isRevive) {
    if (_spawnedStructure) {  // removed without a death, which would pay the player
        const auto unit = _spawnedStructure->Owner()->GetComponent<TroopController>();
        TroopHelper::GetCharacterManager(false)->UnregisterTroop(*unit);
        unit->OnCharacterKilled.RemoveAll();
        Destroy(unit->Owner());
    }
    SpawnStructure(isRevive);
    return Task<>::Completed();
}

void StructureSpawnWaveHook::SpawnStructure(bool isRevive) {
    // Only the first structure is placed ahead, since the camera has yet to travel there. With an
    // offset of 2 in all, it stands at camera + OFFSET_PER_FIGHT + 2; once the camera has moved by
    // OFFSET_PER_FIGHT, a later one at camera + 0 + 2 takes the same place.
    const float distance = std::exchange(_firstSpawn, false) ? Distance() : 0;
    const auto unit = _wave->Structure->InstantiateAndInitializeTroop(
        false, _wave->FightGearPower, _wave->StructureHealthMultiplier(), 1, SuperHyperTier::None);
    const auto object = unit->Owner();
    _spawnedStructure = object->GetComponent<EnemyStructureController>();
    // A boss has no such component in its template, but here the end of the fight depends on it.
    if (!_spawnedStructure) _spawnedStructure = object->AddComponent<EnemyStructureController>();
    const Vec2 offset = GlobalSpawnOffset() + _spawnedStructure->SpawnOffset();
    object->SetPosition({_cameraTracking->Position().X + distance + offset.X, offset.Y, 0});

    const auto* parent = _wave->TryGetExtraFightRule<StructureParentComponent>();
    // The first fight's structure, and one put up again after a revive, keep the place computed
    // above. For others the parent's offset comes on top of it.
    if (!parent || _wave->FightIndex() == 0 || isRevive) return;
    object->SetParent(parent->GetParent(), true);
    object->SetPosition(object->Position() + parent->GetOffset());
}

}  // namespace ombrik
