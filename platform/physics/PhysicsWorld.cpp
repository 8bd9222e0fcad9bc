#include "platform/physics/PhysicsWorld.h"

#include <box2d/box2d.h>

#include <algorithm>
#include <cmath>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

constexpr float Degrees = 180 / b2_pi;

b2Vec2 ToBox(Vec2 vector) { return {vector.X, vector.Y}; }
Vec2 FromBox(b2Vec2 vector) { return {vector.x, vector.y}; }

std::unique_ptr<PhysicsWorld> current;

bool AreAlike(const Outline& a, const Outline& b) {
    constexpr float tolerance = 1e-3f;  // turning a body to and fro moves its corners by less
    return a.Corners.size() == b.Corners.size() && std::abs(a.Radius - b.Radius) < tolerance &&
           std::ranges::equal(
               a.Corners, b.Corners, [](Vec2 one, Vec2 other) { return Distance(one, other) < tolerance; });
}

bool HasArea(const std::vector<b2Vec2>& corners) {
    float area = 0;
    for (std::size_t i = 2; i < corners.size(); ++i)
        area += b2Cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
    return std::abs(area) > 1e-4f;
}

}  // namespace

struct PhysicsWorld::Body {
    Rigidbody* Rigid;
    b2Body* Simulated;
};

// A collider as the simulation has it, in the coordinates of its body.
struct PhysicsWorld::Shape {
    ombrik::Collider* Collider;
    b2Body* Owner = nullptr;
    b2Fixture* Fixture = nullptr;
    ombrik::Outline Outline = {};
};

PhysicsWorld& PhysicsWorld::Current() {
    if (!current) current = std::make_unique<PhysicsWorld>();
    return *current;
}

PhysicsWorld::PhysicsWorld() : _world(std::make_unique<b2World>(ToBox(Physics::Gravity))) {
    _world->SetAllowSleeping(false);  // the scene may take the ground away at any time
    const b2BodyDef ground;
    _ground = _world->CreateBody(&ground);
}

PhysicsWorld::~PhysicsWorld() = default;

void PhysicsWorld::Add(Rigidbody& rigidbody) {
    const b2BodyDef definition;
    _bodies.push_back({&rigidbody, _world->CreateBody(&definition)});
}

void PhysicsWorld::Remove(const Rigidbody& rigidbody) {
    const auto found = std::ranges::find(_bodies, &rigidbody, &Body::Rigid);
    if (found == _bodies.end()) return;
    for (Shape& shape : _shapes) {
        if (shape.Owner == found->Simulated) shape = {shape.Collider};
    }
    _world->DestroyBody(found->Simulated);
    _bodies.erase(found);
}

void PhysicsWorld::Add(Collider& collider) { _shapes.push_back({&collider}); }

void PhysicsWorld::Remove(const Collider& collider) {
    const auto found = std::ranges::find(_shapes, &collider, &Shape::Collider);
    if (found == _shapes.end()) return;
    if (found->Fixture) found->Owner->DestroyFixture(found->Fixture);
    _shapes.erase(found);
}

void PhysicsWorld::Step() {
    if (_bodies.empty()) return;
    for (const Body& body : _bodies) TakePlace(body);
    for (Shape& shape : _shapes) TakeShape(shape);
    for (const Body& body : _bodies) TakeMotion(body);
    _world->Step(static_cast<float>(Clock::FixedDeltaTime()), 8, 3);
    for (const Body& body : _bodies) GiveBack(body);
    ReportContacts();
}

void PhysicsWorld::TakePlace(const Body& body) {
    const Rigidbody& rigid = *body.Rigid;
    body.Simulated->SetType(rigid.Kind == BodyKind::Dynamic ? b2_dynamicBody : b2_kinematicBody);
    body.Simulated->SetTransform(ToBox(Vec2::Of(rigid.Owner()->Position())), rigid.Angle() / Degrees);
}

b2Body* PhysicsWorld::FindBodyOf(const Collider& collider) const {
    const Ref<Rigidbody> rigidbody = collider.Body();
    const auto found = std::ranges::find(_bodies, rigidbody.Get(), &Body::Rigid);
    return found == _bodies.end() ? _ground : found->Simulated;
}

