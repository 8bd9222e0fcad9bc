#pragma once

#include <memory>

#include "platform/core/Ref.h"
#include "platform/core/Task.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

class FightDetail;
class SceneObject;

// How a wave or a whole run ended.
DESCRIBED_ENUM(CompletionStatus, NONE, FAIL, SUCCESS)

// The combat of one fight.
class IWave {
public:
    virtual ~IWave() = default;
    virtual Task<CompletionStatus> StartWave(int fightIndex, bool isLastWave, CancellationToken run) = 0;
    virtual void SkipWave(CompletionStatus status) = 0;
};

// A step before or after the combat of a wave, such as a movement of the camera, the shop or a popup.
class IWaveHook {
public:
    virtual ~IWaveHook() = default;
    // Called before the first step of the wave; for steps after its combat, before that combat.
    virtual void WaveBegins(CancellationToken /*run*/) {}
    virtual bool Skippable() const = 0;
    virtual Task<> Execute(CancellationToken run, bool isRevive) = 0;
    virtual void CompleteNow() = 0;  // only called after a skip, or at the end of the run
};

class StructureSpawnWaveHook;

// The steps that differ between the modes.
class IWaveImplementation {
public:
    virtual ~IWaveImplementation() = default;
    virtual std::shared_ptr<StructureSpawnWaveHook> GetStructureSpawnWaveHook(
        std::shared_ptr<FightDetail> fight, Ref<SceneObject> cameraTracking) const = 0;
    // Null if no perk is offered before this fight.
    virtual std::shared_ptr<IWaveHook> GetPerkSelectionWaveHook(const FightDetail& fight) const = 0;
};

}  // namespace ombrik
