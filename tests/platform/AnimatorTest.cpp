/*
 * Drives an Animator through controllers written as JSON and checks what it writes to objects,
 * which events it tells and which state it ends in. The fixture builds a Thing with an Actor and a
 * nested Icon; Play gives Thing an Animator with a controller, and Step moves the engine on by 0.1
 * at a time. Events call the Actor's described methods by name, these add to a log, and Take hands
 * the log over and empties it. An expectation therefore depends on the steps and Takes before it,
 * and an added step shifts the ones that follow.
 */
#include "platform/motion/Animator.h"

#include <gmock/gmock.h>

#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// An animated component that notes its calls.
class Actor : public Component, public IAnimated {
    DESCRIBED_CLASS(Actor, Component)
public:
    void Slice() { Note("slice"); }
    void Say(const std::string& text) { Note(text); }
    void Stop() {
        Note("stop");
        Owner()->SetActive(false);
    }
    void Pause() {
        Note("pause");
        Owner()->GetComponent<Animator>()->SetEnabled(false);
    }
    // Destroys the owner, and this Actor with it, while the method still runs, so nothing may
    // touch a member after DestroyNow.
    void Vanish() {
        Note("vanish");
        DestroyNow(Owner());
    }
    // Offers "color" as the one property that tracks can animate here; other names give an empty
    // optional. Both lambdas hold this, so they may be called only while the Actor lives.
    std::optional<AnimatedProperty> FindAnimated(std::string_view property) override {
        if (property != "color") return {};
        return AnimatedProperty{[this] { return TweenValue(Tint); },
                                [this](const TweenValue& value) { Tint = value.As<Color>(), ++Writes; }};
    }
    // Counts calls of the setter, not changes: writing the same colour twice adds two.
    int Writes = 0;
    std::string Take() { return std::exchange(_log, {}); }
    Color Tint;

private:
    void Note(const std::string& what) { _log += what + " "; }
    std::string _log;
};
// The methods are listed so that events can call them by name. Tint is left out, as tracks reach
// it through FindAnimated.
DESCRIBE(Actor, Slice, Say, Stop, Pause, Vanish)

namespace {

using testing::HasSubstr;

class AnimatorTest : public testing::Test {
protected:
    AnimatorTest() {
        Engine::Reset();
        Thing = SceneObject::Create("Thing");
        // Icon is a grandchild of Thing, yet the track "Icon/active" in Door reaches it, so a path
        // may skip the levels between.
        Icon = SceneObject::Create("Icon", SceneObject::Create("Panel", Thing));
        // Inside the fixture the member Actor hides the class of that name, hence the qualified
        // name.
        Actor = Thing->AddComponent<ombrik::Actor>();
    }
    ~AnimatorTest() override { Engine::Reset(); }

    // A mistake in the text leaves here as a JsonError, which MistakesInContentNameTheirPlace
    // relies on.
    static Ref<AnimatorController> Read(const std::string& text) {
        const auto controller = Assets::Create<AnimatorController>();
        JsonReader({.RefuseUnknown = true}).Read(*controller, Json::Parse(text));
        controller->Check();
        return controller;
    }
    Ref<Animator> Play(const std::string& text) {
        const auto animator = Thing->AddComponent<Animator>();
        animator->SetController(Read(text));
        return animator;
    }
    static void Step(int times = 1) {
        for (int i = 0; i < times; ++i) Engine::Step(0.1);
    }

    Ref<SceneObject> Thing, Icon;
    Ref<ombrik::Actor> Actor;
};

// The times are multiples of the 0.1 that Step uses, and position.y rises by 1 per step in
// Opening. Speed starts at 1.5, so "Speed > 1" already holds and Opening waits only for its end.
// Opened has no tracks at all, which shows what happens to values that a state leaves alone.
constexpr const char* Door = R"({
    "parameters": {"Open": false, "Shake": "trigger", "Speed": 1.5, "Offset": 0.0},
    "states": {
        "Closed": {"tracks": {"position.y": [[0, 1]]}, "transitions": {"Opening": "Open"}},
        "Opening": {"length": 0.4, "tracks": {"position.y": [[0, 1], [0.4, 5]], "Icon/active": [[0, false], [0.2, true]]},
                    "events": [[0, "Slice"], [0.2, "Say", "half"], [0.4, "Say", "open"]],
                    "transitions": {"Opened": "end & Speed > 1", "Closed": "!Open"}},
        "Opened": {"transitions": {"Closed": "!Open"}},
        "Shaking": {"length": 0.2, "tracks": {"rotation": [[0, 0], [0.2, 90]]}, "events": [[0.2, "Say", "shaken"]],
                    "transitions": {"Closed": "end"}}
    },
    "anyState": {"Shaking": "Shake"}
})";

