/*
 * Plays the gallery through real touches and checks popups, pages and lists on several screen
 * shapes. Input is queued and takes effect only while frames are stepped, so a Tap is followed by
 * Play before anything is checked. PlaceOf finds the point to touch and at the same time expects
 * the object to be within the screen, so each tap on an object also tests the layout. Log messages
 * are captured throughout, since errors inside the game show up there.
 */
#include <gmock/gmock.h>

#include <cstdlib>
#include <random>

#include "framework/popups/Popup.h"
#include "framework/widgets/Dialog.h"
#include "framework/widgets/ScrollGrid.h"
#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Taps through the gallery as a player would, on screens of several shapes.
class GalleryTest : public testing::TestWithParam<std::pair<int, int>> {
protected:
    GalleryTest() {
        Engine::Reset();
        Display::SetSize(GetParam().first, GetParam().second);
        Scenes::Load("Gallery");
        if (!StepUntil([] { return Scenes::Find("GalleryHall") != nullptr; }))
            throw Error("It does not start.");
        Play(1);  // until the loading screen has gone
    }
    ~GalleryTest() override { Engine::Reset(); }

    static Ref<SceneObject> Find(std::string_view name) {
        return Scenes::Find("GalleryHall")->Roots()[0]->FindBelow(name);
    }
    // Until all input has been played, and some time longer.
    static void Play(double seconds) {
        while (Input::IsWaiting()) Engine::Step(0.02);
        for (double time = 0; time < seconds; time += 0.02) Engine::Step(0.02);
    }
    // Leaving the screen is noted as a failure, but the centre is returned anyway and the test
    // goes on.
    static Vec2 PlaceOf(const Ref<SceneObject>& object) {
        const Rect place = object->GetComponent<RectTransform>()->WorldRect();
        const Vec2 screen = Display::Size();
        EXPECT_TRUE(place.X >= 0 && place.Y >= 0 && place.Max().X <= screen.X && place.Max().Y <= screen.Y)
            << object->Name() << " leaves the screen";
        return place.Center();
    }
    static void Tap(const Ref<SceneObject>& object) {
        Input::Tap(PlaceOf(object));
        Play(0.3);
    }
    static std::vector<std::string> OpenPopups() {
        std::vector<std::string> titles;
        for (const auto& popup : PopupSystem::Current()->ActivePopups())
            titles.push_back(popup->Owner()->FindBelow("Title")->GetComponent<Text>()->GetText());
        return titles;
    }
    static void TapInPopup(std::string_view name) {
        Play(0.8);  // until it takes touches
        Tap(PopupSystem::Current()->ActivePopups().back()->Owner()->FindBelow(name));
    }

    // Members are made before the constructor's body runs, so exceptions while the gallery starts
    // are captured as well.
    LogCapture _log;
};

TEST_P(GalleryTest, PopupsOpenQueueStackAndClose) {
    Tap(Find("Info"));
    EXPECT_THAT(OpenPopups(), ElementsAre("Spinner gears"));
    Tap(Find("Queue"));  // it can't be clicked now
    EXPECT_THAT(OpenPopups(), ElementsAre("Spinner gears"));
    TapInPopup("CloseButton");

    Tap(Find("Queue"));
    // Queued popups come one at a time: each opens only when the one before is closed. The stack
    // below opens all three at once, listed from the bottom.
    for (const char* title : {"Number 1", "Number 2", "Number 3"}) {
        EXPECT_THAT(OpenPopups(), ElementsAre(title));
        TapInPopup("Button");
    }
    Tap(Find("Stack"));
    EXPECT_THAT(OpenPopups(), ElementsAre("At the bottom", "In the middle", "On top"));
    // More taps beside the popups than there are popups. The upper two close, but the bottom one
    // ignores the rest and needs its button.
    for (int i = 0; i < 4; ++i) {
        Input::Tap({5, 5});
        Play(0.1);
    }
    EXPECT_THAT(OpenPopups(), ElementsAre("At the bottom"));
    TapInPopup("Button");
    EXPECT_THAT(OpenPopups(), IsEmpty());
    EXPECT_THAT(_log.Messages(LogLevel::Exception), IsEmpty());
}

TEST_P(GalleryTest, TheSpeechBoxAndTheOtherPagesFitTheScreen) {
    Tap(Find("Right"));
    Tap(Find("Dialog")->FindBelow("Button"));
    for (const char* page : {"Theme", "Controls", "Widgets", "Units", "Spells", "States"})
        Tap(Find("Pages")->Find(page));
    EXPECT_THAT(_log.Messages(LogLevel::Exception), IsEmpty());
}

TEST_P(GalleryTest, EveryPageStaysWithinReachWhileTheScreenChanges) {
    for (const auto& [width, height] :
         {std::pair(1920, 1080), std::pair(1080, 1920), std::pair(1200, 1600)}) {
        Display::SetSize(width, height);
        // No expectation is visible here because PlaceOf contains it. The pages must fit at once
        // after the change of size.
        for (const auto& page : Find("Pages")->Children()) PlaceOf(page.get());  // before the next frame
        Play(0.1);
    }
}

