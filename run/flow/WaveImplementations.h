/*
 * Lets a kind of wave choose its own structure and perk hooks through virtual methods. The default
 * offers no perk at all; the tower variant overrides both choices and decides on the perk by mode
 * and fight, so callers have to accept null from either class.
 */
#pragma once

#include "run/flow/IWave.h"

namespace ombrik {

// For the campaign and for bosses.
class DefaultWaveImplementation : public IWaveImplementation {
public:
    std::shared_ptr<StructureSpawnWaveHook> GetStructureSpawnWaveHook(
        std::shared_ptr<FightDetail> fight, Ref<SceneObject> cameraTracking) const override;
    std::shared_ptr<IWaveHook> GetPerkSelectionWaveHook(const FightDetail&) const override { return nullptr; }
};

class TowerWaveImplementation : public DefaultWaveImplementation {
public:
    std::shared_ptr<StructureSpawnWaveHook> GetStructureSpawnWaveHook(
        std::shared_ptr<FightDetail> fight, Ref<SceneObject> cameraTracking) const override;
    std::shared_ptr<IWaveHook> GetPerkSelectionWaveHook(const FightDetail& fight) const override;
};

}  // namespace ombrik
