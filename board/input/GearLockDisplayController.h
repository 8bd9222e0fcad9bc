#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class GearController;

// The lock that is seen on a gear.
class GearLockDisplayController : public Component {
    DESCRIBED_CLASS(GearLockDisplayController, Component)

public:
    void Initialize(GearController& gear);

    void LateUpdate() override;

private:
    Ref<GearController> _gear;
};

}  // namespace ombrik
