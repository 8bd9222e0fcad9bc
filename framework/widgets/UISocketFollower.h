#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Moves its object to the place of another element, when it is told to.
class UISocketFollower : public Component {
    DESCRIBED_CLASS(UISocketFollower, Component)

public:
    void FollowSocket();

private:
    Ref<SceneObject> _socket;  // may be null
    Vec3 _offset{};
};

}  // namespace ombrik
