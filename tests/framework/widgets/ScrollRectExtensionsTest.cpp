/*
 * Scrolls a view of 200 over a content of 1000 to named targets, and counts how often the arrival
 * callback runs. The return value tells whether a scroll was started, while the callback also runs
 * at once when the target is already in view. The same view then has its scrolling switched by a
 * ScrollEnabler.
 */
#include "framework/widgets/ScrollRectExtensions.h"

#include <gmock/gmock.h>

#include "framework/spare/ScrollEnabler.h"
#include "platform/scene/Engine.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

TEST(ScrollRectExtensionsTest, TheViewScrollsOnlyToWhatItDoesNotShow) {
    Engine::Reset();
    const auto view = MakeObject(R"({
        "rect": "100x200", "ScrollRect": {}, "ScrollEnabler": {"viewport": "View"}, "name": "View",
        "children": [{"name": "Content", "rect": "top 100x1000 pivot 0.5,1", "children": [
            {"name": "Near", "rect": "top 100x50 0,-20"}, {"name": "Far", "rect": "top 100x50 0,-600"}
        ]}]
    })");
    const auto scroll = view->GetComponent<ScrollRect>();
    const auto area = view->GetComponent<RectTransform>();
    int arrivals = 0;
    const auto scrollTo = [&](const char* name, bool always = false) {
        const auto target = view->FindBelow(name);
        return ScrollRectExtensions::TryScrollToTarget(
            scroll, area, target ? target->GetComponent<RectTransform>() : nullptr, [&] { ++arrivals; }, 25,
            always);
    };
    // Without a target nothing is scrolled and no arrival is reported.
    EXPECT_FALSE(scrollTo("Nobody"));
    EXPECT_EQ(arrivals, 0);
    EXPECT_FALSE(scrollTo("Near"));
    EXPECT_EQ(arrivals, 1);
    EXPECT_TRUE(scrollTo("Far"));
    EXPECT_EQ(arrivals, 1);
    // The movement type is changed only for the time of the scroll and is restored on arrival.
    EXPECT_EQ(scroll->MovementType(), MovementType::Clamped);
    Engine::Step(0.3);
    EXPECT_EQ(arrivals, 2);
    EXPECT_EQ(scroll->MovementType(), MovementType::Elastic);
    // 800 can be scrolled, and 1 is the top, so 0.1875 means 650 down.
    EXPECT_NEAR(scroll->VerticalNormalizedPosition(), 1 - 650 / 800.f, 0.001f);

    view->GetComponent<ScrollEnabler>()->Refresh();
    EXPECT_TRUE(scroll->IsVertical());
    // 150 is lower than the view, so there is nothing to scroll.
    scroll->Content()->SetHeight(150);
    view->GetComponent<ScrollEnabler>()->Refresh();
    EXPECT_FALSE(scroll->IsVertical());
    // With always set, even a visible target gives true, and here the arrival comes without a
    // step.
    EXPECT_TRUE(scrollTo("Near", true));
    EXPECT_EQ(arrivals, 3);
    Engine::Reset();
}

}  // namespace
}  // namespace ombrik
