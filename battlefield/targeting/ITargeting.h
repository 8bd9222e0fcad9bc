#pragma once

#include "battlefield/actions/blackboard/ParametersContainer.h"
#include "battlefield/stats/Stat.h"

namespace ombrik {

// Who looks for a target: a unit's AI module, or a gear.
class ITargetingSource {
public:
    virtual ~ITargetingSource() = default;
    virtual float Width() const = 0;
    virtual Vec3 Position() const = 0;
    virtual bool IsAlly() const = 0;
    virtual Ref<IStatHolder> StatHolder() const = 0;
    virtual float GetKillPositionX() const = 0;
};

// A way to find a target. It keeps no state, so that everybody can share one.
class ITargeting : public Described {
    DESCRIBED_CLASS(ITargeting, Described)

public:
    // Writes what it has found onto the blackboard.
    virtual bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const = 0;
};

}  // namespace ombrik