TEST_F(AnimatorTest, RunsItsStatesAndReportsTheirEvents) {
    const auto animator = Play(Door);
    Step();
    EXPECT_EQ(Thing->LocalPosition().Y, 1);
    animator->SetBool("Open", true);
    // This step takes the transition and also spends its 0.1 in Opening: 0.1 / 0.4 = 0.25, and y
    // is 1 + 4 * 0.25 = 2. Icon stays off until the key at 0.2.
    Step();
    EXPECT_EQ(animator->CurrentState(), AnimatorId("Opening"));
    EXPECT_FLOAT_EQ(animator->NormalizedTime(), 0.25f);
    EXPECT_FLOAT_EQ(Thing->LocalPosition().Y, 2);
    EXPECT_FALSE(Icon->IsActive());
    EXPECT_EQ(Actor->Take(), "slice ");
    Step(2);
    EXPECT_TRUE(Icon->IsActive());
    // Reaches 0.4, tells the last event and leaves for Opened in the same step.
    Step();
    EXPECT_EQ(Actor->Take(), "half open ");
    EXPECT_EQ(animator->CurrentState(), AnimatorId("Opened"));
    EXPECT_EQ(Thing->LocalPosition().Y, 0) << "a state that leaves it alone brings back what was before";

    // Back to Closed first, so that the long step has to enter Opening, cross it and leave it
    // within one frame.
    animator->SetBool("Open", false);
    Step();
    animator->SetBool("Open", true);
    Engine::Step(5);
    EXPECT_EQ(Actor->Take(), "slice half open ") << "all of them in one long frame";
}

TEST_F(AnimatorTest, ATriggerOpensOneTransitionFromAnyState) {
    const auto animator = Play(Door);
    animator->SetTrigger("Shake");
    Step();
    EXPECT_NEAR(Thing->LocalRotation().ToEuler().Z, 45, 0.01);
    // Shaking is halfway, at 0.1 of 0.2. Had the trigger not restarted it, this step would reach
    // its end instead of 45 degrees again.
    animator->SetTrigger("Shake");
    Step();
    EXPECT_NEAR(Thing->LocalRotation().ToEuler().Z, 45, 0.01) << "again from its start";
    // The restarted pass ends once, and the steps after it stay in Closed, since the trigger was
    // used up by its transition.
    Step(5);
    EXPECT_EQ(Actor->Take(), "shaken ");
    EXPECT_EQ(animator->CurrentState(), AnimatorId("Closed"));
    animator->SetTrigger("Shake");
    // Takes the trigger back before a step could use it.
    animator->ResetTrigger("Shake");
    Step(5);
    EXPECT_EQ(Actor->Take(), "");
}

TEST_F(AnimatorTest, PlaysFromAPartOfAStateAndShowsItAtOnceWhenAdvancedByNothing) {
    const auto animator = Play(Door);
    // The second argument is a part of the length: 0.5 * 0.4 = 0.2, where y is 3. Open has to be
    // true before time is advanced, or "!Open" would lead to Closed.
    animator->Play("Opening", 0.5f);
    animator->SetBool("Open", true);
    animator->Advance(0);
    EXPECT_FLOAT_EQ(Thing->LocalPosition().Y, 3);
    EXPECT_FLOAT_EQ(animator->CurrentLength(), 0.4f);
    // Goes from 0.2 to 0.4. The events at 0 and 0.2 are not after the starting point, so only
    // "open" is told.
    Step(2);
    EXPECT_EQ(Actor->Take(), "open ") << "those before are left out";
}

TEST_F(AnimatorTest, StopsWithSpeedZeroAndWhenDisabledAndThenLeavesWhatCodeSets) {
    const auto animator = Play(Door);
    animator->SetBool("Open", true);
    Step(2);
    // The first round disables at speed 1, the second enables at speed 0, so each way of stopping
    // is tested by itself.
    for (const bool byDisabling : {true, false}) {
        animator->SetEnabled(!byDisabling);
        animator->SetSpeed(byDisabling ? 1 : 0);
        const float time = animator->NormalizedTime();
        Step(3);
        EXPECT_EQ(animator->NormalizedTime(), time);
    }
    animator->SetEnabled(false);
    // Opening would put y at 3 here; a disabled animator must not write that over the 42.
    Thing->SetLocalPosition({0, 42, 0});
    Step(3);
    EXPECT_EQ(Thing->LocalPosition().Y, 42);
}

