/*
 * Moves Rigidbodies once each fixed step and reports touches. Step refreshes the colliders,
 * simulates, refreshes them again with the new places, finds the touches, starts new ways and only
 * then calls listeners. The scene holds the truth: Box2D bodies and fixtures are copies, brought
 * up to date before each simulated step and kept between steps in _simulated and _solids. Bodies
 * that can't push or be pushed skip Box2D and are moved by Fly. Touches are found apart from the
 * simulation, by sweeping the cached outlines along their ways.
 */
#include "platform/physics/PhysicsWorld.h"

#include <box2d/b2_distance.h>
#include <box2d/box2d.h>

#include <algorithm>
#include <cmath>
#include <tuple>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

// Multiplying by it turns radians into degrees, dividing turns them back. Box2D and
// AngularVelocity use radians, Angle and SetAngle degrees.
constexpr float Degrees = 180 / b2_pi;

b2Vec2 ToBox(Vec2 vector) { return {vector.X, vector.Y}; }
Vec2 FromBox(b2Vec2 vector) { return {vector.x, vector.y}; }

std::unique_ptr<PhysicsWorld> current;

// Corners are compared in sequence, so the same shape with its corners listed from another start
// counts as different. That costs a new fixture, nothing more.
bool AreAlike(const Outline& a, const Outline& b) {
    constexpr float tolerance = 1e-3f;  // turning a body to and fro moves its corners by less
    return a.Corners.size() == b.Corners.size() && std::abs(a.Radius - b.Radius) < tolerance &&
           std::ranges::equal(a.Corners, b.Corners,
                              [](Vec2 one, Vec2 other) { return Distance(one, other) < tolerance; });
}

// The simulation can't work with less than this.
constexpr float Thinnest = 4 * b2_linearSlop;

// Flat shapes get a little thickness. Without any extent there are no corners.
std::vector<b2Vec2> SolidCorners(const Outline& outline) {
    // The two corners farthest apart give the direction in which the shape is longest.
    Vec2 start, end;
    for (const Vec2 a : outline.Corners) {
        for (const Vec2 b : outline.Corners) {
            if (Distance(a, b) > Distance(start, end)) start = a, end = b;
        }
    }
    if (Distance(start, end) < Thinnest) return {};
    const Vec2 along = (end - start).Normalized(), across{-along.Y, along.X};
    // The extent across that direction. The start corner itself lies at 0, so least is never above
    // 0 and most never below.
    float least = 0, most = 0;
    for (const Vec2 corner : outline.Corners) {
        least = std::min(least, Dot(corner - start, across));
        most = std::max(most, Dot(corner - start, across));
    }
    std::vector<b2Vec2> corners;
    if (most - least >= Thinnest) {
        for (const Vec2 corner : outline.Corners) corners.push_back(ToBox(corner));
    } else {
        // Half the thickness goes to each side of the line. With Box2D's usual slop of 0.005, a
        // line from (0, 0) to (2, 0) becomes a box from -0.01 to 0.01 in Y.
        const Vec2 half = across * (Thinnest / 2);
        corners = {ToBox(start - half), ToBox(end - half), ToBox(end + half), ToBox(start + half)};
    }
    return corners;
}

// Reads back the pointer that TakeShape stored. A collider therefore has to be dropped before it
// is destroyed.
const Collider& ColliderOf(b2Fixture& fixture) {
    return *reinterpret_cast<const Collider*>(fixture.GetUserData().pointer);
}

bool Wants(const Rigidbody* body, int layer) { return body && ColliderTree::IsOn(body->LayerMask, layer); }

// A kinematic body without speed of its own is moved by code alone, so Fly and GiveBack leave its
// place in the scene untouched.
bool MovesByItself(const Rigidbody& body) {
    return body.Kind == BodyKind::Dynamic || body.Velocity != Vec2() || body.AngularVelocity != 0;
}

}  // namespace

