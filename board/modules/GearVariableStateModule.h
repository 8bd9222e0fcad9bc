#pragma once

#include "board/gear/AGearModule.h"

namespace ombrik {

// Whether a gear on the board belongs to a chain that works. If not it is grey; once it does, it loses the locks that are
// only for a time.
class GearVariableStateModule : public AGearModule, public IModuleLateUpdate {
public:
    explicit GearVariableStateModule(GearController& gear) : AGearModule(gear) {}

    // Call this when the board has changed. The state is found out once, after the frame.
    void OnGearChanged() { _pendingVariableStateCheck = true; }
    virtual void CheckVariableStates();
    bool IsAttachedToSpinner() const;

    void LateTick() override;

private:
    bool _pendingVariableStateCheck = false;
};

}  // namespace ombrik
