#pragma once

#include <functional>

#include "platform/data/Enumeration.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class TroopController;

DESCRIBED_ENUM(FlightType, JUMP, MOVE)
// Which side of a flying picture leads.
DESCRIBED_ENUM(FaceDirection, NONE = -1, RIGHT, UP)

// How something flies to a point, or to a unit that it follows.
struct Flight {
    FlightType Movement{};
    Easing MotionCurve;
    float JumpHeight = 0;  // above the higher end of the way
    bool IsSpeedBased = false;
    float Duration = 0;  // in seconds, or the speed
    float AdditionalYOffset = 0;
    float WiggleX = 0;

    Tween To(const Ref<SceneObject>& object, Vec3 end) const;
    // `moved` is called after each step with the movement of the flight itself, without what came from following the unit.
    Tween To(const Ref<SceneObject>& object, const TroopController& target,
             std::function<void(Vec3 movement)> moved) const;
};

// Turns the object so that this side leads.
void FaceAlong(SceneObject& object, FaceDirection side, Vec3 movement);

}  // namespace ombrik
