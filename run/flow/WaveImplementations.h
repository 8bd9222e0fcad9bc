#pragma once

#include "run/flow/IWave.h"

namespace ombrik {

// Campaign and boss.
class DefaultWaveImplementation : public IWaveImplementation {
public:
    std::shared_ptr<StructureSpawnWaveHook> GetStructureSpawnWaveHook(
        std::shared_ptr<FightDetail> fight, Ref<SceneObject> cameraTracking) const override;
    std::shared_ptr<IWaveHook> GetPerkSelectionWaveHook(const FightDetail&) const override { return nullptr; }
};

class TowerWaveImplementation : public IWaveImplementation {
public:
    std::shared_ptr<StructureSpawnWaveHook> GetStructureSpawnWaveHook(
        std::shared_ptr<FightDetail> fight, Ref<SceneObject> cameraTracking) const override;
    // No perks can be had yet.
    std::shared_ptr<IWaveHook> GetPerkSelectionWaveHook(const FightDetail&) const override { return nullptr; }
};

}  // namespace ombrik
