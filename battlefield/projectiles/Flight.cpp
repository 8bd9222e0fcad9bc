/*
 * Builds the tweens that carry an object to a point or after a moving unit, and turns pictures
 * along their movement. Following rests on the plain flight to a fixed point: after each step the
 * distance that the unit has moved since the launch is added on top.
 */
#include "battlefield/projectiles/Flight.h"

#include <algorithm>

#include "battlefield/projectiles/PositionTracker.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

Tween Flight::To(const Ref<SceneObject>& object, Vec3 end) const {
    const Tween motion = Tween::Move(object, end, Duration).SetEase(MotionCurve).SetSpeedBased(IsSpeedBased);
    // The height counts from the end point. For a JumpHeight of 2, a way from 3 down to 1 needs 4,
    // and one from 1 up to 3 needs 2; both peak at 5.
    if (Movement == FlightType::JUMP)
        motion.AsJump(std::max(JumpHeight, JumpHeight + object->Position().Y - end.Y));
    return motion;
}

Tween Flight::To(const Ref<SceneObject>& object, const TroopController& target,
                 std::function<void(Vec3)> moved) const {
    const auto aim = AimPointOf(target);
    const Vec3 launch = aim->Position();
    // The field is where feet stand: whoever flies over its upper edge is hit up there, and not on his shadow.
    const Vec2 heights = TroopHelper::GetCharacterManager(false)->YSpawnRange();
    const float highest = heights.Y + std::max(launch.Y - target.Owner()->Position().Y, 0.0f);
    const Vec3 end{launch.X + Random::Shared().Float(-WiggleX / 2, WiggleX / 2),
                   std::clamp(launch.Y + AdditionalYOffset, heights.X, highest), 0};
    const Tween motion = To(object, end);
    motion.OnUpdate([=, last = object->Position(), shift = Vec3()]() mutable {
        const Vec3 place = object->Position();
        if (moved) moved(place - last);
        // Kept without the shift, so the movement reported next is that of the flight alone. Once
        // the aim is gone, the last shift stays and the flight goes on to where the unit was.
        last = place;
        if (aim) shift = Vec2::Of(aim->Position() - launch);
        object->SetPosition(place + shift);
    });
    return motion;
}

void FaceAlong(SceneObject& object, FaceDirection side, Vec3 movement) {
    movement.Z = 0;
    // So short a movement has no clear direction, so the object keeps its rotation.
    if (side == FaceDirection::NONE || movement.Length() <= 1e-5f) return;
    object.SetRotation(
        Quaternion::Between(side == FaceDirection::RIGHT ? Vec3{1, 0, 0} : Vec3{0, 1, 0}, movement));
}

}  // namespace ombrik
