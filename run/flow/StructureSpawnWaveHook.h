#pragma once

#include "items/ContextVariables.h"
#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"
#include "run/flow/IWave.h"

namespace ombrik {

class EnemyStructureController;

// The places of structures, relative to the middle of the view.
class WavesSettings : public Asset {
    DESCRIBED_CLASS(WavesSettings, Asset)

public:
    Vec2 StructureSpawnOffset{2, -2};
    Vec2 HeroBuildingStructureSpawnOffset{2, -2};  // where siege towers fight
};

// Creates the structure of a fight before the camera gets there. After a revive it stands again with full health.
class StructureSpawnWaveHook : public IWaveHook {
public:
    StructureSpawnWaveHook(std::shared_ptr<FightDetail> wave, Ref<SceneObject> cameraTracking)
        : _wave(std::move(wave)), _cameraTracking(std::move(cameraTracking)) {}

    bool Skippable() const override { return false; }
    Task<> Execute(CancellationToken run, bool isRevive) override;
    void CompleteNow() override {}

    const Ref<EnemyStructureController>& SpawnedStructure() const { return _spawnedStructure; }
    static Vec2 GlobalSpawnOffset();

protected:
    // From the camera, when it is created.
    virtual float Distance() const { return ContextVariables::OFFSET_PER_FIGHT; }

private:
    void SpawnStructure(bool isRevive);

    std::shared_ptr<FightDetail> _wave;
    Ref<SceneObject> _cameraTracking;
    Ref<EnemyStructureController> _spawnedStructure;
    bool _firstSpawn = true;
};

// The same for the tower, whose floors move down to the player.
class TowerStructureSpawnWaveHook : public StructureSpawnWaveHook {
public:
    using StructureSpawnWaveHook::StructureSpawnWaveHook;

protected:
    float Distance() const override { return 0; }
};

}  // namespace ombrik
