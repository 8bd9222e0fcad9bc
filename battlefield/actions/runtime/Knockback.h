/*
 * Declares the authored settings of a knockback; its Create turns them into a live action for one
 * use.
 */
#pragma once

#include "battlefield/actions/runtime/Action.h"

namespace ombrik {

// Pushes units back to their own side.
class KnockbackActionData : public AActionData {
    AUTHORED_CLASS(KnockbackActionData, AActionData)

    KnockbackActionData() = default;
    // Sets only targets and force; the flag stays false and the output parameter keeps its
    // default.
    KnockbackActionData(TargetParameter targets, float force)
        : TargetInput(targets), KnockbackForceInput(force) {}

    TargetParameter TargetInput;
    OptionalFloatParameter KnockbackForceInput;
    bool AllowKnockbackOnlyToSide = false;
    TroopListParameter KnockbackedTroopOutput;
};

}  // namespace ombrik
