/*
 * Each call of FollowSocket puts the owner at the socket's position plus the offset; without a
 * socket it stays.
 */
#include "framework/widgets/UISocketFollower.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(UISocketFollower, (_socket, Optional), _offset)

void UISocketFollower::FollowSocket() {
    if (_socket) Owner()->SetPosition(_socket->Position() + _offset);
}

}  // namespace ombrik
