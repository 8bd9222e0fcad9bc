/*
 * Checks how wide the fill of a progress bar gets and which values its listeners hear. The fill
 * area is set to 300, so a width is the progress times 300. Values are set at once, written
 * directly to the fill, or animated over engine steps.
 */
#include "framework/widgets/UIProgressBar.h"

#include <gmock/gmock.h>

#include <cmath>

#include "platform/content/Assets.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::FloatEq;

class UIProgressBarTest : public testing::Test {
protected:
    UIProgressBarTest() {
        Engine::Reset();
        _bar = Instantiate(Assets::Load<UIProgressBar>("ui/ProgressBar"));
        _bar->Owner()->Find("FillArea")->GetComponent<RectTransform>()->SetSize({300, 30});
        _fill = _bar->Owner()->Find("FillArea/Fill")->GetComponent<RectTransform>();
    }
    ~UIProgressBarTest() override { Engine::Reset(); }

    Ref<UIProgressBar> _bar;
    Ref<RectTransform> _fill;
};

TEST_F(UIProgressBarTest, TheFillTakesItsPartOfTheBar) {
    std::vector<float> values;
    _bar->ValueChanged.Add([&](float value) { values.push_back(value); });
    for (const auto& [progress, width] :
         {std::pair(0.5f, 150.0f), {1.5f, 300.0f}, {-1.0f, 0.0f}, {NAN, 0.0f}}) {
        _bar->SetProgress(progress);
        EXPECT_EQ(_fill->Size(), (Vec2{width, 30})) << progress;
    }
    // The second 0 is reported too, though the progress didn't change.
    EXPECT_THAT(values, ElementsAre(0.5f, 1, 0, 0));
    EXPECT_EQ(_bar->Progress(), 0);
}

TEST_F(UIProgressBarTest, WhatWasSetDirectlyStays) {
    _bar->SetProgressInternal(_fill, 0.5f);
    // Switching the bar off and on must not put the fill back to another progress.
    _bar->Owner()->SetActive(false);
    _bar->Owner()->SetActive(true);
    EXPECT_EQ(_fill->Width(), 150);
}

TEST_F(UIProgressBarTest, AnAnimationStartsAtOnceAndEndsInTime) {
    _bar->AnimateFillTo(0.2f, 0.6f);
    // The starting value of 0.2 is shown before any step.
    EXPECT_FLOAT_EQ(_fill->Width(), 60);
    Engine::Step(0.125);
    // Halfway from 0.2 to 0.6 is 0.4, so the whole way takes 0.25 seconds.
    EXPECT_FLOAT_EQ(_fill->Width(), 120);
    std::vector<float> values;
    _bar->ValueChanged.Add([&](float value) { values.push_back(value); });
    Engine::Step(0.125);
    EXPECT_FLOAT_EQ(_bar->Progress(), 0.6f);
    // The listener came after the first step, so the last step alone reports the final value
    // twice.
    EXPECT_THAT(values, ElementsAre(FloatEq(0.6f), FloatEq(0.6f)));
}

}  // namespace
}  // namespace ombrik