void PhysicsWorld::TakeShape(Shape& shape) {
    b2Body* owner = FindBodyOf(*shape.Collider);
    Outline outline = shape.Collider->WorldOutline();
    for (Vec2& corner : outline.Corners) corner = FromBox(owner->GetLocalPoint(ToBox(corner)));
    const bool isTrigger = shape.Collider->IsTrigger;
    if (shape.Fixture && shape.Owner == owner && shape.Fixture->IsSensor() == isTrigger &&
        AreAlike(shape.Outline, outline))
        return;

    if (shape.Fixture) shape.Owner->DestroyFixture(shape.Fixture);
    shape = {shape.Collider, owner, nullptr, outline};
    b2FixtureDef definition;
    definition.density = 1;
    definition.isSensor = isTrigger;
    definition.userData.pointer = reinterpret_cast<std::uintptr_t>(shape.Collider);
    b2CircleShape circle;
    b2PolygonShape polygon;
    if (outline.Radius > 0) {
        circle.m_p = ToBox(outline.Corners.at(0));
        circle.m_radius = outline.Radius;
        definition.shape = &circle;
    } else {
        std::vector<b2Vec2> corners;
        for (const Vec2 corner : outline.Corners) corners.push_back(ToBox(corner));
        if (!HasArea(corners)) return;  // scaled to nothing: it touches nobody
        polygon.Set(corners.data(), static_cast<int>(corners.size()));
        definition.shape = &polygon;
    }
    shape.Fixture = owner->CreateFixture(&definition);
}

void PhysicsWorld::TakeMotion(const Body& body) {
    const Rigidbody& rigid = *body.Rigid;
    b2Body& simulated = *body.Simulated;
    simulated.ResetMassData();  // finds the centre
    const b2Vec2 center = simulated.GetLocalCenter();
    const b2MassData mass{rigid.Mass, center, rigid.Mass * (1 + b2Dot(center, center))};
    simulated.SetMassData(&mass);
    simulated.SetGravityScale(rigid.GravityScale);
    simulated.SetLinearVelocity(ToBox(rigid.Velocity));
    simulated.SetAngularVelocity(rigid.AngularVelocity);
}

void PhysicsWorld::GiveBack(const Body& body) {
    Rigidbody& rigid = *body.Rigid;
    SceneObject& object = *rigid.Owner();
    const bool rests =
        rigid.Kind == BodyKind::Kinematic && rigid.Velocity == Vec2() && rigid.AngularVelocity == 0;
    if (!rests) {
        rigid.Velocity = FromBox(body.Simulated->GetLinearVelocity());
        rigid.AngularVelocity = body.Simulated->GetAngularVelocity();
        const b2Vec2 position = body.Simulated->GetPosition();
        object.SetPosition({position.x, position.y, object.Position().Z});
        rigid.SetAngle(body.Simulated->GetAngle() * Degrees);
    }
    rigid._localCenter = Vec2::Of(object.ToLocal(FromBox(body.Simulated->GetWorldCenter())));
}

namespace {

void Tell(const Contact& contact) {
    if (!contact.Own || !contact.Other) return;
    std::vector<Ref<IContactListener>> listeners = contact.Own->Owner()->GetComponents<IContactListener>();
    const Ref<Rigidbody> body = contact.Own->Body();
    if (body && body->Owner() != contact.Own->Owner()) {
        for (const auto& listener : body->Owner()->GetComponents<IContactListener>())
            listeners.push_back(listener);
    }
    for (const auto& listener : listeners) {
        if (listener) Guarded("OnContact", [&] { listener->OnContact(contact); });
    }
}

}  // namespace

void PhysicsWorld::ReportContacts() {
    // What listeners do changes the list.
    std::vector<std::pair<Ref<Collider>, Ref<Collider>>> touching;
    for (b2Contact* contact = _world->GetContactList(); contact; contact = contact->GetNext()) {
        const auto colliderOf = [](b2Fixture* fixture) {
            return reinterpret_cast<Collider*>(fixture->GetUserData().pointer);
        };
        if (contact->IsTouching())
            touching.emplace_back(colliderOf(contact->GetFixtureA()), colliderOf(contact->GetFixtureB()));
    }
    for (auto pair = touching.rbegin(); pair != touching.rend(); ++pair) {  // the oldest contact first
        const auto& [one, other] = *pair;
        if (one && other) Tell({one, other, other->Body()});
        if (one && other) Tell({other, one, one->Body()});
    }
}

static const FrameHook frame(FramePhase::Physics, 0, [] { PhysicsWorld::Current().Step(); });
static const ResetHook reset([] { current = nullptr; });

}  // namespace ombrik
