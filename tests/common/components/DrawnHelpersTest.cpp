/*
 * Builds small objects from JSON, lets the engine run some frames and compares what the helpers
 * did to alpha, texture offset, scale, rotation and position. The expected numbers follow from the
 * settings in the JSON and the place of the camera. The fixture resets the engine after each test,
 * so that no camera or object reaches the next one.
 */
#include <gtest/gtest.h>

#include "common/components/FadeGroup.h"
#include "common/components/WorldObjectFollower.h"
#include "common/spare/CameraHelpers.h"
#include "common/spare/ScriptableTweenSequence.h"
#include "common/spare/UVscroll.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/JsonReader.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/VirtualCamera.h"
#include "platform/scene/Engine.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

class DrawnHelpersTest : public testing::Test {
protected:
    ~DrawnHelpersTest() override { Engine::Reset(); }
};

TEST_F(DrawnHelpersTest, FadeToAPartOfTheirFirstAlpha) {
    const auto group = MakeObject(R"({
        "FadeGroup": {},
        "children": [{
            "active": false,
            "SpriteRenderer": {"color": "#FFFFFFCC"},
            "SpriteRendererFadeComponent": {"spriteRenderer": "SpriteRenderer", "particleSystem": "sparks"},
            "children": [{"name": "sparks"}]
        }]
    })");
    const auto sprite = group->Child(0)->GetComponent<SpriteRenderer>();
    const auto fade = [&](float alpha, float duration) {
        group->GetComponent<FadeGroup>()->Fade(alpha, duration);
    };
    // The alpha CC is 204 / 255 = 0.8, and fades are a share of it: 0.5 * 0.8 = 0.4. With a
    // duration of 0 this holds at once, without a step, although the child began inactive.
    fade(0.5f, 0);
    EXPECT_FLOAT_EQ(sprite->Alpha(), 0.4f);
    fade(0, 0.3f);
    // The second fade takes over from the first before a frame has passed. Its target of 2 is cut
    // to the full share, so the sprite ends at its first alpha of 0.8 and not at 1.
    fade(2, 0.3f);
    Engine::Step(0.15);
    EXPECT_GT(sprite->Alpha(), 0.4f);
    Engine::Step(0.3);
    EXPECT_FLOAT_EQ(sprite->Alpha(), 0.8f);

    EXPECT_TRUE(group->Child(0)->Child(0)->IsActive());
    fade(0, 0.3f);
    // The particle object goes off as soon as the fade to 0 begins, not when it ends.
    EXPECT_FALSE(group->Child(0)->Child(0)->IsActive());
}

TEST_F(DrawnHelpersTest, ScrollOnlyTheirOwnPicture) {
    for (const char* content : {R"({"SpriteRenderer": {}, "UVscroll": {"scrollSpeed": [0.1, 0]}})",
                                R"({"SpriteRenderer": {}, "CloudScroller": {}})"}) {
        const auto cloud = MakeObject(content);
        // The step is whatever is left until the clock reads 13, so both passes measure at the
        // same time. The offset is then 0.1 * 13 = 1.3, of which the fraction 0.3 remains.
        // CloudScroller comes to the same without any settings.
        Engine::Step(13 - Clock::Time());
        const Vec2 offset = cloud->GetComponent<SpriteRenderer>()->Material()->Properties.GetTextureOffset();
        EXPECT_NEAR(offset.X, 0.3, 1e-5) << content;
        EXPECT_EQ(offset.Y, 0);
        Engine::Reset();
    }
}

TEST_F(DrawnHelpersTest, KeepTheScaleOfTheArtworkInAPartOfTheScreen) {
    const auto object = MakeObject(R"({
        "Camera": {"viewport": [0, 0, 1, 0.5]}, "PixelPerfectCamera": {},
        "PixelPerfectCameraHelper": {"cameraReference": "PixelPerfectCamera", "cam": "Camera"}
    })");
    for (int frame = 0; frame < 3; ++frame) Engine::Step(0.1);
    const auto pixelPerfect = object->GetComponent<PixelPerfectCamera>();
    // The viewport has the full width but half the height. The reference width therefore stays
    // 1080, while the height is such that the visible half of it is 3840 * 0.5 = 1920.
    EXPECT_EQ(pixelPerfect->ReferenceWidth, 1080);
    EXPECT_EQ(pixelPerfect->ReferenceHeight, 3840);
}