// A collider that pushes, as the simulation has it.
struct PhysicsWorld::Solid {
    // Kept when the collider joins a Rigidbody later, and used again if it leaves, until Drop
    // destroys it.
    b2Body* Ground = nullptr;  // its own, while it belongs to no Rigidbody
    // To be read only while Fixture is set: Release destroys the body and clears just Fixture.
    b2Body* Owner = nullptr;
    // Null after Release, and for a shape without any extent.
    b2Fixture* Fixture = nullptr;
    Outline Shape = {};  // in the coordinates of the owner
    int Layer = 0;
};

struct PhysicsWorld::Touch {
    Collider *One, *Other;
    float When;  // a part of the way since the last step
};

class PhysicsWorld::LayerFilter : public b2ContactFilter {
public:
    // It is enough that one of the two bodies wants the layer of the other. Colliders without a
    // body want nothing, so two of them never collide.
    bool ShouldCollide(b2Fixture* one, b2Fixture* other) override {
        const Collider &a = ColliderOf(*one), &b = ColliderOf(*other);
        return Wants(a._body, b._layer) || Wants(b._body, a._layer);
    }
};

PhysicsWorld& PhysicsWorld::Current() {
    if (!current) current = std::make_unique<PhysicsWorld>();
    return *current;
}

PhysicsWorld::PhysicsWorld()
    : _filter(std::make_unique<LayerFilter>()), _world(std::make_unique<b2World>(ToBox(Physics::Gravity))) {
    _world->SetAllowSleeping(false);  // the scene may take the ground away at any time
    // The world keeps a bare pointer to the filter. _filter is declared before _world and so is
    // destroyed after it.
    _world->SetContactFilter(_filter.get());
}

// Stands here because the header knows LayerFilter, Solid and b2World by name only, and destroying
// them needs their full types.
PhysicsWorld::~PhysicsWorld() = default;

void PhysicsWorld::Add(Rigidbody& rigidbody) {
    // Numbers only rise, so the map runs from the oldest body to the youngest, and FindTouches can
    // tell the older of two by its number.
    rigidbody._number = ++_lastNumber;
    _bodies.emplace(rigidbody._number, &rigidbody);
    rigidbody.Owner()->WatchMoves();  // its colliders find it then
}

void PhysicsWorld::Remove(Rigidbody& rigidbody) {
    _bodies.erase(rigidbody._number);
    Release(rigidbody);
    // Unlinked at once, as the colliders would otherwise point to a body that is gone until the
    // next Refresh.
    for (Collider* collider : std::exchange(rigidbody._colliders, {})) collider->_body = nullptr;
    rigidbody.Owner()->WatchMoves();
}

void PhysicsWorld::Release(Rigidbody& rigidbody) {
    if (!rigidbody._simulated) return;
    // Destroying the body destroys its fixtures with it. The solids have to forget them first, or
    // Drop would destroy them a second time. The entries stay, and without a fixture TakeShape
    // builds a new one.
    for (b2Fixture* fixture = rigidbody._simulated->GetFixtureList(); fixture; fixture = fixture->GetNext())
        _solids.at(&ColliderOf(*fixture)).Fixture = nullptr;
    _world->DestroyBody(std::exchange(rigidbody._simulated, nullptr));
}

