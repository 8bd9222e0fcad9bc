/*
 * Makes the hooks in which kinds of waves differ: the one that spawns a structure and the one that
 * offers a perk. Each structure request gives a new hook, while a perk request may give null,
 * which the registration in WaveService ignores.
 */
#include "run/flow/WaveImplementations.h"

#include "run/flow/StructureSpawnWaveHook.h"
#include "run/flow/WaveHooks.h"
#include "run/generation/FightDetail.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

std::shared_ptr<StructureSpawnWaveHook> DefaultWaveImplementation::GetStructureSpawnWaveHook(
    std::shared_ptr<FightDetail> fight, Ref<SceneObject> cameraTracking) const {
    return std::make_shared<StructureSpawnWaveHook>(std::move(fight), cameraTracking);
}

std::shared_ptr<StructureSpawnWaveHook> TowerWaveImplementation::GetStructureSpawnWaveHook(
    std::shared_ptr<FightDetail> fight, Ref<SceneObject> cameraTracking) const {
    return std::make_shared<TowerStructureSpawnWaveHook>(std::move(fight), cameraTracking);
}

std::shared_ptr<IWaveHook> TowerWaveImplementation::GetPerkSelectionWaveHook(const FightDetail& fight) const {
    const auto perks = CurrentMode()->TryGetModuleOfType<IPerkModeModule>();
    if (!perks || !perks->Enable()) return nullptr;
    const auto* rule = fight.TryGetExtraFightRule<FightCheckpointComponent>();
    // A fight without a checkpoint rule still gets its perk. It is withheld only if the rule is
    // there, says that this is no checkpoint, and the mode limits perks to checkpoints.
    if (rule && !rule->IsCheckpoint() && perks->PlayOnlyOnCheckpoint()) return nullptr;
    return std::make_shared<PerkSelectionWaveHook>();
}

}  // namespace ombrik
