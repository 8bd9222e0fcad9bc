/*
 * Drives buttons and tap areas built from JSON with simulated clicks, presses and drags, and
 * checks what they show, how large they are and whether their listeners hear of it. Some tests
 * call EventSystem::Click on an object directly. The others send input at a point of the display
 * and then step the engine, because presses and animations advance with its steps.
 */
#include <gmock/gmock.h>

#include "framework/widgets/AccessControlButton.h"
#include "framework/widgets/ButtonAnimation.h"
#include "framework/widgets/PointerListeners.h"
#include "platform/core/Clock.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class ButtonsTest : public testing::Test {
protected:
    ButtonsTest() {
        Engine::Reset();
        // Puts {500, 500}, where the tests press and tap, in the middle of the display.
        Display::SetSize(1000, 1000);
    }
    ~ButtonsTest() override { Engine::Reset(); }
};

TEST_F(ButtonsTest, AnAccessButtonShowsWhatItsStateAllows) {
    const auto object = MakeObject(R"({
        "Button": {}, "AccessControlButton": {"open": ["Open"], "close": ["Lock"], "foreshadowed": ["Hint"]},
        "children": [{"name": "Open"}, {"name": "Lock"}, {"name": "Hint"}]
    })");
    const auto button = object->GetComponent<AccessControlButton>();
    // Joins the names of the active children, so a comparison with one name also proves that the
    // other two are hidden.
    const auto shown = [&] {
        std::string names;
        for (const auto& child : object->Children()) names += child->IsActive() ? child->Name() : "";
        return names;
    };
    std::vector<bool> clicks;
    button->Clicked.Add([&](bool isOpen) { clicks.push_back(isOpen); });

    EXPECT_EQ(shown(), "Lock");
    button->SetAccessState(AccessState::Foreshadowed);  // not allowed yet
    EXPECT_EQ(shown(), "Lock");
    button->SetAllowForeshadowed(true);
    // The refused request wasn't kept: allowing the state later doesn't enter it, it has to be set
    // again.
    EXPECT_EQ(button->AccessState(), AccessState::Locked);
    button->SetAccessState(AccessState::Foreshadowed);
    EXPECT_EQ(shown(), "Hint");
    EventSystem::Click(object);
    // Taking the permission away while the state is in use falls back to Locked.
    button->SetAllowForeshadowed(false);
    EXPECT_EQ(shown(), "Lock");
    button->SetHasAccess(true);
    EXPECT_EQ(shown(), "Open");
    EventSystem::Click(object);
    // The click on the foreshadowed button reports false, the one after access was given reports
    // true.
    EXPECT_THAT(clicks, ElementsAre(false, true));
}

TEST_F(ButtonsTest, AButtonGivesWayWhileItIsPressed) {
    const auto button =
        MakeObject(R"({"Canvas": {}, "children": [{"use": "ui/Button", "scale": 0.5}]})")->Child(0);
    // Gives 1 for the button at rest. The width is measured in the world, so it contains the
    // button's own scale as well as the effect of a press.
    const auto size = [&] { return button->GetComponent<RectTransform>()->WorldRect().Width / 200; };
    const auto press = [&](double seconds) {
        Input::Press({500, 500});
        Engine::Step(0.02);
        Engine::Step(seconds);
    };
    press(0.1);
    EXPECT_FLOAT_EQ(size(), 0.93f);
    // Disabled while still held down: the button must return to its full size all the same, and
    // ignore the next press.
    button->GetComponent<Button>()->SetInteractable(false);
    Input::Release();
    Engine::Step(0.02);
    Engine::Step(0.2);
    EXPECT_EQ(size(), 1);
    press(0.1);
    EXPECT_EQ(size(), 1);

    // Works while another animation of the button runs, and may end with it.
    button->GetComponent<Button>()->SetInteractable(true);
    const Tween pulse = Tween::Scale(button, 1, 0.5f).SetLoops(-1, LoopType::Yoyo);
    Input::Release();
    Engine::Step(0.02);
    Engine::Step(0.2);
    press(0.1);
    EXPECT_TRUE(pulse.IsPlaying());
    // The pulse keeps changing the local scale, so the press is checked as a factor on top of it:
    // at 0.5 the size would be 0.93, at 0.75 it would be 1.395.
    EXPECT_FLOAT_EQ(size(), 0.93f * button->LocalScale().X * 2);
    button->GetComponent<ButtonAnimation>()->PlayAnimation();
    DestroyNow(button);
    // Steps once more with the button destroyed in the middle of its animations; getting through
    // this step is the whole check.
    Engine::Step(0.1);
}

TEST_F(ButtonsTest, WhatHasJustOpenedTakesPressesAMomentLaterAlsoInAPause) {
    Clock::SetTimeScale(0);
    const auto window = MakeObject(R"({"LatePress": {}})");
    EXPECT_FALSE(CanvasGroup::IsInteractable(*window));
    // Ten steps of 0.1 make one second, which must count although the time scale is 0.
    for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    EXPECT_TRUE(CanvasGroup::IsInteractable(*window));
}

TEST_F(ButtonsTest, AClickIsHeardAlsoWhenItTakesTheButtonAway) {
    const auto ui = MakeObject(R"({"children": [
        {"name": "Sound", "ButtonSound": {}, "AudioSource": "sounds/Click"},
        {"name": "Locked", "use": "ui/Button", "interactable": false}, {"name": "Open", "use": "ui/Button"}
    ]})");
    const auto sound = ui->Find("Sound")->GetComponent<AudioSource>();
    EventSystem::Click(ui->Find("Locked"));
    EXPECT_FALSE(sound->IsPlaying());
    const auto open = ui->Find("Open");
    // Hides the button from within its own click. The audio source sits on a sibling, so it stays
    // active and can still play.
    open->GetComponent<Button>()->Clicked.Add([&] { open->SetActive(false); });
    EventSystem::Click(open);
    EXPECT_TRUE(sound->IsPlaying());
}

TEST_F(ButtonsTest, ADragIsNoTap) {
    const auto area = MakeObject(R"({"Canvas": {}, "children": [{"Image": {}, "Clickable": {}}]})")->Child(0);
    int taps = 0;
    area->GetComponent<Clickable>()->Clicked.Add([&] { ++taps; });
    Input::Tap({500, 500});
    Input::Drag({500, 500}, {600, 600}, 3);
    for (int i = 0; i < 20; ++i) Engine::Step(0.02);
    EXPECT_EQ(taps, 1);
    // With a drag listener on the same object a drag must still not count as a tap, so the only
    // one remains that of Input::Tap.
    area->AddComponent<UIDragListener>();
    Input::Drag({500, 500}, {600, 600}, 3);
    for (int i = 0; i < 20; ++i) Engine::Step(0.02);
    EXPECT_EQ(taps, 1);
}

}  // namespace
}  // namespace ombrik