TEST_F(AnimatorTest, StartsAnewAfterBeingInactiveUnlessItKeepsItsState) {
    const auto animator = Play(Door);
    for (const bool keeps : {false, true}) {
        animator->SetKeepsStateWhileInactive(keeps);
        animator->SetBool("Open", true);
        // Six steps outlast the 0.4 of Opening, so the state is Opened when the object goes off.
        // Without keeping, the animator comes back in Closed with Open at its default, false; with
        // keeping, both survive.
        Step(6);
        Thing->SetActive(false);
        Step();
        Thing->SetActive(true);
        Step();
        EXPECT_EQ(animator->GetBool("Open"), keeps);
        EXPECT_EQ(animator->CurrentState(), AnimatorId(keeps ? "Opened" : "Closed"));
    }
    // Resets state and parameters at once, without a step, although the animator is still set to
    // keep its state.
    animator->Rebind();
    EXPECT_EQ(animator->CurrentState(), AnimatorId("Closed"));
    EXPECT_FALSE(animator->GetBool("Open"));
}

TEST_F(AnimatorTest, UnknownNamesAreHarmless) {
    // Stands before the animator is made, so that a message from one of the calls below would be
    // caught.
    const LogCapture capture;
    const auto animator = Play(Door);
    animator->SetTrigger("Nothing");
    animator->SetFloat("", 3);
    animator->Play("Nowhere");
    EXPECT_FALSE(animator->GetBool("Nothing"));
    // This animator gets no controller: it takes triggers and steps, and its length is 0.
    const auto empty = Icon->AddComponent<Animator>();
    empty->SetTrigger("Open");
    Step(2);
    EXPECT_EQ(empty->CurrentLength(), 0);
    EXPECT_EQ(animator->CurrentState(), AnimatorId("Closed"));
    EXPECT_TRUE(capture.Entries().empty());
}

TEST_F(AnimatorTest, EventsMayStopOrDestroyTheirAnimator) {
    // The '%' is the place of the method to call, and withCall replaces just the first one. The
    // state names no length and lasts 0.2, up to its last key.
    const char* loop =
        R"({"states": {"Spin": {"loop": true, "tracks": {"color": [[0, "#000000"], [0.2, "#FFFFFF"]]},
                           "events": [[0.1, "Slice"], [0.1, "%"], [0.2, "Slice"]]}}})";
    const auto withCall = [&](const std::string& call) {
        std::string text = loop;
        return text.replace(text.find('%'), 1, call);
    };
    const auto animator = Play(withCall("Stop"));
    // A step of 1 would cover five passes, but Stop ends the first at 0.1, before the "Slice" at
    // 0.2.
    Engine::Step(1);
    EXPECT_EQ(Actor->Take(), "slice stop ");
    animator->SetController(Read(withCall("Pause")));
    Thing->SetActive(true);
    Engine::Step(1);
    EXPECT_EQ(Actor->Take(), "slice pause ");
    animator->SetEnabled(true);
    // Both events at 0.1 were told before the pause, so going on to 0.11 tells nothing; the next
    // step reaches 0.21 and tells the one at 0.2.
    Engine::Step(0.01);
    EXPECT_EQ(Actor->Take(), "") << "it stands where it was stopped";
    Engine::Step(0.1);
    EXPECT_EQ(Actor->Take(), "slice ");

    animator->SetController(Read(withCall("Slice")));
    // 0.3 is one and a half passes: three calls in the first and the two at 0.1 in the second.
    // NormalizedTime counts whole passes too, hence 1.5, with the colour halfway to white.
    Engine::Step(0.3);
    EXPECT_EQ(Actor->Take(), "slice slice slice slice slice ");
    EXPECT_NEAR(Actor->Tint.R, 0.5, 0.01);
    EXPECT_NEAR(animator->NormalizedTime(), 1.5, 0.01);
    animator->SetController(Read(withCall("Vanish")));
    // The owner is destroyed in the middle of the animator's own step, after which the Ref tests
    // false.
    Engine::Step(1);
    EXPECT_FALSE(animator);
}

TEST_F(AnimatorTest, MovesPartsThatWereMadeAnewOnceItStartsAgain) {
    const auto animator =
        Play(R"({"states": {"Walk": {"loop": true, "tracks": {"Panel/position.x": [[0, 3]]}}}})");
    Step();
    DestroyNow(Icon->Parent());
    // Has the name that the track asks for, but the animator looks for its parts only when it
    // starts, so x stays 0 until Rebind.
    const auto panel = SceneObject::Create("Panel", Thing);
    Step();
    EXPECT_EQ(panel->LocalPosition().X, 0);
    animator->Rebind();
    Step();
    EXPECT_EQ(panel->LocalPosition().X, 3);
    panel->SetLocalPosition({});
    // Switching the object off and on starts the animator anew as well, so the next Panel is found
    // without Rebind.
    Thing->SetActive(false);
    DestroyNow(panel);
    const auto next = SceneObject::Create("Panel", Thing);
    Thing->SetActive(true);
    Step();
    EXPECT_EQ(next->LocalPosition().X, 3);
}

