/*
 * Checks colliders, bodies, contacts and queries against values worked out by hand. Tests build
 * objects with Make, advance the physics with Step and read the results from transforms, from
 * Physics queries or from a Feeler, which records the contacts of its own object. The expected
 * numbers rest on boxes of 1 by 1, circles with a radius of 0.5, a gravity of 9.81 and 50 fixed
 * steps a second. Queries must see a change at once, while motion and contacts need a step.
 */
#include "platform/physics/Physics.h"

#include <gmock/gmock.h>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/draw/Renderer.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Records what its object touches and lets a test react in the middle of the contact. The name is
// stored before Then runs, because Then may destroy the object that it is read from.
class Feeler : public Component, public IContactListener {
    DESCRIBED_CLASS(Feeler, Component)
public:
    void OnContact(const Contact& contact) override {
        Touched.push_back(contact.Other->Name());
        if (Then) Then(contact);
    }
    std::vector<std::string> Touched;
    std::function<void(const Contact&)> Then;
};
DESCRIBE(Feeler)

namespace {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

class PhysicsTest : public testing::Test {
protected:
    PhysicsTest() { Engine::Reset(); }
    ~PhysicsTest() override { Engine::Reset(); }

    template <class Shape>
    static Ref<Shape> Make(const std::string& name, Vec3 place, Ref<SceneObject> parent = nullptr) {
        const auto object = SceneObject::Create(name, parent);
        // This is a place in the world even if there is a parent. It is set before the collider is
        // added, so the collider starts out there.
        object->SetPosition(place);
        return object->AddComponent<Shape>();
    }
    static Ref<BoxCollider> MakeGround() {
        // With a height of 2 around y = -1 the top of the ground lies at y = 0, and it reaches
        // from -50 to 50 in x.
        const auto ground = Make<BoxCollider>("Ground", {0, -1, 0});
        ground->SetSize({100, 2});
        return ground;
    }
    // Steps the physics with its fixed time.
    static void Step(int times = 1) {
        for (int i = 0; i < times; ++i) Engine::Step(Clock::FixedDeltaTime());
    }
    static std::vector<std::string> NamesAt(Vec2 point, int mask = Physics::AllLayers) {
        std::vector<std::string> names;
        for (const auto& collider : Physics::FindAllAt(point, mask)) names.push_back(collider->Name());
        return names;
    }
};

TEST_F(PhysicsTest, FindsWhatIsAtAPointTheFrontMostFirst) {
    const auto board = SceneObject::Create("Board");
    const auto peg = Make<CircleCollider>("Peg", {0, 0, 0}, board);
    const auto gear = Make<BoxCollider>("Gear", {0, 0, 0}, peg->Owner());
    Make<BoxCollider>("Other", {0.2f, 0, 0}, board);
    const auto near = Make<BoxCollider>("Near", {0, 0, -1}, board);
    // Near wins by its smaller z. Among equal depths a later sibling comes before an earlier one,
    // and a child before its parent.
    EXPECT_THAT(NamesAt({0, 0}), ElementsAre("Near", "Other", "Gear", "Peg"));
    peg->Owner()->SetAsLastSibling();
    near->SetEnabled(false);
    // Peg takes its child Gear along to the front, and a disabled collider isn't found at all.
    EXPECT_THAT(NamesAt({0, 0}), ElementsAre("Gear", "Peg", "Other"));
    peg->Owner()->AddComponent<SortingGroup>()->SetSortingOrder(-1);
    // The group's order counts for the whole tree of Peg, so Gear goes behind Other too. Within
    // the group the child still comes first.
    EXPECT_THAT(NamesAt({0, 0}), ElementsAre("Other", "Gear", "Peg"));
    const auto behind = Make<BoxCollider>("Behind", {0, 0, 0}, board);
    // An order of -2 on the object's own renderer puts it behind the group with -1, although it is
    // the last sibling.
    behind->Owner()->AddComponent<SpriteRenderer>()->SetSortingOrder(-2);
    EXPECT_THAT(NamesAt({0, 0}), ElementsAre("Other", "Gear", "Peg", "Behind"));
    DestroyNow(behind->Owner());

    gear->Owner()->SetLayer(10);
    EXPECT_THAT(NamesAt({0, 0}, 1 << 10), ElementsAre("Gear"));
    gear->Owner()->SetPosition({5, 5, 0});
    gear->Owner()->SetLocalScale({4, 1, 1});
    // Scaled by 4 around (5, 5), Gear covers x from 3 to 7 and y from 4.5 to 5.5.
    EXPECT_THAT(NamesAt({6.9f, 5.4f}, 1 << 10), ElementsAre("Gear")) << "at once, without a step";
    // The quarter turn swaps the sides: x now goes from 4.5 to 5.5 and y from 3 to 7. The half
    // turn about y only mirrors the box, which must not make it vanish.
    gear->Owner()->SetLocalRotation(Quaternion::FromEuler({0, 180, 90}));
    EXPECT_THAT(NamesAt({6.9f, 5.4f}, 1 << 10), IsEmpty());
    EXPECT_TRUE(gear->Contains({5.4f, 6.9f}));
}

TEST_F(PhysicsTest, RaysHitTheFirstSurfaceOfTheirLayers) {
    const auto ground = MakeGround();
    ground->Owner()->SetLayer(3);
    Make<CircleCollider>("Ball", {0, 5, 0});
    const auto slope = Make<BoxCollider>("Slope", {12, 0, 0});
    // A square with sides of √8 has a diagonal of 4. Turned by 45 degrees it is a diamond whose
    // tip lies 2 above its centre.
    slope->SetSize({std::sqrt(8.f), std::sqrt(8.f)});
    slope->Owner()->SetLocalRotation(Quaternion::FromEuler({0, 0, 45}));

    // The ball lies in the way at y = 5 but on another layer, so the mask lets the ray pass to the
    // ground.
    const auto toGround = Physics::RayCast({0, 9}, {0, -1}, Physics::Endless, 1 << 3);
    ASSERT_TRUE(toGround);
    EXPECT_EQ(toGround->Point, Vec2({0, 0}));
    EXPECT_EQ(toGround->Normal, Vec2({0, 1}));
    EXPECT_EQ(toGround->Distance, 9);
    // The ground is 9 away, just out of the reach of 8.9.
    EXPECT_FALSE(Physics::RayCast({0, 9}, {0, -1}, 8.9f, 1 << 3));
    EXPECT_FALSE(Physics::RayCast({0, 9}, {0, 1}));

    // The direction needn't have a length of 1. The ray meets the top of the ball at 5 + 0.5.
    const auto toBall = Physics::RayCast({0, 9}, {0, -3});
    EXPECT_EQ(toBall->Collider->Name(), "Ball");
    EXPECT_FLOAT_EQ(toBall->Point.Y, 5.5f);
    const auto toSlope = Physics::RayCast({11, 9}, {0, -1});
    // One unit left of the tip the surface is one unit lower, at 2 - 1 = 1, and it faces up and to
    // the left.
    EXPECT_FLOAT_EQ(toSlope->Point.Y, 1);
    EXPECT_NEAR(toSlope->Normal.X, -std::sqrt(0.5f), 1e-5);
    // The centres pass each other at 0.9, less than the two radii of 0.5 together, so the cast
    // hits where a thin ray would miss. The reported point lies on the ball's surface and isn't
    // the centre of the moving circle.
    const auto thick = Physics::CircleCast({0.9f, 9}, 0.5f, {0, -1});
    EXPECT_EQ(thick->Collider->Name(), "Ball");
    EXPECT_NEAR(Distance(thick->Point, {0, 5}), 0.5f, 1e-5);
    EXPECT_EQ(Physics::RayCast({0, -1}, {0, 0})->Distance, 0) << "from inside, in no direction";
}

TEST_F(PhysicsTest, ALightBodyFallsSlowly) {
    for (const bool isTrigger : {true, false}) {
        const auto feather = Make<BoxCollider>("Feather", {0, 0, 0});
        feather->SetTrigger(isTrigger);
        feather->Owner()->AddComponent<Rigidbody>()->GravityScale = 0.5f;
        Step(25);
        // 25 steps are 0.5 seconds. At half gravity the fall is 0.5 * (9.81 / 2) * 0.25 = 9.81 /
        // 16. The tolerance allows for motion in discrete steps. A trigger falls like a solid
        // body.
        EXPECT_NEAR(feather->Owner()->Position().Y, -9.81 / 16, 0.03) << isTrigger;
        DestroyNow(feather->Owner());
    }
}

TEST_F(PhysicsTest, ABodyFliesFallsAndComesToRestOnTheGround) {
    MakeGround();
    const auto box = Make<BoxCollider>("Box", {0, 0.6f, 7});
    const auto body = box->Owner()->AddComponent<Rigidbody>();
    const auto feeler = box->Owner()->AddComponent<Feeler>();
    body->Mass = 2;
    body->AddImpulse({4, 10});
    // The impulse is divided by the mass of 2 and counts at once, before a step.
    EXPECT_EQ(body->Velocity, Vec2({2, 5}));
    Step(25);
    EXPECT_NEAR(box->Owner()->Position().X, 1, 0.01);
    // Start, plus 5 * 0.5 of rise, minus 0.5 * 9.81 * 0.25 of fall, gives about 1.87. The box is
    // still in the air, so nothing has been touched.
    EXPECT_NEAR(box->Owner()->Position().Y, 0.6 + 5 * 0.5 - 9.81 / 8, 0.06);
    EXPECT_EQ(box->Owner()->Position().Z, 7);
    EXPECT_THAT(feeler->Touched, IsEmpty());
    Step(100);
    // It rests with its centre half its height above the ground. A small gap or overlap of the
    // solver is allowed.
    EXPECT_NEAR(box->Owner()->Position().Y, 0.5, 0.02);
    EXPECT_THAT(feeler->Touched, testing::AllOf(testing::Not(IsEmpty()), Each("Ground")));

    const float x = box->Owner()->Position().X;
    // A kinematic body moves only by its velocity, so with both velocities at 0 it must stay
    // exactly where it is.
    body->Kind = BodyKind::Kinematic;
    body->Velocity = {0, 0};
    body->AngularVelocity = 0;
    Step(10);
    EXPECT_EQ(box->Owner()->Position().X, x);
}

TEST_F(PhysicsTest, ABodyFollowsItsObjectAndTurnsWithItsWholeTree) {
    const auto object = SceneObject::Create("Piece");
    object->SetRotation(Quaternion::FromEuler({0, 180, 0}));
    const auto body = object->AddComponent<Rigidbody>();
    Make<BoxCollider>("Part", {2, 0, 0}, object);
    body->GravityScale = 0;
    Step();
    // The only collider sits on the child, so the centre of mass is at x = 2 and not at the
    // object's own place.
    EXPECT_NEAR(body->CenterOfMass().X, 2, 1e-4);
    body->AddAngularImpulse(5 * 3.14159265f);
    Step(50);
    // 5π radians in one second are 900 degrees, or two and a half turns. The angle isn't wrapped
    // at 360.
    EXPECT_NEAR(body->Angle(), 900, 1) << "whole turns add up";
    EXPECT_NEAR(body->CenterOfMass().X, 2, 0.01) << "it turns about its centre";
    // The object began 2 left of the centre of mass. The odd half turn brings it 2 to the right,
    // to x = 4.
    EXPECT_NEAR(object->Position().X, 4, 0.05);
    EXPECT_NEAR(object->ToWorld({0, 0, 1}).Z, -1, 0.01) << "and keeps facing left";

    body->AngularVelocity = 0;
    object->SetPosition({-5, 3, 0});
    // The angle is set about the object's own place. A turn about the centre of mass would move
    // the object away from where it was just put.
    body->SetAngle(0);
    Step(3);
    EXPECT_EQ(object->Position(), Vec3({-5, 3, 0}));
    // The part is 2 to the right of the object again: -5 + 2 = -3.
    EXPECT_NEAR(body->CenterOfMass().X, -3, 1e-3);
}

TEST_F(PhysicsTest, ListenersMayDestroyWhatTheyTouchAndCollidersCanBeSwitchedOff) {
    const auto ground = MakeGround();
    const auto fall = [&](const std::string& name, float x) {
        const auto ball = Make<CircleCollider>(name, {x, 0.4f, 0});
        ball->Owner()->AddComponent<Rigidbody>();
        return ball;
    };
    const auto first = fall("First", 0);
    // Its collider is off, so it falls through the ground without a contact. It shows that bodies
    // work without a collider.
    const auto second = fall("Second", 5);
    second->SetEnabled(false);
    const auto feeler = ground->Owner()->AddComponent<Feeler>();
    // The ground listens, destroys the ball that touched it and then its own object, all while the
    // contact is being reported.
    feeler->Then = [&](const Contact& contact) {
        EXPECT_TRUE(contact.OtherBody);
        DestroyNow(contact.Other->Owner());
        DestroyNow(ground->Owner());
    };
    Step(5);
    EXPECT_FALSE(first);
    EXPECT_FALSE(ground);
    EXPECT_LT(second->Owner()->Position().Y, 0.4f);
}

TEST_F(PhysicsTest, QuestionsSeeWhatWasChangedJustBefore) {
    const auto cart = SceneObject::Create("Cart");
    const auto unit = Make<CircleCollider>("Unit", {1, 0, 0}, cart);
    // Asks the same question in two ways, as an overlap and as a cast that comes from 9 below and
    // ends at the place. Both must agree, whatever changed just before.
    const auto finds = [](Vec2 place, int layer = 0) {
        const bool isInside = !Physics::FindAllIn(place, 0.25f, 1 << layer).empty();
        EXPECT_EQ(isInside,
                  Physics::CircleCast(place - Vec2{0, 9}, 0.25f, {0, 1}, 9, 1 << layer).has_value());
        return isInside;
    };
    // The radii add up to 0.5 + 0.25 = 0.75 around x = 1, so 1.7 is inside and 1.8 is outside.
    EXPECT_TRUE(finds({1.7f, 0}));
    EXPECT_FALSE(finds({1.8f, 0}));
    cart->SetPosition({10, 0, 0});
    EXPECT_TRUE(finds({11, 0}));
    EXPECT_FALSE(finds({1, 0}));
    cart->SetLocalScale({3, 3, 1});
    // The scale of the cart moves the unit to 10 + 3 = 13 and makes its radius 1.5. The reach is
    // then 1.75, and 14.7 is 1.7 away.
    EXPECT_TRUE(finds({14.7f, 0}));
    const auto other = SceneObject::Create("Other");
    other->SetPosition({0, 50, 0});
    // With false the unit keeps its local place (1, 0), so it jumps along to (1, 50).
    unit->Owner()->SetParent(other, false);
    EXPECT_TRUE(finds({1, 50}));
    other->SetPosition({0, 60, 0});
    unit->SetRadius(2);
    // The parent's move and the new radius must both count: 3.2 is 2.2 away from the unit, within
    // 2 + 0.25.
    EXPECT_TRUE(finds({3.2f, 60}));
    unit->Owner()->SetLayer(31);
    EXPECT_FALSE(finds({1, 60}));
    EXPECT_TRUE(finds({1, 60}, 31));
    other->SetActive(false);
    EXPECT_FALSE(finds({1, 60}, 31));
}

// Whatever happens to a tree of bodies, a search by the physics finds the same as a test of every single collider.
TEST_F(PhysicsTest, AnswersAsIfItAskedEveryCollider) {
    // A fixed seed makes a failure repeat after the same number of changes.
    Random random(7);
    const auto place = [&] { return Vec2{random.Float(-5, 5), random.Float(-5, 5)}; };
    std::vector<Ref<SceneObject>> objects;
    for (int i = 0; i < 60; ++i) {
        // Only objects made earlier can be parents, and every third object is a root. Bodies thus
        // end up above, below and beside colliders that have none.
        const auto parent = i % 3 == 0 ? nullptr : objects[random.Int(0, i)];
        const auto object = Make<CircleCollider>("Part", place(), parent)->Owner();
        object->SetLayer(i % 4);
        if (i % 2 == 0)
            object->AddComponent<Rigidbody>()->Kind = i % 4 == 0 ? BodyKind::Dynamic : BodyKind::Kinematic;
        objects.push_back(object);
    }
    for (int i = 0; i < 3000; ++i) {
        const auto& object = objects[random.Int(0, 60)];
        const auto& other = objects[random.Int(0, 60)];
        const auto body = object->GetComponent<Rigidbody>();
        switch (i % 8) {
            case 0:
                object->SetActive(!object->IsActive());
                break;
            case 1:
                // Putting an object below one of its own descendants would close a loop. The place
                // in the world is kept in some cases and the local one in others.
                if (!other->IsBelow(*object)) object->SetParent(other, i % 3 == 0);
                break;
            case 2:
                if (body) body->SetEnabled(!body->IsEnabled());
                break;
            case 3:
                // Here i % 8 is 3, so i % 4 would give layer 3 each time. Dividing first goes
                // through all four layers.
                object->SetLayer(i / 8 % 4);
                break;
            case 4:
                Step();
                break;
            default:
                object->SetPosition(place());
        }
        const Vec2 center = place();
        std::vector<Ref<Collider>> expected;
        // This is the plain answer: active, on layer 2, and closer than both radii together. A
        // disabled body plays no part, because its collider can still be found.
        for (const auto& each : objects) {
            const auto collider = each->GetComponent<Collider>();
            const float reach = collider->WorldOutline().Radius + 1;
            if (each->IsActiveInHierarchy() && each->Layer() == 2 &&
                Distance(center, Vec2::Of(each->Position())) <= reach)
                expected.push_back(collider);
        }
        // The order is compared too, so the colliders must come in the order in which their
        // objects were created. The test ends at the first difference, since every later round
        // builds on the same state.
        ASSERT_EQ(Physics::FindAllIn(center, 1, 1 << 2), expected) << "after " << i << " changes";
    }
}

TEST_F(PhysicsTest, ABodyThatCodeMovesTouchesWhatItPassesOnItsLayers) {
    // The far unit is created first, so the contacts can't come in the right order just by the
    // order of creation.
    for (const float x : {7.0f, 2.0f, 4.0f}) {
        const auto unit = Make<BoxCollider>("At" + std::to_string(int(x)), {x, 0, 0});
        unit->Owner()->SetLayer(x == 4 ? 3 : 8);
        if (x == 7) continue;  // one collider has no body of its own
        const auto body = unit->Owner()->AddComponent<Rigidbody>();
        body->Kind = BodyKind::Kinematic;
        // These bodies ask for no layer themselves. The mask of the bullet alone must be enough
        // for a contact.
        body->LayerMask = 0;
    }
    const auto bullet = Make<CircleCollider>("Bullet", {99, 0, 0});
    bullet->SetRadius(0.1f);
    const auto feeler = bullet->Owner()->AddComponent<Feeler>();
    const auto body = bullet->Owner()->AddComponent<Rigidbody>();
    body->Kind = BodyKind::Kinematic;
    body->LayerMask = 1 << 8;
    bullet->Owner()->SetPosition({0, 0, 0});  // where it was fired, not where it was created
    Step();
    // A sweep from x = 99 to 0 would have touched the units on the way. The first step must begin
    // where the object is by then.
    EXPECT_THAT(feeler->Touched, IsEmpty());
    bullet->Owner()->SetPosition({9, 0, 0});
    Step();
    // The whole way from 0 to 9 lies in one step, and the contacts come in the order of the way.
    // At4 is left out by its layer.
    EXPECT_THAT(feeler->Touched, ElementsAre("At2", "At7"));
    Step();
    EXPECT_EQ(feeler->Touched.size(), 2) << "it has passed them";
}

TEST_F(PhysicsTest, ABodyThatCodeMovesPushesWhatIsInItsWay) {
    const auto ball = Make<CircleCollider>("Ball", {1.2f, 0, 0});
    ball->Owner()->AddComponent<Rigidbody>()->GravityScale = 0;
    const auto paddle = Make<BoxCollider>("Paddle", {0, 0, 0})->Owner();
    paddle->AddComponent<Rigidbody>()->Kind = BodyKind::Kinematic;
    for (int i = 0; i <= 10; ++i) {
        paddle->SetPosition({0.9f * float(i), 0, 0});  // it moves by nearly its own width in each step
        Step();
        // The push must not hold the paddle back: it ends each step exactly where the code put it.
        EXPECT_FLOAT_EQ(paddle->Position().X, 0.9f * float(i));
    }
    // The last paddle stands at 9, so its front is at 9.5 and a ball that just touches it has its
    // centre at 10. The test allows an overlap of 0.2.
    EXPECT_GT(ball->Owner()->Position().X, 9.8f);
}

TEST_F(PhysicsTest, ABulletThatEndsWithItsFirstContactHitsOneTarget) {
    using Ending = void (*)(const Ref<SceneObject>& bullet);
    const Ending endings[] = {
        [](const Ref<SceneObject>& bullet) { Destroy(bullet); },
        [](const Ref<SceneObject>& bullet) { DestroyNow(bullet); },
        [](const Ref<SceneObject>& bullet) { bullet->SetActive(false); },
        [](const Ref<SceneObject>& bullet) { bullet->GetComponent<CircleCollider>()->SetEnabled(false); },
        [](const Ref<SceneObject>& bullet) {  // back in its pool, and fired again at once
            bullet->SetActive(false);
            bullet->SetPosition({0, 50, 0});
            bullet->SetActive(true);
        }};
    for (const Ending end : endings) {
        // Also drops the listeners of the last round, which refer to variables that no longer
        // exist.
        Engine::Reset();
        int hits = 0;
        for (int i = 0; i < 3; ++i) {
            // The three units lie 0.1 apart, so the bullet overlaps all of them in the same step
            // and three contacts are due at once.
            const auto unit = Make<CircleCollider>("Unit", {0, 0.1f * float(i), 0});
            unit->Owner()->AddComponent<Feeler>()->Then = [&](const Contact&) { ++hits; };
        }
        const auto bullet = Make<CircleCollider>("Bullet", {0, 0, 0});
        bullet->SetTrigger(true);
        bullet->Owner()->AddComponent<Rigidbody>()->GravityScale = 0;
        int own = 0;
        bullet->Owner()->AddComponent<Feeler>()->Then = [&](const Contact& contact) {
            ++own;
            end(contact.Own->Owner());
        };
        Step(3);
        // The first contact ends the bullet, so the other two must not reach it, even if it is
        // active again elsewhere. A unit may hear of the hit or not, depending on who is told
        // first.
        EXPECT_EQ(own, 1) << "ending " << (&end - endings);
        EXPECT_LE(hits, 1);
    }
}

TEST_F(PhysicsTest, FlatAndTinyShapesAreHarmless) {
    const auto floor = Make<BoxCollider>("Floor", {0, 0, 0});
    // A floor without any height must still carry the ball, whose centre then rests at its radius
    // of 0.5.
    floor->SetSize({100, 0});
    for (const Vec2 size : {Vec2{0, 0}, Vec2{0.004f, 0.004f}, Vec2{1, 0.001f}}) {
        // The widths spread the boxes to x = 3, 3.036 and 12, clear of each other and of the ball
        // at 0.
        const auto box = Make<BoxCollider>("Box", {size.X * 9 + 3, 1, 0});
        box->SetSize(size);
        box->Owner()->AddComponent<Rigidbody>();
    }
    const auto ball = Make<CircleCollider>("Ball", {0, 1, 0});
    ball->Owner()->AddComponent<Rigidbody>();
    Step(100);
    EXPECT_NEAR(ball->Owner()->Position().Y, 0.5, 0.03);
}

TEST_F(PhysicsTest, KeepsUpWithGameTimeAtTripleSpeedAndTenFramesASecond) {
    const auto body = SceneObject::Create("Cart")->AddComponent<Rigidbody>();
    body->Kind = BodyKind::Kinematic;
    body->Velocity = {1, 0};
    Clock::SetTimeScale(3);
    // Each frame is 0.1 * 3 = 0.3 seconds of game time, or 15 fixed steps. If a frame were limited
    // to fewer, the cart would fall short of 3 units.
    for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    EXPECT_NEAR(body->Owner()->Position().X, 3, 0.03);
}

}  // namespace
}  // namespace ombrik
