#include "platform/physics/Rigidbody.h"

#include <cmath>

#include "platform/data/Describe.h"
#include "platform/physics/PhysicsWorld.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Rigidbody, (Kind, "kind"), (Mass, "mass"), (GravityScale, "gravityScale"))

float Rigidbody::Angle() const {
    // What others have turned since counts too.
    const Quaternion rotation = Owner()->Rotation();
    if (rotation != _seenRotation) {
        const Quaternion turn = rotation * _seenRotation.Inverse();
        _angle += std::remainder(turn.ToEuler().Z, 360.0f);
        _seenRotation = rotation;
    }
    return _angle;
}

void Rigidbody::SetAngle(float degrees) {
    const Quaternion turn = Quaternion::FromEuler({0, 0, degrees - Angle()});
    Owner()->SetRotation(turn * _seenRotation);
    _seenRotation = Owner()->Rotation();
    _angle = degrees;
}

Vec2 Rigidbody::CenterOfMass() const { return Vec2::Of(Owner()->ToWorld(_localCenter)); }

void Rigidbody::OnEnabled() { PhysicsWorld::Current().Add(*this); }
void Rigidbody::OnDisabled() { PhysicsWorld::Current().Remove(*this); }

}  // namespace ombrik
