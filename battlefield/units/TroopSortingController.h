#pragma once

#include <limits>

#include "platform/data/Enumeration.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ParticleSystem;
class SortingGroup;

// Where the sorting order is written: the object's depth, its group, its particles, or its group by a height set in code.
DESCRIBED_ENUM(SortingType, ZPosition, Group, Particle, Script)

// Draws what stands lower on the battlefield in front of what stands higher.
class TroopSortingController : public Component {
    DESCRIBED_CLASS(TroopSortingController, Component)

public:
    void UpdateSorting(float yPositionFromScript = 0);
    // At least this order counts from now on, however far behind the object stands. Only for groups.
    void StandBefore(int order) { _leastOrder = order; }

    void OnFirstFrame() override;
    void LateUpdate() override;

private:
    SortingType _sortingType = SortingType::Group;
    Ref<SceneObject> _transformOverride;  // its height is used instead of the object's own
    Ref<SortingGroup> _sortingGroup;
    Ref<ParticleSystem> _particleSystem;
    float _offsetY = 10;
    bool _updateAlways = false;
    int _leastOrder = std::numeric_limits<int>::min();
};

}  // namespace ombrik
