#include <gtest/gtest.h>

#include "common/components/FadeGroup.h"
#include "common/components/UVscroll.h"
#include "common/components/WorldObjectFollower.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/Engine.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

class DrawnHelpersTest : public testing::Test {
protected:
    ~DrawnHelpersTest() override {
        Engine::Reset();
        Display::SetSize(720, 1280);
    }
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
    fade(0.5f, 0);
    EXPECT_FLOAT_EQ(sprite->Alpha(), 0.4f);
    fade(0, 0.3f);
    fade(2, 0.3f);
    Engine::Step(0.15);
    EXPECT_GT(sprite->Alpha(), 0.4f);
    Engine::Step(0.3);
    EXPECT_FLOAT_EQ(sprite->Alpha(), 0.8f);

    EXPECT_TRUE(group->Child(0)->Child(0)->IsActive());
    fade(0, 0.3f);
    EXPECT_FALSE(group->Child(0)->Child(0)->IsActive());
}

TEST_F(DrawnHelpersTest, ScrollOnlyTheirOwnPicture) {
    const auto cloud = MakeObject(R"({"SpriteRenderer": {}, "UVscroll": {"scrollSpeed": [0.1, 0]}})");
    Engine::Step(12);
    Engine::Step(1);
    const Vec2 offset = cloud->GetComponent<SpriteRenderer>()->Material()->Properties.GetTextureOffset();
    EXPECT_NEAR(offset.X, 0.3, 1e-5);
    EXPECT_EQ(offset.Y, 0);
}

TEST_F(DrawnHelpersTest, FollowTheirTargetOnTheScreen) {
    Display::SetSize(1000, 1000);
    SceneObject::Create("camera")->AddComponent<Camera>();  // shows ten units
    const auto object = MakeObject(R"({
        "WorldObjectFollower": {"follower": "label", "target": "unit", "offset": [0, 1, 0], "followedAxis": "Y"},
        "children": [{"name": "unit", "position": [2, 1]}, {"name": "label", "position": [7, 0]}]
    })");
    const auto label = object->Find("label");
    Engine::Step(0.1);
    EXPECT_NEAR(label->Position().X, 7, 1e-3);
    EXPECT_NEAR(label->Position().Y, 700, 1e-3);
    label->SetPosition({7, 710, 0});
    Engine::Step(0.1);
    EXPECT_NEAR(label->Position().Y, 710, 1e-3) << "the target has not moved";
}

}  // namespace
}  // namespace ombrik
