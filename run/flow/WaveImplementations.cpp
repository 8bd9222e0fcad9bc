#include "run/flow/WaveImplementations.h"

namespace ombrik {

// Joins here together with its hook.
std::shared_ptr<StructureSpawnWaveHook> DefaultWaveImplementation::GetStructureSpawnWaveHook(
    std::shared_ptr<FightDetail>, Ref<SceneObject>) const {
    return nullptr;
}

}  // namespace ombrik
