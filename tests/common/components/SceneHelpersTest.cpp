/*
 * Runs small scene components for a few frames and checks what became of their objects. Movement
 * is tested against game time and delayed activation against real time, which is why the time
 * scale is set to 0 in both tests.
 */
#include "common/components/SceneHelpers.h"

#include <gmock/gmock.h>

#include "common/spare/SceneComponents.h"
#include "platform/core/Clock.h"
#include "platform/physics/Collider.h"
#include "platform/scene/Engine.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

// Counts the calls it gets. It lives on the stack of the test and is handed over by address, so it
// has to outlive the object that tells it.
struct Mourner : Component, IOnDestroyHelper {
    void OnHelperDestroyed() override { ++Told; }
    int Told = 0;
};

class SceneHelpersTest : public testing::Test {
protected:
    ~SceneHelpersTest() override { Engine::Reset(); }
};

TEST_F(SceneHelpersTest, MoveAndTurnInGameTime) {
    const auto object = MakeObject(R"({
        "Rotator": {"rotation": [0, 0, 90]},
        "SimpleMoveController": {"movementVector": [2, 0, 0], "isActive": true}
    })");
    Engine::Step(0.5);
    // Both speeds are per second: half a second gives 90 * 0.5 = 45 degrees and 2 * 0.5 = 1 unit.
    EXPECT_NEAR(object->LocalRotation().ToEuler().Z, 45, 0.01);
    EXPECT_NEAR(object->Position().X, 1, 1e-5);
    Clock::SetTimeScale(0);
    Engine::Step(0.5);
    EXPECT_NEAR(object->Position().X, 1, 1e-5);
}

TEST_F(SceneHelpersTest, DestroyAfterTheDelay) {
    const auto object = MakeObject(R"({"DestroyAfterDelay": {"delay": 0.5}})");
    Engine::Step(0.4);
    Engine::Step(0.4);
    // Two steps make 0.8 seconds, more than the delay of 0.5, yet the object is still there. It
    // goes in the third, so the delay is not exact to the frame. The reference turns false once
    // its object is destroyed.
    EXPECT_TRUE(object);
    Engine::Step(0.4);
    EXPECT_FALSE(object);
}

TEST_F(SceneHelpersTest, TellOfTheirEnd) {
    Mourner mourner;
    const auto object = MakeObject(R"({"DestroyHelper": {}})");
    object->GetComponent<DestroyHelper>()->AttachedObject = &mourner;
    DestroyNow(object);
    EXPECT_EQ(mourner.Told, 1);
}

TEST_F(SceneHelpersTest, ActivateOthersWhileTheyAreEnabled) {
    const auto object = MakeObject(R"({
        "ActivateObjects": {"delay": 0.3, "objects": ["a", "b"]},
        "children": [{"name": "a", "active": false}, {"name": "b", "active": false}]
    })");
    Clock::SetTimeScale(0);
    Engine::Step(0.2);
    // Disabling drops the 0.2 seconds already waited. Otherwise the next step would reach 0.4 and
    // activate the children; now it takes one more.
    object->SetActive(false);
    object->SetActive(true);
    Engine::Step(0.2);
    EXPECT_FALSE(object->Child(0)->IsActive()) << "the time began anew";
    Engine::Step(0.2);
    EXPECT_TRUE(object->Child(0)->IsActive());
    EXPECT_TRUE(object->Child(1)->IsActive());
}

TEST_F(SceneHelpersTest, StayOnTheGround) {
    const auto ground = SceneObject::Create("ground");
    ground->SetLayer(SimpleGroundCaster::GroundLayer);
    ground->AddComponent<BoxCollider>()->SetSize({10, 2});
    const auto above = SceneObject::Create("roof");
    above->SetPosition({0, 3, 0});
    above->AddComponent<BoxCollider>();

    const auto object = MakeObject(R"({
        "name": "shadow",
        "position": [1, 5],
        "SimpleGroundCaster": {"transformToMove": "shadow", "raycastOrigin": "shadow", "groundOffset": [0, 0.5, 0]}
    })");
    Engine::Step(0.1);
    // The ground is 2 high around the origin, so its top is at 1, and the offset adds 0.5.
    EXPECT_NEAR(object->Position().Y, 1.5, 0.02);
    object->SetPosition({20, 5, 0});
    Engine::Step(0.1);
    // The ground reaches from -5 to 5, so nothing lies below 20 and the height is left exactly as
    // it was.
    EXPECT_EQ(object->Position().Y, 5) << "there is no ground";
}

}  // namespace
}  // namespace ombrik
