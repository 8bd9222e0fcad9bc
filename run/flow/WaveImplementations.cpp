#include "run/flow/WaveImplementations.h"

#include "run/flow/StructureSpawnWaveHook.h"

namespace ombrik {

std::shared_ptr<StructureSpawnWaveHook> DefaultWaveImplementation::GetStructureSpawnWaveHook(
    std::shared_ptr<FightDetail> fight, Ref<SceneObject> cameraTracking) const {
    return std::make_shared<StructureSpawnWaveHook>(std::move(fight), cameraTracking);
}

std::shared_ptr<StructureSpawnWaveHook> TowerWaveImplementation::GetStructureSpawnWaveHook(
    std::shared_ptr<FightDetail> fight, Ref<SceneObject> cameraTracking) const {
    return std::make_shared<TowerStructureSpawnWaveHook>(std::move(fight), cameraTracking);
}

}  // namespace ombrik
