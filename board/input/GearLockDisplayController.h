#pragma once

#include <vector>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class GearController;
class Rigidbody;
class SortingGroup;

// The chain on a locked gear. It rattles when the player tries to take the gear, and falls apart once that is free.
class GearLockDisplayController : public Component {
    DESCRIBED_CLASS(GearLockDisplayController, Component)

public:
    void Initialize(GearController& gear);  // which stands on a peg; elsewhere no chain is shown

    void LateUpdate() override;

private:
    void TempLocksCleared(GearController& gear);

    std::vector<Ref<SortingGroup>> _associatedGroups;  // raise the falling pieces
    std::vector<Ref<Rigidbody>> _allBodies;
    Ref<Animator> _anim;
    Ref<SceneObject> _scalerTransform;
    Ref<GearController> _attachedGear;
    Connection _selection, _locks;
};

}  // namespace ombrik
