/*
 * Plays recorded finger movements against real buttons and lists and checks clicks, pressed states
 * and scroll positions. Make builds the scene from JSON below a canvas, the calls to Input queue
 * what the finger does, and Play steps the engine until that queue is empty. Nothing is seen of an
 * input before Play has run, so the expectations come after it. Count adds the clicks of a button
 * to a counter that the fixture holds.
 */
#include <gmock/gmock.h>

#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tests/Content.h"
#include "tests/LookOf.h"

namespace ombrik {
namespace {

// Tests how touches work with buttons and lists.
class TouchTest : public testing::Test {
protected:
    // The fixed size matters to tests that use places such as 540, the middle of the width.
    TouchTest() {
        Engine::Reset();
        Display::SetSize(1080, 1920);
    }
    ~TouchTest() override { Engine::Reset(); }

    // The children come as JSON objects with commas between them and without brackets. The two
    // steps of Play let the scene settle before anyone asks where things are.
    static Ref<SceneObject> Make(const std::string& children) {
        const auto canvas = MakeObject(R"({"Canvas": {}, "children": [)" + children + "]}");
        Play(0.04);
        return canvas;
    }
    // Until all input has been played, and some time longer.
    static void Play(double seconds) {
        while (Input::IsWaiting()) Engine::Step(0.02);
        // Play(0) therefore stops as soon as the input is used up, while Play(0.1) goes on for
        // about five steps.
        for (double time = 0; time < seconds; time += 0.02) Engine::Step(0.02);
    }
    void Count(const Ref<SceneObject>& button) {
        button->GetComponent<Button>()->Clicked.Add([this] { ++_clicks; });
    }
    static Rect PlaceOf(const Ref<SceneObject>& object) { return RectTransform::Of(*object)->WorldRect(); }

    int _clicks = 0;
};

TEST_F(TouchTest, TheWholeButtonCanBeTappedThoughItGivesWay) {
    const auto canvas = Make(R"({"name": "B", "use": "ui/Button"})");
    const auto button = canvas->Child(0);
    Count(button);
    const Rect area = PlaceOf(button);
    // Returns the clicks of this tap alone, as it sets the counter back. The longer wait at the
    // end gives the button time to recover before the next tap.
    const auto tap = [&](Vec2 place) {
        Input::Press(place);
        Play(0.1);
        Input::Release();
        Play(0.3);
        return std::exchange(_clicks, 0);
    };
    // Both places are just 2 units inside the edge, where a button that shrinks under the finger
    // could slip away from it.
    for (const Vec2 place : {Vec2{area.X + 2, area.Center().Y}, Vec2{area.Center().X, area.Max().Y - 2}})
        EXPECT_EQ(tap(place), 1);
    // A moving button is hit where it was when the finger came down.
    const Tween flight = Tween::Move(button, Axis::X, 5000, 1).SetEase(Ease::Linear);
    EXPECT_EQ(tap(area.Center()), 1);

    // If something covers it before the release, there is no click.
    flight.Kill();
    // The flight has carried the button away; the following presses need it back at its place.
    RectTransform::Of(*button)->SetAnchoredPosition({0, 0});
    Input::Press(area.Center());
    Play(0.1);
    const auto cover = Instantiate(MakeObject(R"({"Image": {}})"), canvas);
    Input::Release();
    Play(0.1);
    EXPECT_EQ(_clicks, 0);
    DestroyNow(cover);
    // The finger may leave the button and come back.
    Input::Press(area.Center());
    // The pressed state follows the finger in and out. The last round ends outside, so the release
    // must not click.
    for (const bool isOn : {true, false, true, false}) {
        Input::Move(isOn ? area.Min() + Vec2{2, 2} : area.Max() + Vec2{20, 0});
        Play(0.1);
        EXPECT_EQ(button->GetComponent<Button>()->IsPressed(), isOn);
    }
    Input::Release();
    Play(0.1);
    EXPECT_EQ(_clicks, 0);
}

TEST_F(TouchTest, AListIsStoppedByATapThatClicksNothing) {
    const auto canvas = Make(R"({"rect": "600x1000", "use": "ui/ScrollView", "items": [
        {"name": "B", "use": "ui/Button", "rect": "600x9000"}]})");
    // The button is 9000 units high, so it is under the finger wherever the list has come to rest.
    Count(canvas->FindBelow("B"));
    const auto list = canvas->GetComponentInChildren<ScrollRect>();
    Input::Drag({540, 700}, {540, 1200}, 4);
    Play(0.1);
    // If the list did not glide, the tap below would be an ordinary click and prove nothing.
    ASSERT_GT(list->Velocity().Y, 500);
    Input::Tap({540, 900});
    Play(0.1);
    EXPECT_EQ(list->Velocity().Y, 0);
    EXPECT_EQ(_clicks, 0);
    // The same tap on the resting list clicks.
    Input::Tap({540, 900});
    Play(0.1);
    EXPECT_EQ(_clicks, 1);
}

