#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class GearController;
class SceneObject;

// Where a gear can rest: a peg, a slot of the shop, the deadzone. Only the gear's change of holder calls the last two:
// everybody else sets GearController::SetCurrentGearHolder.
class IGearHolder {
public:
    virtual ~IGearHolder() = default;
    virtual Ref<SceneObject> HolderObject() const = 0;
    virtual float DefaultRotation() const = 0;  // in degrees
    virtual float ScaleMultiplier() const = 0;
    virtual bool CanBeUsedInSwaps() const = 0;  // both holders of a swap have to allow it
    virtual void RemoveGear(GearController& gear) = 0;
    virtual void AddGear(GearController& gear) = 0;
};

}  // namespace ombrik
