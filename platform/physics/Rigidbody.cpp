/*
 * Turns the object's rotation into an angle that counts whole turns, and averages the colliders
 * into a centre of mass. Angle() and SetAngle() share the last rotation seen, and both leave it
 * equal to the object's. A body is entered in the current physics world when enabled and taken out
 * when disabled.
 */
#include "platform/physics/Rigidbody.h"

#include <cmath>
#include <numbers>

#include "platform/data/Describe.h"
#include "platform/physics/PhysicsWorld.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Rigidbody, (Kind, "kind"), (Mass, "mass"), (GravityScale, "gravityScale"), (LayerMask, "layerMask"))

float Rigidbody::Angle() const {
    // What others have turned since counts too.
    const Quaternion rotation = Owner()->Rotation();
    if (rotation != _seenRotation) {
        const Quaternion turn = rotation * _seenRotation.Inverse();
        // Brought to within half a turn either way: a turn of 350 degrees counts as -10.
        _angle += std::remainder(turn.ToEuler().Z, 360.0f);
        _seenRotation = rotation;
    }
    return _angle;
}

void Rigidbody::SetAngle(float degrees) {
    // Angle() also brings _seenRotation up to date, from which the next line turns on.
    const Quaternion turn = Quaternion::FromEuler({0, 0, degrees - Angle()});
    Owner()->SetRotation(turn * _seenRotation);
    _seenRotation = Owner()->Rotation();
    _angle = degrees;
}

Vec2 Rigidbody::CenterOfMass() const {
    PhysicsWorld::Current().Colliders();  // brings them up to date
    Vec2 sum;
    float area = 0;
    const auto add = [&](Vec2 center, float weight) { sum += center * weight, area += weight; };
    for (const Collider* collider : _colliders) {
        const auto& [corners, radius] = collider->_outline;
        if (corners.size() == 1) add(corners[0], std::numbers::pi_v<float> * radius * radius);
        // A fan of triangles from the first corner, each weighing its area at its centroid: a
        // square from (0, 0) to (2, 2) gives two of area 2, which average to (1, 1).
        for (std::size_t i = 2; i < corners.size(); ++i) {
            const Vec2 a = corners[i - 1] - corners[0], b = corners[i] - corners[0];
            add(corners[0] + (a + b) / 3, std::abs(a.X * b.Y - a.Y * b.X) / 2);
        }
    }
    return area > 0 ? sum / area : Vec2::Of(Owner()->Position());
}

void Rigidbody::OnEnabled() { PhysicsWorld::Current().Add(*this); }
void Rigidbody::OnDisabled() { PhysicsWorld::Current().Remove(*this); }

}  // namespace ombrik
