#pragma once

#include "actions/runtime/Action.h"

namespace ombrik {

// After a strike: writes down whom it hit, and runs what others have added to the unit's hits.
class ApplyOnHitData : public AActionData {
    AUTHORED_CLASS(ApplyOnHitData, AActionData)

    ApplyOnHitData() = default;
    explicit ApplyOnHitData(TargetParameter targets) : TargetInput(targets) {}

    TargetParameter TargetInput;
};

}  // namespace ombrik
