/*
 * Plays lists of animation steps on an object and checks it between frames. The tests cover which
 * steps overlap, what disabling leaves behind, how often a list repeats and how an empty endless
 * list behaves. Time passes in frames of a tenth of a second, so values read halfway are compared
 * with a tolerance of a frame or two.
 */
#include "common/components/UIAnimation.h"

#include <gtest/gtest.h>

#include "platform/scene/Engine.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

class UIAnimationTest : public testing::Test {
protected:
    ~UIAnimationTest() override { Engine::Reset(); }

    // Many short frames instead of one long one, since a list may need several frames to get from
    // one step to the next.
    static void Step(int tenths) {
        for (int i = 0; i < tenths; ++i) Engine::Step(0.1);
    }
};

TEST_F(UIAnimationTest, StepsThatDoNotBlockRunTogetherUnlessTheyChangeTheSame) {
    const auto object = MakeObject(R"({
        "UIAnimation": {"animations": [
            {"animationType": "ScaleX", "endValue": 1, "duration": 0.5, "ease": "Linear", "blockNext": false},
            {"animationType": "ScaleY", "endValue": 1, "duration": 1, "ease": "Linear", "blockNext": false},
            {"animationType": "ScaleX", "startValue": 3, "endValue": 4, "duration": 0.5}]}
    })");
    Step(5);
    EXPECT_NEAR(object->LocalScale().X, 1, 0.21);
    EXPECT_NEAR(object->LocalScale().Y, 0.5, 0.11);
    Step(4);
    // The first ScaleX is done after 0.5 seconds, but the second waits for ScaleY too, which takes
    // a full second. It would begin at 3, so an early start could not be missed.
    EXPECT_NEAR(object->LocalScale().X, 1, 1e-5) << "waits until nothing moves";
    Step(10);
    EXPECT_NEAR(object->LocalScale().X, 4, 1e-5);
}

TEST_F(UIAnimationTest, GoesToTheEndWhenItIsDisabled) {
    const auto object = MakeObject(R"({
        "rect": "100x100",
        "Image": {}, "CanvasGroup": {},
        "UIAnimation": {"animations": [
            {"animationType": "Fade", "endValue": 0.8, "blockNext": false},
            {"animationType": "Position", "startVector": [10, 0, 0], "endVector": [0, 20, 0], "blockNext": false},
            {"animationType": "SetScale", "hasStartValue": false, "startVector": [2, 2, 2], "duration": 0.3}]}
    })");
    const auto rect = object->GetComponent<RectTransform>();
    // Start values are in place before the first frame. SetScale uses its startVector even though
    // hasStartValue is false.
    EXPECT_EQ(rect->AnchoredPosition(), (Vec2{10, 0}));
    EXPECT_EQ(object->LocalScale().X, 2);
    Step(2);
    EXPECT_GT(rect->AnchoredY(), 0);
    object->SetActive(false);
    // Disabling in the middle of the move puts the end values in place at once. The fade reaches
    // both the Image and the CanvasGroup.
    EXPECT_EQ(rect->AnchoredPosition(), (Vec2{0, 20}));
    EXPECT_FLOAT_EQ(object->GetComponent<Image>()->Alpha(), 0.8f);
    EXPECT_FLOAT_EQ(object->GetComponent<CanvasGroup>()->Alpha(), 0.8f);
}

TEST_F(UIAnimationTest, RepeatsItsListAfterADelay) {
    const auto object = MakeObject(R"({
        "UIAnimation": {
            "playOnActivation": false, "startDelay": 0.5, "loopCount": 3,
            "animations": [{"animationType": "Delay", "duration": 0.2}]}
    })");
    const auto animation = object->GetComponent<UIAnimation>();
    int starts = 0, ends = 0;
    animation->OnStart.Add([&] { ++starts; });
    animation->OnComplete.Add([&] { ++ends; });
    Step(1);
    animation->TriggerAnimation();
    Step(3);
    // The list has not run by itself, and 0.3 seconds after the trigger the delay of 0.5 is still
    // going on.
    EXPECT_EQ(starts, 0);
    Step(20);
    // Both events come once per pass. Even with the delay before each pass, 3 * (0.5 + 0.2) = 2.1
    // seconds would fit into the 2.3 since the trigger.
    EXPECT_EQ(starts, 3);
    EXPECT_EQ(ends, 3);
}

TEST_F(UIAnimationTest, AnEndlessListWithoutStepsTakesAFrameForEachPass) {
    const auto object = MakeObject(R"({"UIAnimation": {"loopCount": -1}})");
    int passes = 0;
    object->GetComponent<UIAnimation>()->OnStart.Add([&] { ++passes; });
    Step(5);
    // A pass without steps takes no time, so if it did not wait for the next frame, the endless
    // loop would never return.
    EXPECT_EQ(passes, 5);
}

}  // namespace
}  // namespace ombrik