TEST_F(DrawnHelpersTest, LookAtTheCameraAndStayUpright) {
    const auto camera = SceneObject::Create("camera");
    camera->AddComponent<Camera>();
    camera->SetPosition({3, 8, -3});
    const auto object = MakeObject(R"({"CameraLookAt": {"scaleWithDistance": true, "distanceScale": 6,
                                                        "scaleRange": [1, 3], "flipY": false}})");
    Engine::Step(0.1);
    const Vec3 forward = object->Rotation().Rotate({0, 0, 1});
    // The camera is 8 units up, but the height is left out of the direction, which keeps the
    // object upright.
    EXPECT_NEAR(Distance(forward, Vec3{1, 0, -1}.Normalized()), 0, 1e-4);
    // The distance is also measured on the ground: sqrt(9 + 9) = 4.24. Divided by distanceScale
    // this is 0.71 of the way from 1 to 3, so the scale is 2.41.
    EXPECT_NEAR(object->LocalScale().X, 1 + 2 * std::sqrt(18.0f) / 6, 1e-4);
}

TEST_F(DrawnHelpersTest, GoTheirAuthoredWay) {
    const auto way = Assets::Create<ScriptableTweenSequence>();
    JsonReader().Read(*way, Json::Parse(R"({"duration": 0.5, "allTweens": [
        {"tweenType": "Jump", "jumpHeight": 2}, {"tweenType": "Scale", "joinType": "Join"},
        {"tweenType": "Rotation", "rotationTarget": [0, 0, 90]}]})"));
    const auto coin = SceneObject::Create("coin");
    const auto tween = way->GenerateSequence(coin, {4, 0, 0}, false, 0.5f, 1);
    Engine::Step(1);
    Engine::Step(0.5);
    // Scale is joined to the jump, so in this frame the coin is both high up and enlarged. By the
    // end the scale is back at 1, and the turn has been made.
    EXPECT_GT(coin->Position().Y, 1);
    EXPECT_GT(coin->LocalScale().X, 1.2f);
    Engine::Step(2);
    EXPECT_TRUE(tween.IsComplete());
    EXPECT_EQ(coin->Position().X, 4);
    EXPECT_EQ(coin->LocalScale(), Vec3(1, 1, 1));
    EXPECT_NEAR(coin->Rotation().ToEuler().Z, 90, 0.01);
}

TEST_F(DrawnHelpersTest, FollowTheirTargetOnTheScreen) {
    Display::SetSize(1000, 1000);
    SceneObject::Create("camera")->AddComponent<Camera>();  // it shows ten units
    const auto object = MakeObject(R"({
        "WorldObjectFollower": {"follower": "label", "target": "unit", "offset": [0, 1, 0], "followedAxis": "Y"},
        "children": [{"name": "unit", "position": [2, 1]}, {"name": "label", "position": [7, 0]}]
    })");
    const auto label = object->Find("label");
    Engine::Step(0.1);
    EXPECT_NEAR(label->Position().X, 7, 1e-3);
    // A display of 1000 pixels for ten units gives 100 pixels per unit, with the centre at 500.
    // The target at height 1 plus the offset of 1 lands at 500 + 2 * 100 = 700. X keeps its 7,
    // since only Y is followed.
    EXPECT_NEAR(label->Position().Y, 700, 1e-3);
    label->SetPosition({7, 710, 0});
    Engine::Step(0.1);
    EXPECT_NEAR(label->Position().Y, 710, 1e-3) << "the target has not moved";

    const auto both = MakeObject(R"({
        "WorldObjectFollower": {"follower": "label", "target": "unit", "followedAxis": "ALL"},
        "children": [{"name": "unit", "position": [2, 1]}, {"name": "label"}]
    })");
    Engine::Step(0.1);
    // Without an offset the unit at (2, 1) is shown at 500 + 200 and 500 + 100. The first object
    // has children of the same names, so this also shows that names are looked up in the
    // follower's own tree.
    EXPECT_EQ(Vec2::Of(both->Find("label")->Position()), Vec2(700, 600));
}

}  // namespace
}  // namespace ombrik