void PhysicsWorld::Add(Collider& collider) {
    _colliders.Add(collider);
    _newcomers.push_back(&collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    _colliders.Remove(collider);
    Drop(collider);
}

void PhysicsWorld::Drop(const Collider& collider) {
    const auto found = _solids.find(&collider);
    if (found == _solids.end()) return;
    const Solid& solid = found->second;
    // A fixture on a Rigidbody's body goes alone, since that body may carry other colliders. A
    // ground body belongs to this collider and goes too.
    if (solid.Fixture) solid.Owner->DestroyFixture(solid.Fixture);
    if (solid.Ground) _world->DestroyBody(solid.Ground);
    _solids.erase(found);
}

const ColliderTree& PhysicsWorld::Colliders() {
    _colliders.Refresh();
    return _colliders;
}

// An object that was moved in the frame of its creation was placed there by its creator, so its way begins at
// that place.
void PhysicsWorld::BeginFrame() {
    if (_newcomers.empty()) return;
    // StartWay needs the bounds and the body, which a newcomer gets in its first Refresh.
    _colliders.Refresh();
    for (const auto& collider : std::exchange(_newcomers, {})) {
        if (collider && collider->_body) _colliders.StartWay(*collider);
    }
}

void PhysicsWorld::Step() {
    // Touches are looked for from bodies only, so without any there is nothing to move or to
    // report.
    if (_bodies.empty()) return;
    _colliders.Refresh();
    Simulate();
    _colliders.Refresh();
    const std::vector<Touch> touches = FindTouches();
    // After FindTouches, which needs the old ways, and before Report, so that what listeners move
    // counts towards the way of the next step.
    for (const auto& [number, rigidbody] : _bodies) {
        for (Collider* collider : rigidbody->_colliders) _colliders.StartWay(*collider);
    }
    Report(touches);
}

// The simulation.

void PhysicsWorld::Simulate() {
    std::vector<Rigidbody*> solid;
    for (const auto& [number, rigidbody] : _bodies) {
        // This also holds for a body without any colliders.
        if (std::ranges::all_of(rigidbody->_colliders, &Collider::IsTrigger)) {
            Release(*rigidbody);
            Fly(*rigidbody);
        } else {
            solid.push_back(rigidbody);
        }
    }
    // Nothing here could be pushed. The changed colliders aren't taken now, so they wait for the
    // next step that does simulate.
    if (std::ranges::none_of(solid, [](const auto* body) { return body->Kind == BodyKind::Dynamic; })) {
        for (Rigidbody* rigidbody : solid) Fly(*rigidbody);
        return;
    }
    // The order matters. TakeShape needs the bodies at their places to turn world corners into
    // local ones. TakeMotion comes after it, because a new fixture makes Box2D compute the mass
    // anew, and because it may set a body back along its way.
    for (Rigidbody* rigidbody : solid) TakePlace(*rigidbody);
    for (Collider* collider : _colliders.TakeChanged()) TakeShape(*collider);
    for (const Rigidbody* rigidbody : solid) TakeMotion(*rigidbody);
    // With 8 iterations for velocities and 3 for positions.
    _world->Step(static_cast<float>(Clock::FixedDeltaTime()), 8, 3);
    for (Rigidbody* rigidbody : solid) GiveBack(*rigidbody);
}

// Without anything that could be in the way.
void PhysicsWorld::Fly(Rigidbody& rigidbody) {
    if (!MovesByItself(rigidbody)) return;
    const auto seconds = static_cast<float>(Clock::FixedDeltaTime());
    // Velocity changes before the place does. From rest, with a GravityScale of 1 and steps of
    // 0.02 seconds, the first step gives a speed of about -0.196 and a fall of about 0.0039.
    if (rigidbody.Kind == BodyKind::Dynamic)
        rigidbody.Velocity += Physics::Gravity * (rigidbody.GravityScale * seconds);
    SceneObject& object = *rigidbody.Owner();
    Vec3 place = object.Position();
    if (rigidbody.AngularVelocity != 0) {
        const Vec3 center = rigidbody.CenterOfMass();
        const float turn = rigidbody.AngularVelocity * seconds * Degrees;
        const float depth = place.Z;
        // The object turns about its center of mass, so its own position circles around that. With
        // the center at (0, 0), a quarter turn takes (1, 0) to (0, 1). Depth stays as it was.
        place = center + Quaternion::FromEuler({0, 0, turn}).Rotate(place - center);
        place.Z = depth;
        rigidbody.SetAngle(rigidbody.Angle() + turn);
    }
    object.SetPosition(place + Vec3(rigidbody.Velocity * seconds));
}

void PhysicsWorld::TakePlace(Rigidbody& rigidbody) {
    const Vec2 place = Vec2::Of(rigidbody.Owner()->Position());
    const float angle = rigidbody.Angle() / Degrees;
    if (!rigidbody._simulated) {
        const b2BodyDef definition;
        rigidbody._simulated = _world->CreateBody(&definition);
    }
    rigidbody._simulated->SetType(rigidbody.Kind == BodyKind::Dynamic ? b2_dynamicBody : b2_kinematicBody);
    // A place that isn't finite would spoil the simulation, so the body stays where it last was.
    if (std::isfinite(place.X + place.Y + angle)) rigidbody._simulated->SetTransform(ToBox(place), angle);
}

void PhysicsWorld::TakeShape(Collider& collider) {
    // Triggers push nothing, and a collider outside the tree has no finite place.
    if (collider._isTrigger || collider._proxy < 0) return Drop(collider);
    Solid& solid = _solids[&collider];
    b2Body* owner = collider._body ? collider._body->_simulated : solid.Ground;
    if (!owner) {
        const b2BodyDef ground;
        owner = solid.Ground = _world->CreateBody(&ground);
    }
    // A ground body follows its collider without turning. The local corners then stay the same
    // when the collider is merely shifted, and the fixture can stay too.
    if (!collider._body) owner->SetTransform(ToBox(collider._bounds.Center()), 0);
    Outline outline = collider._outline;
    for (Vec2& corner : outline.Corners) corner = FromBox(owner->GetLocalPoint(ToBox(corner)));
    // A new fixture would lose its contacts, and with them what Box2D remembers to keep stacks at
    // rest. The comparison is with the shape as last built, so slow growth adds up until it
    // counts.
    if (solid.Fixture && solid.Owner == owner && solid.Layer == collider._layer &&
        AreAlike(solid.Shape, outline))
        return;

    if (solid.Fixture) solid.Owner->DestroyFixture(solid.Fixture);
    // Fixture stays null until one is created, so the return below for a shape without corners
    // leaves a valid entry.
    solid = {solid.Ground, owner, nullptr, outline, collider._layer};
    b2FixtureDef definition;
    definition.density = 1;
    definition.userData.pointer = reinterpret_cast<std::uintptr_t>(&collider);
    b2CircleShape circle;
    b2PolygonShape polygon;
    // An outline with a radius is taken as a circle around its first corner.
    if (outline.Radius > 0) {
        circle.m_p = ToBox(outline.Corners.at(0));
        circle.m_radius = outline.Radius;
        definition.shape = &circle;
    } else {
        const std::vector<b2Vec2> corners = SolidCorners(outline);
        if (corners.empty()) return;
        polygon.Set(corners.data(), static_cast<int>(corners.size()));
        definition.shape = &polygon;
    }
    solid.Fixture = owner->CreateFixture(&definition);
}

void PhysicsWorld::TakeMotion(const Rigidbody& rigidbody) {
    b2Body& simulated = *rigidbody._simulated;
    if (rigidbody.Kind == BodyKind::Dynamic) {
        const b2Vec2 center = simulated.GetLocalPoint(ToBox(rigidbody.CenterOfMass()));
        // Box2D expects the inertia about the body's origin and subtracts the part due to the
        // center's offset. Mass 2 with its center at (3, 0) gives 2 * (1 + 9) = 20, less 18 leaves
        // 2: about its center, the inertia equals the mass, whatever the shape.
        const b2MassData mass{rigidbody.Mass, center, rigidbody.Mass * (1 + b2Dot(center, center))};
        simulated.SetMassData(&mass);
        simulated.SetGravityScale(rigidbody.GravityScale);
    }
    Vec2 velocity = rigidbody.Velocity;
    // There is a first collider, since Simulate passes only bodies with at least one that isn't a
    // trigger.
    const Vec2 way = rigidbody._colliders.front()->Way();
    // Box2D cuts off movement beyond b2_maxTranslation in a step. A longer way is left as a jump,
    // as the body would otherwise fall short of its place.
    if (rigidbody.Kind == BodyKind::Kinematic && way != Vec2() && way.Length() < b2_maxTranslation) {
        // Code has moved the object. It is set back, and moves the same way in the simulation, where it
        // pushes what is in the way.
        simulated.SetTransform(simulated.GetPosition() - ToBox(way), simulated.GetAngle());
        // A way of 0.1 in a step of 0.02 seconds adds a speed of 5. The step then ends where code
        // has put the object, plus what its own velocity adds.
        velocity += way / static_cast<float>(Clock::FixedDeltaTime());
    }
    simulated.SetLinearVelocity(ToBox(velocity));
    simulated.SetAngularVelocity(rigidbody.AngularVelocity);
}

void PhysicsWorld::GiveBack(Rigidbody& rigidbody) {
    if (!MovesByItself(rigidbody)) return;
    const b2Body& simulated = *rigidbody._simulated;
    if (rigidbody.Kind == BodyKind::Dynamic) {
        rigidbody.Velocity = FromBox(simulated.GetLinearVelocity());
        rigidbody.AngularVelocity = simulated.GetAngularVelocity();
    }
    SceneObject& object = *rigidbody.Owner();
    // Box2D knows no depth, so Z comes from the scene.
    object.SetPosition({simulated.GetPosition().x, simulated.GetPosition().y, object.Position().Z});
    rigidbody.SetAngle(simulated.GetAngle() * Degrees);
}

// Touching.

namespace {

// Whether two shapes touch, or have met on the way that one of them has come towards the other.
bool Meet(const Outline& one, Vec2 way, const Outline& other, float tolerance) {
    // The way of a convex shape is a convex shape too.
    std::array<b2Vec2, 2 * Outline::MostCorners> swept;
    std::array<b2Vec2, Outline::MostCorners> still;
    int count = 0, stillCount = 0;
    // The corners at the end of the way and, if it moved, those at its start. b2Distance treats
    // the points as their convex hull, so a thin wall between the two places is found as well.
    for (const Vec2 corner : one.Corners) swept[count++] = ToBox(corner);
    if (way != Vec2()) {
        for (const Vec2 corner : one.Corners) swept[count++] = ToBox(corner - way);
    }
    for (const Vec2 corner : other.Corners) still[stillCount++] = ToBox(corner);
    if (count == 0 || stillCount == 0) return false;
    b2DistanceInput input;
    // The proxies keep pointers to the arrays, which have to live until b2Distance returns.
    input.proxyA.Set(swept.data(), count, one.Radius);
    input.proxyB.Set(still.data(), stillCount, other.Radius);
    input.transformA.SetIdentity();
    input.transformB.SetIdentity();
    // The distance is then between the bare corners, and the radii are added in the comparison
    // below. Two circles of radius 0.5 with centers 1 apart just touch.
    input.useRadii = false;
    b2SimplexCache cache;
    cache.count = 0;
    b2DistanceOutput output;
    b2Distance(&output, &cache, &input);
    return output.distance <= one.Radius + other.Radius + tolerance;
}

// The part of the way after which they met.
float WhenMet(const Outline& one, Vec2 way, Outline other) {
    // An estimate, used for sorting: the moving shape counts as a circle half as wide as its
    // longer side. A box 1 wide that goes from 0 to 10 meets a thin wall at 5 after 4.5, which
    // gives 0.45. Those that didn't move against each other get 0 and come first.
    const float length = way.Length();
    if (length == 0) return 0;
    const Rect bounds = one.Bounds();
    other.Radius += std::max(bounds.Width, bounds.Height) / 2;
    const auto met = other.Meet(bounds.Center() - way, way / length);
    // The circle can miss what the exact shape touched; that counts as met at the end.
    return met ? std::min(met->Distance / length, 1.0f) : 1;
}

}  // namespace

std::vector<PhysicsWorld::Touch> PhysicsWorld::FindTouches() const {
    std::vector<Touch> touches;
    for (const auto& [number, rigidbody] : _bodies) {
        if (rigidbody->LayerMask == 0) continue;
        for (Collider* own : rigidbody->_colliders) {
            if (own->_proxy < 0) continue;
            // The others lie in the tree with their own ways included, so two that crossed at
            // speed are still found.
            _colliders.FindIn(Swept(own->_bounds, own->Way()), rigidbody->LayerMask, [&](Collider& other) {
                if (other._body == rigidbody) return;
                // Two bodies that look for each other: the older one finds the younger.
                if (Wants(other._body, own->_layer) && other._body->_number < number) return;
                // What pushes keeps a little distance.
                const float tolerance = own->_isTrigger || other._isTrigger ? 0 : Thinnest;
                // Seen from the other, which then counts as standing still.
                const Vec2 way = own->Way() - other.Way();
                if (Meet(own->_outline, way, other._outline, tolerance))
                    touches.push_back({own, &other, WhenMet(own->_outline, way, other._outline)});
            });
        }
    }
    // The tree visits in no particular order. Sorting by time lets a bullet report its first
    // target first, and the ids settle ties the same way each time.
    std::ranges::sort(touches, {}, [](const Touch& touch) {
        return std::tuple(touch.When, touch.One->InstanceId(), touch.Other->InstanceId());
    });
    return touches;
}

namespace {

void Tell(const Contact& contact) {
    // Collected before the first call, since a listener may add or destroy components. Those
    // destroyed meanwhile are skipped below.
    std::vector<Ref<IContactListener>> listeners = contact.Own->Owner()->GetComponents<IContactListener>();
    const Ref<Rigidbody> body = contact.Own->Body();
    // A body on another object hears of it too. On the same object its listeners are already in
    // the list.
    if (body && body->Owner() != contact.Own->Owner()) {
        for (const auto& listener : body->Owner()->GetComponents<IContactListener>())
            listeners.push_back(listener);
    }
    for (const auto& listener : listeners) {
        if (listener) Guarded("OnContact", [&] { listener->OnContact(contact); });
    }
}

}  // namespace

void PhysicsWorld::Report(const std::vector<Touch>& touches) {
    // What listeners do ends some of those that follow: a bullet that is gone, switched off or back in its pool
    // after its first target hits no second one, not even when it flies again.
    struct Side {
        explicit Side(Collider* collider) : Target(collider), Life(collider->_lives) {}
        bool IsThere() const { return Target && Target->_lives == Life && !Target->Owner()->IsEnding(); }
        Ref<Collider> Target;
        int Life;
    };
    std::vector<std::pair<Side, Side>> pairs;
    // All sides are noted before any listener runs, so Life is the count at the time of the touch.
    for (const Touch& touch : touches) pairs.emplace_back(touch.One, touch.Other);
    for (const auto& [one, other] : pairs) {
        if (!one.IsThere() || !other.IsThere()) continue;
        Tell({one.Target, other.Target, other.Target->Body()});
        // Asks only whether both still exist, not IsThere: the second side hears of a hit even if
        // the first has switched one of them off in answer to it.
        if (one.Target && other.Target) Tell({other.Target, one.Target, one.Target->Body()});
    }
}

static const FrameHook start(FramePhase::Input, 1, [] { PhysicsWorld::Current().BeginFrame(); });
static const FrameHook frame(FramePhase::Physics, 0, [] { PhysicsWorld::Current().Step(); });
// Drops the whole world with its bodies and solids; the next call of Current starts an empty one.
static const ResetHook reset([] { current = nullptr; });

}  // namespace ombrik