TEST_F(AnimatorTest, MovesAPartThatWasGoneDuringAnotherState) {
    const auto animator = Play(R"({"states": {
        "Walk": {"tracks": {"Panel/position.x": [[0, 3]]}},
        "Rest": {"tracks": {"position.x": [[0, 1]]}}}})");
    Step();
    DestroyNow(Icon->Parent());
    animator->Play("Rest");
    Step();
    const auto panel = SceneObject::Create("Panel", Thing);
    // Entering Walk again finds the new Panel without Rebind. Leaving it brings back 0, the value
    // from before Walk wrote 3.
    animator->Play("Walk");
    Step();
    EXPECT_EQ(panel->LocalPosition().X, 3);
    animator->Play("Rest");
    Step();
    EXPECT_EQ(panel->LocalPosition().X, 0);
}

TEST_F(AnimatorTest, AClipThatSwitchesItsOwnObjectOffTellsItsEventsOnce) {
    const auto animator = Play(R"({"states": {"Die": {
        "tracks": {"active": [[0, true], [0.3, false]]},
        "events": [[0, "Slice"], [0.3, "Say", "dead"], [0.5, "Say", "never"]]}}})");
    for (const bool keeps : {false, true}) {
        animator->SetKeepsStateWhileInactive(keeps);
        // The clip switches Thing off at 0.3. "dead" lies at that same time and is still told,
        // while 0.5 is not reached.
        Step(6);
        EXPECT_FALSE(Thing->IsActive());
        EXPECT_EQ(Actor->Take(), "slice dead ");
        // Rebind comes before SetActive, so that the clip starts from 0 even when the animator
        // keeps its state.
        animator->Rebind();
        Thing->SetActive(true);
    }
}

TEST_F(AnimatorTest, WritesOnceAFrameAndOnlyLooksNeverWithoutADisplay) {
    const auto animator = Play(R"({"states": {"Walk": {"loop": true, "events": [[0.2, "Slice"]],
                                                       "tracks": {"color": [[0, "#000000"], [0.4, "#FFFFFF"]]}}}})");
    // 600 frames of 1/60 make 10, or 25 passes of 0.4, so about 625 writes are expected.
    for (int i = 0; i < 600; ++i) Engine::Step(1.0 / 60);
    EXPECT_NEAR(Actor->Writes, 600, 30) << "each pass writes its end too";
    Actor->Take();
    Actor->Writes = 0;
    animator->SetOnlyLooks(true);
    // Without a display the colour is not written, but time runs on: 0.4 is one pass and tells its
    // event once.
    Step(4);
    EXPECT_EQ(Actor->Writes, 0);
    EXPECT_EQ(Actor->Take(), "slice ");
    for (const float speed : {0.5f, 2.0f}) {  // it rests between two looks
        animator->SetSpeed(speed);
        const float before = animator->NormalizedTime();
        // 0.3 of time is 0.375 of a pass at speed 0.5 and 1.5 passes at speed 2.
        for (int i = 0; i < 30; ++i) Engine::Step(0.01);
        EXPECT_NEAR(animator->NormalizedTime() - before, speed * 0.3 / 0.4, 0.001) << speed;
    }
}

TEST_F(AnimatorTest, WhatHasEndedUnseenIsThereWhenADisplayOpens) {
    const auto animator = Play(R"({"states": {"Rise": {"tracks": {"position.x": [[0, 0], [0.2, 3]]}}}})");
    animator->SetOnlyLooks(true);
    // Passes the end at 0.2 with no display, so x has not reached 3. The end has to be written
    // once a display is open, though the state no longer moves.
    Step(4);
    EXPECT_LT(Thing->LocalPosition().X, 3);
    Display::Open({.Width = 64, .Height = 64, .IsHeadless = true});
    Step();
    Display::Close();
    EXPECT_EQ(Thing->LocalPosition().X, 3);
}

TEST_F(AnimatorTest, MistakesInContentNameTheirPlace) {
    const auto messageOf = [](const std::string& text) -> std::string {
        try {
            Read(text);
        } catch (const JsonError& error) {
            return error.what();
        }
        // An empty text means that nothing was thrown, and it fails the expectations below.
        return "";
    };
    EXPECT_THAT(messageOf(R"({"states": {"A": {"transitions": {"B": "end"}}}})"),
                HasSubstr("states.A.transitions: there is no state \"B\""));
    EXPECT_THAT(messageOf(R"({"states": {"A": {}}, "anyState": {"A": "!Go"}})"),
                HasSubstr("anyState: there is no parameter \"Go\""));
    EXPECT_THAT(messageOf(R"({"states": {"A": {"tracks": {"scale": [[1, 0], [0, 1]]}}}})"),
                HasSubstr("order of time"));
    // An event begins with its time; here the method stands in that place.
    EXPECT_THAT(messageOf(R"({"states": {"A": {"events": [["Go"]]}}})"), HasSubstr("states.A.events"));
}

}  // namespace
}  // namespace ombrik
