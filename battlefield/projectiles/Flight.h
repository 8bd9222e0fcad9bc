#pragma once

#include <functional>

#include "platform/data/Enumeration.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class TroopController;

DESCRIBED_ENUM(FlightType, JUMP, MOVE)
// Which side of a flying picture leads.
DESCRIBED_ENUM(FaceDirection, NONE = -1, RIGHT, UP)

// How something flies to a point, or to a unit, which it follows then.
struct Flight {
    FlightType Movement{};
    Easing MotionCurve;
    float JumpHeight = 0;  // above the higher one of its ends
    bool IsSpeedBased = false;
    float Duration = 0;  // in seconds, or the speed
    float AdditionalYOffset = 0;
    float WiggleX = 0;

    Tween To(const Ref<SceneObject>& object, Vec3 end) const;
    // After each step `moved` hears how far the flight itself has led, without what came from following.
    Tween To(const Ref<SceneObject>& object, const TroopController& target,
             std::function<void(Vec3 movement)> moved) const;
};

// Turns it so that this side leads.
void FaceAlong(SceneObject& object, FaceDirection side, Vec3 movement);

}  // namespace ombrik
