/*
 * Projects the target's position to the screen in LateUpdate and moves the follower there along
 * the chosen axes.
 */
#include "common/components/WorldObjectFollower.h"

#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(WorldObjectFollower, _follower, (_target, Optional), _offset, _followedAxis, (_camera, Optional))

void WorldObjectFollower::LateUpdate() {
    if (!_camera) _camera = Camera::Main();
    if (!_target || !_camera) return;
    const Vec3 point = _camera->WorldToScreen(_target->Position() + _offset);
    // Compares points on the screen and not in the world, so a moving camera counts as well as a
    // moving target.
    if (_lastPoint && Distance(*_lastPoint, point) < 1e-5f) return;
    _lastPoint = point;

    // Axes that are not followed, and Z in any case, keep the follower's own values.
    Vec3 position = _follower->Position();
    if (_followedAxis == FollowedAxis::X || _followedAxis == FollowedAxis::ALL) position.X = point.X;
    if (_followedAxis == FollowedAxis::Y || _followedAxis == FollowedAxis::ALL) position.Y = point.Y;
    _follower->SetPosition(position);
}

}  // namespace ombrik
