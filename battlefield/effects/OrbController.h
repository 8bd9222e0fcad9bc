#pragma once

#include <memory>
#include <string>

#include "platform/data/Geometry.h"
#include "platform/motion/Ease.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ParticleSystem;
class SequenceRunner;
class TroopController;

// An orb that waits at a point until it is launched, and then flies to a unit.
class OrbController : public Component {
    DESCRIBED_CLASS(OrbController, Component)

public:
    void Initialize(Ref<SceneObject> positionTarget);
    // `onArrival` starts when the orb arrives. If the target is gone before the flight, so is the orb.
    void Launch(Ref<TroopController> target, std::shared_ptr<SequenceRunner> onArrival, float delay);

    void OnCreated() override;
    void LateUpdate() override;

private:
    Routine Fly(std::shared_ptr<SequenceRunner> onArrival, float delay);
    void LeaveTrail();

    Ref<SceneObject> _gfxRoot;
    Ref<ParticleSystem> _trailSystem;
    Easing _motionCurve = Ease::InSine;
    float _motionTime = 0.5f;
    Ref<SceneObject> _positionTarget;
    Vec3 _startingScale;
    Ref<TroopController> _targetTroop;
};

// An orb, and the name of the point where it waits.
struct OrbData {
    std::string PositionReference;
    Ref<ombrik::OrbController> OrbController;
};

}  // namespace ombrik
