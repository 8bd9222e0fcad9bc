#pragma once

#include "platform/motion/Ease.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearController;
class IceGearController;

// Flies to any gear of the board that isn't frozen yet, and freezes it.
class FrostGolemAttack : public Component {
    DESCRIBED_CLASS(FrostGolemAttack, Component)

public:
    void OnFirstFrame() override;

private:
    static Ref<GearController> ChooseGear();
    void Arrive(const Ref<GearController>& gear);

    Ref<IceGearController> _ice;
    Easing _motionCurve = Ease::InQuad;
    float _motionTime = 0.6f;
    Ref<SceneObject> _frostImpact;  // its sound
};

}  // namespace ombrik
