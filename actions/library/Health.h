#pragma once

#include <utility>

#include "battlefield/actions/runtime/Action.h"

namespace ombrik {

// While one of these exists, new actions belong to a hit. Attacks among them get no such actions: that would never end.
class MakingHitActions {
public:
    explicit MakingHitActions(bool areForHits = true)
        : _before(std::exchange(_isNow, _isNow || areForHits)) {}
    MakingHitActions(const MakingHitActions&) = delete;
    ~MakingHitActions() { _isNow = _before; }
    static bool IsNow() { return _isNow; }

private:
    static inline bool _isNow = false;
    const bool _before;
};

// After a strike: writes down whom it hit, and runs what others have added to the unit's hits.
class ApplyOnHitData : public AActionData {
    AUTHORED_CLASS(ApplyOnHitData, AActionData)

    ApplyOnHitData() = default;
    explicit ApplyOnHitData(TargetParameter targets) : TargetInput(targets) {}

    TargetParameter TargetInput;
};

}  // namespace ombrik
