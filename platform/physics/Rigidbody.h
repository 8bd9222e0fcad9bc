#pragma once

#include <vector>

#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"
#include "platform/physics/Physics.h"
#include "platform/scene/Component.h"

class b2Body;

namespace ombrik {

class Collider;

// A dynamic body falls, is pushed and pushes; a kinematic one only follows its velocity and what moves its
// object.
DESCRIBED_ENUM(BodyKind, Dynamic, Kinematic)

// Lets its object move by the laws of physics, once each fixed step. The object can be moved and turned as any
// other: the body follows it, and touches what lies on the way from its place in one step to that in the next.
class Rigidbody : public Component {
    DESCRIBED_CLASS(Rigidbody, Component)

public:
    BodyKind Kind = BodyKind::Dynamic;
    float Mass = 1;
    float GravityScale = 1;
    int LayerMask = Physics::AllLayers;  // whom it touches; of two bodies one has to want the other
    Vec2 Velocity;                       // units a second
    float AngularVelocity = 0;           // radians a second, against the clock

    // A push: changes the velocity at once, the less the heavier the body is. Its resistance to turning is
    // its mass too, whatever its shape.
    void AddImpulse(Vec2 impulse) { Velocity += impulse / Mass; }
    void AddAngularImpulse(float impulse) { AngularVelocity += impulse / Mass; }

    // In degrees; whole turns add up.
    float Angle() const;
    void SetAngle(float degrees);
    // In the world; that of its colliders, or its own place without any.
    Vec2 CenterOfMass() const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class ColliderTree;
    friend class PhysicsWorld;

    mutable float _angle = 0;
    mutable Quaternion _seenRotation;
    std::vector<Collider*> _colliders;
    b2Body* _simulated = nullptr;
    int _number = 0;
};

// Two colliders that touch, as one of them sees it.
struct Contact {
    Ref<Collider> Own;
    Ref<Collider> Other;
    Ref<Rigidbody> OtherBody;  // null when it has none
};

// For components of an object with a collider, or with the body that the collider belongs to: called after each
// fixed step in which it touches another, or has passed it. Those that were met first are told first. What is
// destroyed or switched off by then, or has been back in its pool, touches nobody any more.
class IContactListener {
public:
    virtual ~IContactListener() = default;
    virtual void OnContact(const Contact& contact) = 0;
};

}  // namespace ombrik