TEST_F(TouchTest, AListGoesAllTheWayOfTheQuickestFlick) {
    const auto canvas =
        Make(R"({"rect": "600x1000", "use": "ui/ScrollView", "items": [{"rect": "600x9000", "Image": {}}]})");
    const auto list = canvas->GetComponentInChildren<ScrollRect>();
    Input::Drag({540, 700}, {540, 1100}, 1);  // its first movement is its last
    Play(0.1);
    // The speed has to come from that one movement, as there is no second one to measure by.
    EXPECT_GT(list->Velocity().Y, 500);
}

TEST_F(TouchTest, APageThatOpensAgainIsAsItFirstWas) {
    const auto page = Make(R"({"rect": "600x1000", "use": "ui/ScrollBody", "items": [
        {"name": "B", "use": "ui/Button"}, {"rect": "400x9000", "Image": {}}]})");
    const auto button = page->FindBelow("B")->GetComponent<Button>();
    // The look of the untouched page, with which each reopening is compared.
    const std::string first = LookOf(*page);
    for (const Vec2 way :
         {Vec2{0, 400}, Vec2{0, 0}}) {  // closed while the list glides, and while the button is held
        // Asked for in each round, because the page must have returned to where it was.
        const Vec2 place = PlaceOf(button->Owner()).Center();
        Input::Press(place);
        Input::Move(place + way / 2);
        Input::Wait(1);
        Input::Move(place + way);
        Play(0.06);
        // The page closes before the finger is lifted, so the release finds it switched off.
        // Neither a scroll position nor a pressed button may be left over from that.
        page->SetActive(false);
        Input::Release();
        Play(0.1);
        page->SetActive(true);
        Play(0.1);
        EXPECT_EQ(LookOf(*page), first);
        EXPECT_FALSE(button->IsPressed());
    }
}

TEST_F(TouchTest, AButtonInAShortListForgivesASlip) {
    const auto button =
        Make(R"({"use": "ui/ScrollView", "items": [{"name": "B", "use": "ui/Button"}]})")->FindBelow("B");
    Count(button);
    const Vec2 place = PlaceOf(button).Center();
    // The content is shorter than the list and there is nothing to scroll, so a slip of 30 units
    // still counts as a tap.
    Input::Drag(place, place + Vec2{0, 30}, 2);
    Play(0.1);
    EXPECT_EQ(_clicks, 1);
}

TEST_F(TouchTest, OfNestedListsTheOneMovesThatTheFingerMeans) {
    const auto canvas = Make(R"({"rect": "600x1000", "name": "Outer", "use": "ui/ScrollView", "items": [
        {"name": "Inner", "rect": "500x300", "Image": {}, "ScrollRect": {"horizontal": true, "vertical": false},
         "children": [{"name": "Content", "rect": "left 2000x300", "Image": {}}]},
        {"rect": "500x3000", "Image": {}}]})");
    const auto outer = canvas->FindBelow("Outer")->GetComponent<ScrollRect>();
    const auto inner = canvas->FindBelow("Inner")->GetComponent<ScrollRect>();
    const Vec2 place = PlaceOf(inner->Owner()).Center();
    // Mostly sideways, so it is meant for the inner list, though the finger also moves 20 units
    // up. Of the 1500 units that can be scrolled, 200 are about 0.13.
    Input::Drag(place, place + Vec2{-200, 20}, 5);
    Play(0.02);
    EXPECT_GT(inner->HorizontalNormalizedPosition(), 0.05f);
    EXPECT_EQ(outer->VerticalNormalizedPosition(), 1);
    // The inner list must have stopped gliding; otherwise it would move on by itself and fail the
    // last comparison.
    Play(3);
    const float reached = inner->HorizontalNormalizedPosition();
    Input::Drag(place, place + Vec2{20, 200}, 5);
    Play(0.02);
    EXPECT_LT(outer->VerticalNormalizedPosition(), 0.97f);
    EXPECT_EQ(inner->HorizontalNormalizedPosition(), reached);
}

TEST_F(TouchTest, ASecondFingerDoesNotTakeTheList) {
    const auto list = Make(R"({"rect": "600x1000", "use": "ui/ScrollView", "items": [{"rect": "500x5000"}]})")
                          ->GetComponentInChildren<ScrollRect>();
    // Moves a finger up by 200 units in five parts of 40 and plays them all.
    const auto move = [](Vec2 from, int finger) {
        for (int i = 1; i <= 5; ++i) Input::Move(from + Vec2{0, 40.f * float(i)}, finger), Input::Wait(1);
        Play(0);
    };
    Input::Press({540, 700});
    move({540, 700}, 0);
    // Read after the first movement, when the list already follows the finger.
    const float before = list->Content()->AnchoredY();
    Input::Press({600, 900}, 1);
    move({600, 900}, 1);
    Input::Release(1);
    EXPECT_NEAR(list->Content()->AnchoredY(), before, 1);
    // The first finger goes on from 900, where it stopped. The list must follow it by the full 200
    // units, as if there had been no second finger.
    move({540, 900}, 0);
    EXPECT_NEAR(list->Content()->AnchoredY(), before + 200, 1);
}

}  // namespace
}  // namespace ombrik
