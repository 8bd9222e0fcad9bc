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

// A step before or after the combat of a wave: a move of the camera, the shop, a popup.
class IWaveHook {
public:
    virtual ~IWaveHook() = default;
    virtual void WaveBegins(CancellationToken /*run*/) {
    }  // before all steps, or the combat if it follows that
    virtual bool Skippable() const = 0;
    virtual Task<> Execute(CancellationToken run, bool isRevive) = 0;
    virtual void CompleteNow() = 0;  // only after a skip or the end of the run
};

class StructureSpawnWaveHook;

// The steps in which the modes differ.
class IWaveImplementation {
public:
    virtual ~IWaveImplementation() = default;
    virtual std::shared_ptr<StructureSpawnWaveHook> GetStructureSpawnWaveHook(
        std::shared_ptr<FightDetail> fight, Ref<SceneObject> cameraTracking) const = 0;
    // Null when no perk is offered before this fight.
    virtual std::shared_ptr<IWaveHook> GetPerkSelectionWaveHook(const FightDetail& fight) const = 0;
};

}  // namespace ombrik
