#pragma once

#include <optional>

#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Camera;

DESCRIBED_ENUM(FollowedAxis, NONE, X, Y, ALL)

// Keeps an element of an overlay canvas over an object of the world.
class WorldObjectFollower : public Component {
    DESCRIBED_CLASS(WorldObjectFollower, Component)

public:
    void SetTarget(const Ref<SceneObject>& target) { _target = target; }
    void SetOffset(Vec3 offset) { _offset = offset; }

    void LateUpdate() override;

private:
    Ref<SceneObject> _follower;
    Ref<SceneObject> _target;
    Vec3 _offset;  // in the world
    ombrik::FollowedAxis _followedAxis = ombrik::FollowedAxis::ALL;
    Ref<Camera> _camera;             // the main one
    std::optional<Vec3> _lastPoint;  // the element only moves when the target's point on the screen changes
};

}  // namespace ombrik
