/*
 * Checks how Input turns queued actions into what a game sees frame by frame. Calls such as Tap,
 * Move and RunScript only line actions up; Engine::Step then takes one frame, and the queries
 * describe that frame until the next step. A press and its release fall into different frames,
 * however quickly they were queued. One test sends SDL events through an open Display instead, to
 * cover the way from the screen to the pointer.
 */
#include "platform/input/Input.h"

#include <SDL.h>
#include <gmock/gmock.h>

#include "platform/core/Error.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"

namespace ombrik {
namespace {

class InputTest : public testing::Test {
protected:
    // Input and Engine are reached through static functions, so their state would outlive a test;
    // resetting on both sides keeps tests apart.
    InputTest() { Engine::Reset(); }
    ~InputTest() override { Engine::Reset(); }
    // at() throws if there is no touch, which fails the test instead of reading past the end.
    static TouchPhase Phase() { return Input::Touches().at(0).Phase; }
};

TEST_F(InputTest, ATapIsSeenInTwoFrames) {
    Input::Tap({30, 40});
    // Nothing has happened yet: the tap waits for the next step.
    EXPECT_FALSE(Input::IsPointerPressed());
    Engine::Step(0.1);
    EXPECT_TRUE(Input::IsPointerPressed() && Input::IsPointerHeld() && !Input::IsPointerReleased());
    EXPECT_EQ(Input::PointerPosition(), (Vec2{30, 40}));
    EXPECT_EQ(Phase(), TouchPhase::Began);
    Engine::Step(0.1);
    EXPECT_TRUE(!Input::IsPointerPressed() && !Input::IsPointerHeld() && Input::IsPointerReleased());
    EXPECT_EQ(Phase(), TouchPhase::Ended);
    Engine::Step(0.1);
    // An ended touch is listed for one frame and then disappears.
    EXPECT_TRUE(Input::Touches().empty());
    EXPECT_FALSE(Input::IsPointerReleased());
}

TEST_F(InputTest, MovementsOfOneFrameAddUp) {
    Input::Press({0, 0});
    Input::Move({5, 0});
    Input::Move({9, 2});
    Engine::Step(0.1);
    EXPECT_EQ(Phase(), TouchPhase::Began);
    // The press had a frame of its own; both moves come in the next one, with the whole way from
    // {0, 0} to {9, 2} as their Delta.
    Engine::Step(0.1);
    EXPECT_EQ(Phase(), TouchPhase::Moved);
    EXPECT_EQ(Input::Touches()[0].Delta, (Vec2{9, 2}));
    Engine::Step(0.1);
    EXPECT_EQ(Phase(), TouchPhase::Stationary);
    Input::Cancel();
    Engine::Step(0.1);
    EXPECT_EQ(Phase(), TouchPhase::Cancelled);
    EXPECT_FALSE(Input::IsPointerReleased() || Input::IsPointerTapped(1)) << "the player hasn't let go";
}

TEST_F(InputTest, WhatAMouseHeldIsDroppedWhereItWasReleased) {
    Input::Drag({0, 0}, {9, 2}, 1);
    // Queued before the drag is over, this move must wait until a frame has shown the release at
    // {9, 2}.
    Input::Move({50, 50});
    while (!Input::IsPointerReleased()) Engine::Step(0.1);
    EXPECT_EQ(Input::PointerPosition(), (Vec2{9, 2}));
    Engine::Step(0.1);
    EXPECT_EQ(Input::PointerPosition(), (Vec2{50, 50}));
}

TEST_F(InputTest, OtherFingersAreNoPointer) {
    // The second argument is the finger. Finger 1 is listed as a touch, but the pointer doesn't
    // follow it.
    Input::Press({10, 10}, 1);
    Engine::Step(0.1);
    EXPECT_EQ(Input::Touches().size(), 1u);
    EXPECT_FALSE(Input::IsPointerPressed());
    Input::SetMultiTouch(false);  // as in the game
    Input::Press({10, 10}, 2);
    Engine::Step(0.1);
    EXPECT_EQ(Input::Touches().size(), 1u);
}

TEST_F(InputTest, TheFirstFingerOnTheScreenIsThePointerHoweverManyCameBefore) {
    // With these drivers SDL needs neither a screen nor a graphics card. The hints must be set
    // before the display opens.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "software");
    Display::Open({.Width = 100, .Height = 100});
    SDL_FingerID next = 1;  // each touch of the screen has a number of its own
    const auto report = [](SDL_EventType type, SDL_FingerID finger) {
        SDL_Event event{.type = type};
        event.tfinger.fingerId = finger;
        // SDL gives finger positions as fractions of the window, with Y from the top. Input counts
        // from the bottom, so 0.25 of 100 becomes 75.
        event.tfinger.x = 0.5f;
        event.tfinger.y = 0.25f;
        SDL_PushEvent(&event);
        Engine::Step(0.1);
    };
    // The second round uses fingers 3 and 4, so it fails if the pointer were tied to a fixed
    // finger number.
    for (int times = 0; times < 2; ++times) {
        const SDL_FingerID first = next++, second = next++;
        report(SDL_FINGERDOWN, first);
        EXPECT_TRUE(Input::IsPointerPressed());
        EXPECT_EQ(Input::PointerPosition(), (Vec2{50, 75}));
        report(SDL_FINGERDOWN, second);
        EXPECT_EQ(Input::Touches().size(), 2u);
        // The pointer is released with its own finger, although the other one is still down.
        report(SDL_FINGERUP, first);
        EXPECT_TRUE(Input::IsPointerReleased());
        report(SDL_FINGERUP, second);
        Engine::Step(0.1);
        EXPECT_TRUE(Input::Touches().empty());
    }
    Display::Close();
}

TEST_F(InputTest, ATapIsShortAlsoWhereFramesAreLong) {
    // At 60 frames a second, 5 frames are 0.08 seconds and a tap, 30 are half a second and too
    // long for the limit of 0.2. A single frame of 0.5 seconds is over the limit as well, but
    // still a tap when the release comes right after the press.
    for (const auto& [frame, waits, isTap] :
         {std::tuple{1.0 / 60, 5, true}, {1.0 / 60, 30, false}, {0.5, 0, true}, {0.5, 5, false}}) {
        Input::Press({10, 10});
        // A movement of one unit doesn't spoil a tap.
        Input::Move({11, 10});
        if (waits > 0) Input::Wait(waits);
        Input::Release();
        bool wasTapped = false;
        while (Input::IsWaiting()) {
            Engine::Step(frame);
            wasTapped = wasTapped || Input::IsPointerTapped(0.2);
        }
        EXPECT_EQ(wasTapped, isTap) << frame << ", " << waits;
    }
}

TEST_F(InputTest, AHeldKeyIsTypedAgainButPressedOnce) {
    // The key isn't released between the rounds, so the second press is a repetition.
    for (const bool isFirst : {true, false}) {
        Input::PressKey(KeyCode::Escape);
        Engine::Step(0.1);
        EXPECT_EQ(Input::IsKeyPressed(KeyCode::Escape), isFirst);
        EXPECT_TRUE(Input::IsKeyTyped(KeyCode::Escape));
    }
}

TEST_F(InputTest, RunsAScript) {
    // "wait 2" leaves one empty frame after the tap's end. Text and key share a frame, and the key
    // goes up in the next, together with the note. The drag takes two frames for its way, 5 and
    // 10, and one more to let go.
    Input::RunScript("# opens the menu\ntap 5 6\nwait 2\ntype hello you\nkey l\n@look\ndrag 0 0 10 0 2\n");
    std::vector<std::string> seen;
    while (Input::IsWaiting()) {
        Engine::Step(0.1);
        std::string frame = Input::TypedText();
        if (Input::IsKeyPressed(KeyCode::L)) frame += " L";
        if (Input::IsKeyReleased(KeyCode::L)) frame += "l";
        for (const std::string& note : Input::Notes()) frame += "@" + note;
        for (const Touch& touch : Input::Touches()) {
            // Picks the letter by the number of the phase, so the order of TouchPhase must match
            // that of the letters.
            frame += "BMSEC"[int(touch.Phase)] + std::to_string(int(touch.Position.X));
        }
        seen.push_back(frame);
    }
    EXPECT_THAT(seen,
                testing::ElementsAre("B5", "E5", "", "hello you L", "l@look", "B0", "M5", "M10", "E10"));

    for (const char* wrong : {"tap 5", "drag 0 0 1 1 1e9", "wait 1e30", "wait -1"}) {
        try {
            Input::RunScript(std::string("wait 1\n\n") + wrong);
            ADD_FAILURE() << wrong;
        } catch (const FormatError& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr("Line 3"));
        }
    }
}

}  // namespace
}  // namespace ombrik