TEST_P(GalleryTest, ALongListIsDraggedAndChanged) {
    Tap(Find("Pages")->Find("Lists"));
    const auto grid = Find("View")->GetComponent<ScrollGrid>();
    const auto textOf = [&](int index) {
        return grid->TryGet(index)->Owner()->GetComponentInChildren<Text>()->GetText();
    };
    // There is a cell for each visible place.
    const int rows = static_cast<int>(grid->ScrollRect()->Viewport()->Height() / (176 + 16));
    // Only whole rows of five count. A viewport 1000 high has 1000 / 192 = 5 rows, so the indexes
    // 0 to 24 must be shown.
    for (int i = 0; i < rows * 5; ++i) EXPECT_TRUE(grid->IsShowed(i)) << i;
    const Vec2 middle = PlaceOf(Find("View"));
    Input::Drag(middle, {middle.X, middle.Y + 300}, 2);
    Play(3);
    EXPECT_LT(grid->ScrollRect()->VerticalNormalizedPosition(), 1);
    // Ten before the last cell that exists, so that TryGet still finds a cell there after the
    // drag. If it is 20, its text is "21". Remove takes an entry before it, which gives "22", and
    // in the reversed list it is "980".
    const int seen =
        std::ranges::max(grid->ScrollElements(), {}, &ScrollGrid::ScrollElement::Index).Index - 10;
    EXPECT_EQ(textOf(seen), std::to_string(seen + 1));
    Tap(Find("Remove"));
    EXPECT_EQ(textOf(seen), std::to_string(seen + 2));
    Tap(Find("Reverse"));
    EXPECT_EQ(textOf(seen), std::to_string(1000 - seen));
    EXPECT_THAT(_log.Messages(LogLevel::Exception), IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Shapes, GalleryTest,
                         testing::Values(std::pair(1080, 1920), std::pair(1080, 2520),
                                         std::pair(1536, 2048)));

// Random touches, on a screen that changes its shape. The variables ACTIONS and SEED change their number and
// the random numbers.
class GalleryFingersTest : public GalleryTest {
protected:
    GalleryFingersTest() {
        Display::Open({.Width = GetParam().first, .Height = GetParam().second, .IsHeadless = true});
    }
    ~GalleryFingersTest() override { Display::Close(); }
};

TEST_P(GalleryFingersTest, NothingThatTheyDoLeavesAnError) {
    const auto numberOf = [](const char* name, int otherwise) {
        const char* text = std::getenv(name);
        return text ? std::atoi(text) : otherwise;
    };
    // The standard fixes the sequence of mt19937 but not the results of its distributions. With
    // the plain remainder in draw, a seed gives the same touches with each library.
    std::mt19937 random(unsigned(numberOf("SEED", 1)));
    const auto draw = [&](int count) { return int(random() % unsigned(count)); };
    // Braces are evaluated from left to right, so x is always drawn before y. In a function call
    // the order would be open.
    const auto anywhere = [&] { return Vec2{float(draw(Display::Width())), float(draw(Display::Height()))}; };
    const auto textOf = [](Vec2 place) {
        return std::to_string(int(place.X)) + " " + std::to_string(int(place.Y)) + " ";
    };
    const std::pair<int, int> shapes[] = {{270, 480}, {300, 400}, {300, 480},
                                          {270, 540}, {270, 630}, {480, 270}};
    const int actions = numberOf("ACTIONS", 100);
    for (int i = 0; i < actions; ++i) {
        std::string action;
        const Vec2 from = anywhere(), to = anywhere();
        // Of 40 numbers, one resizes, one changes the page, 12 drag (2 to 13), 4 use two fingers
        // (14 to 17) and the other 22 tap.
        const int kind = draw(40);
        if (kind == 0) {
            const auto [width, height] = shapes[draw(std::size(shapes))];
            Display::SetSize(width, height);
            action = "resize " + textOf(Display::Size());
        } else if (kind == 1) {
            Tap(Find("Pages")->Child(draw(8)));
            action = "another page";
        } else if (kind < 14) {
            Input::Drag(from, to, 1 + draw(8));
            action = "drag " + textOf(from) + textOf(to);
        } else if (kind < 18) {  // a second finger at the same time
            Input::Press(from);
            Input::Press(to, 1);
            Input::Move(to, 0);
            Input::Move(from, 1);
            // The fingers have swapped places. Half of the time the first one is cancelled instead
            // of lifted, while the second is still down.
            draw(2) ? Input::Release() : Input::Cancel();
            Input::Release(1);
            action = "cross " + textOf(from) + textOf(to);
        } else {
            Input::Tap(from);
            action = "tap " + textOf(from);
        }
        // Between 0 and 0.18 seconds, so the next touch often comes while something is still
        // moving.
        Play(0.02 * draw(10));
        // Checked after each action, so the message names the one that caused the error. With the
        // same SEED and enough ACTIONS it comes again.
        ASSERT_THAT(_log.Messages(LogLevel::Error), IsEmpty()) << i << ": " << action;
        ASSERT_THAT(_log.Messages(LogLevel::Exception), IsEmpty()) << i << ": " << action;
    }
}

INSTANTIATE_TEST_SUITE_P(Fingers, GalleryFingersTest, testing::Values(std::pair(270, 480)));

}  // namespace
}  // namespace ombrik
