#pragma once

#include "platform/data/Enumeration.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ParticleSystem;
class SortingGroup;

// What takes the order: the object's depth, its group, its particles, or the group with a height that code gives.
DESCRIBED_ENUM(SortingType, ZPosition, Group, Particle, Script)

// Draws what stands lower on the battlefield in front of what stands higher.
class TroopSortingController : public Component {
    DESCRIBED_CLASS(TroopSortingController, Component)

public:
    void UpdateSorting(float yPositionFromScript = 0);

    void OnFirstFrame() override;
    void LateUpdate() override;

private:
    SortingType _sortingType = SortingType::Group;
    Ref<SceneObject> _transformOverride;  // whose height counts
    Ref<SortingGroup> _sortingGroup;
    Ref<ParticleSystem> _particleSystem;
    float _offsetY = 10;
    bool _updateAlways = false;
};

}  // namespace ombrik
