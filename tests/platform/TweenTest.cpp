/*
 * Checks tweens from their start to their end: values, callbacks, loops, sequences, easings, and
 * the routines and tasks that wait for them. A tween runs by itself once it is created, and the
 * tests drive it with Step, which advances the engine by 0.1 seconds. Watch makes a tween write
 * its events into a shared log, and Take returns that log and empties it. An expectation therefore
 * covers just what happened since the last Take.
 */
#include "platform/motion/Tween.h"

#include <gmock/gmock.h>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Component.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

// Has a property and can wait.
class Fader : public Component {
    DESCRIBED_CLASS(Fader, Component)
public:
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }
    // The tween is passed by value because the routine goes on after the call has returned. The
    // log is only pointed to and must outlive the routine.
    Routine WaitFor(Tween tween, std::string* log) {
        co_await tween;
        *log += "routine ";
    }

private:
    float _alpha = 1;
};
DESCRIBE(Fader, _alpha)

namespace {

using testing::ElementsAre;
using testing::FloatEq;
using testing::FloatNear;

// The engine is reset before and after each test, so no tween of one test runs on in the next.
// Durations are mostly multiples of the 0.1 seconds of a step, which lets the expected values be
// worked out by hand.
class TweenTest : public testing::Test {
protected:
    TweenTest() {
        Engine::Reset();
        Thing = SceneObject::Create("Thing");
    }
    ~TweenTest() override { Engine::Reset(); }

    // Notes the callbacks of a tween.
    Tween Watch(const Tween& tween, const std::string& name = "") {
        // Makes one callback for each event. Each holds its own copy of the name, since it is
        // called long after Watch has returned.
        const auto note = [this, name](const char* what) {
            return [this, name, what] { Log += name + what + " "; };
        };
        return tween.OnStart(note("start"))
            .OnLoop(note("loop"))
            .OnComplete(note("complete"))
            .OnKill(note("kill"));
    }
    // Runs from the present Number to 4 in four steps, so from 0 it gains 1 with each step. Tests
    // that use it again set Number back first.
    Tween ToFour() {
        return Watch(
            Tween::Value(Number, 4, 0.4f, [this](float value) { Number = value; }).SetEase(Ease::Linear));
    }
    static void Step(int times = 1) {
        for (int i = 0; i < times; ++i) Engine::Step(0.1);
    }
    std::string Take() { return std::exchange(Log, {}); }

    Ref<SceneObject> Thing;
    std::string Log;
    float Number = 0;
};

TEST_F(TweenTest, RunsByItselfAndEndsExactlyAtItsEnd) {
    const Tween tween = ToFour();
    EXPECT_TRUE(tween.IsActive());
    std::vector<float> values;
    // The tween ends with the fourth step; the fifth shows that nothing happens afterwards.
    for (int i = 0; i < 5; ++i) {
        Step();
        values.push_back(Number);
    }
    EXPECT_THAT(values, ElementsAre(FloatEq(1), FloatEq(2), FloatEq(3), 4, 4));
    // The end of the last pass is reported as a loop as well, and an ordinary end is not a kill.
    EXPECT_EQ(Take(), "start loop complete ");
    EXPECT_FALSE(tween.IsActive());
    EXPECT_TRUE(tween.IsComplete());
    // The time stops at the duration and does not count the fifth step.
    EXPECT_FLOAT_EQ(tween.Elapsed(), 0.4f);
}

TEST_F(TweenTest, EachWayToEndHasItsOwnCallbacksAndValue) {
    struct Case {
        void (Tween::*End)() const;
        float Value;
        const char* Callbacks;
        bool IsComplete;
    };
    // After one step Number is 1. Kill leaves it there, while both ways of completing put it at 4,
    // one with callbacks and one without.
    for (const Case& way :
         {Case{&Tween::Kill, 1, "kill ", false}, Case{&Tween::Complete, 4, "loop complete ", true},
          Case{&Tween::CompleteSilently, 4, "", true}}) {
        Number = 0;
        const Tween tween = ToFour();
        Step();
        // Removes the start from the log. The tween is then ended twice, and the second time must
        // add nothing.
        Take();
        (tween.*way.End)();
        (tween.*way.End)();
        Step(5);
        EXPECT_FLOAT_EQ(Number, way.Value);
        EXPECT_EQ(Take(), way.Callbacks);
        EXPECT_EQ(tween.IsComplete(), way.IsComplete);
        EXPECT_FALSE(tween.IsActive());
    }
}

TEST_F(TweenTest, EndsSilentlyWithTheObjectThatItMovesOrIsBoundTo) {
    const auto owner = SceneObject::Create("Owner");
    Watch(Tween::Move(Thing, {1, 0, 0}, 1));
    Watch(Tween::Value(0, 1, 1, [](float) {}).BindTo(owner));
    Watch(Tween::DelayedCall(0.3f, [this] { Log += "called "; }).BindTo(owner));
    Step();
    Take();
    // Also catches complaints: a tween that loses its object must end without a log entry.
    const LogCapture capture;
    Destroy(Thing);
    Destroy(owner);
    Step();
    // To complete the tweens of a destroyed object must do nothing, not even call back.
    Tween::CompleteAll(Thing);
    Step(5);
    EXPECT_EQ(Take(), "");
    EXPECT_TRUE(capture.Entries().empty());
}

TEST_F(TweenTest, TakesItsStartWhenTheDelayIsOverButAnExplicitOneAtOnce) {
    Tween::Move(Thing, Axis::X, 10, 0.2f).SetDelay(0.2f).SetEase(Ease::Linear);
    Step();
    // The object moves during the delay. After 0.3 seconds the tween is halfway from this new
    // place to 10, so X is 8; Y is not touched.
    Thing->SetPosition({6, 5, 0});
    Step(2);
    EXPECT_EQ(Thing->Position(), Vec3({8, 5, 0}));
    Step();
    EXPECT_EQ(Thing->Position(), Vec3({10, 5, 0}));

    // An explicit start is applied at once, although the delay has just begun.
    Tween::Scale(Thing, 1, 0.1f).From(0.5f).SetDelay(0.1f);
    EXPECT_EQ(Thing->LocalScale(), Vec3({0.5f, 0.5f, 0.5f}));
    Step(2);
    EXPECT_EQ(Thing->LocalScale(), Vec3({1, 1, 1}));
}

TEST_F(TweenTest, SettingsShapeTheWay) {
    // Notes the place after each of six steps, then ends the tween and puts the object back to 2,
    // where each of the following cases starts.
    const auto run = [&](const Tween& tween) {
        std::vector<float> places;
        for (int i = 0; i < 6; ++i) {
            Step();
            places.push_back(std::round(Thing->Position().X * 100) / 100);
        }
        tween.Kill();
        Thing->SetPosition({2, 0, 0});
        return places;
    };
    const auto toSix = [&](float seconds = 0.2f) {
        return Tween::Move(Thing, Axis::X, 6, seconds).SetEase(Ease::Linear);
    };
    Thing->SetPosition({2, 0, 0});
    EXPECT_THAT(run(toSix()), ElementsAre(4, 6, 6, 6, 6, 6));
    // The goal is 2 + 6 = 8, so halfway is 5.
    EXPECT_THAT(run(toSix().SetRelative()), ElementsAre(5, 8, 8, 8, 8, 8));
    // The 10 is a speed here: the way of 4 units takes 0.4 seconds, one unit for each step.
    EXPECT_THAT(run(toSix(10).SetSpeedBased()), ElementsAre(3, 4, 5, 6, 6, 6));
    // The sequence must reckon with those 0.4 seconds and not take the speed for a duration of 10.
    const Tween sequence = TweenSequence().Append(toSix(10).SetSpeedBased());
    EXPECT_LT(sequence.Duration(), 1) << "what follows comes at once";
    sequence.Kill();
    // At the end of a pass the goal is shown, not the start of the next pass.
    EXPECT_THAT(run(toSix().SetLoops(2)), ElementsAre(4, 6, 4, 6, 6, 6));
    EXPECT_THAT(run(toSix().SetLoops(-1, LoopType::Yoyo)), ElementsAre(4, 6, 4, 2, 4, 6));
    // Each pass begins where the last one ended, so the object goes on by 2 units a step.
    EXPECT_THAT(run(toSix().SetLoops(-1, LoopType::Incremental)), ElementsAre(4, 6, 8, 10, 12, 14));
    // This easing reaches the goal halfway and is back at the start when it ends.
    EXPECT_THAT(run(toSix().SetEase({Ease::InFlash, 2})), ElementsAre(6, 2, 2, 2, 2, 2));
    // An empty curve holds the start until the time is over and then gives the goal.
    EXPECT_THAT(run(toSix().SetEase(Curve())), ElementsAre(2, 6, 6, 6, 6, 6));
    // A curve that falls from 1 to 0 ends at the start: its last value decides, not the goal.
    EXPECT_THAT(run(toSix().SetEase(Curve::Linear(0, 1, 1, 0))), ElementsAre(4, 2, 2, 2, 2, 2));
    // Without a duration the goal is reached in the first step.
    EXPECT_THAT(run(toSix(0)), ElementsAre(6, 6, 6, 6, 6, 6));
}

TEST_F(TweenTest, AnEndlessOneThatIsCompletedRestsWhereAPassEnds) {
    const Tween pulse = Watch(Tween::Scale(Thing, 2, 0.2f).SetLoops(-1, LoopType::Yoyo));
    Step();
    pulse.Complete();
    // A pass forth and back ends at the scale 1, so that is where it rests and not at the goal of
    // 2.
    EXPECT_EQ(Thing->LocalScale(), Vec3({1, 1, 1}));
    EXPECT_FALSE(pulse.IsActive());
}

TEST_F(TweenTest, TheTimeScaleMovesOnlyThoseInGameTime) {
    Clock::SetTimeScale(0);
    float real = 0;
    ToFour();
    Tween::Value(0, 0.5f, 0.2f, [&](float value) { real = value; }).SetRealTime();
    Step(3);
    EXPECT_EQ(Number, 0);
    EXPECT_EQ(real, 0.5f);
    // Each step is now worth 0.2 seconds of game time, so two steps are enough for the 0.4 seconds
    // that had not yet begun to pass.
    Clock::SetTimeScale(2);
    Step(2);
    EXPECT_EQ(Number, 4);
}

TEST_F(TweenTest, TurnsTheShortestWayUnlessToldOtherwise) {
    const auto degrees = [&] { return Thing->LocalRotation().ToEuler().Z; };
    Thing->SetLocalRotation(Quaternion::FromEuler({0, 0, 350}));
    // From 350 to 30 the short way leads over 0 and is 40 degrees long; halfway is 10.
    Tween::LocalRotate(Thing, {0, 0, 30}, 0.2f).SetEase(Ease::Linear);
    Step();
    EXPECT_NEAR(degrees(), 10, 0.01);
    Step();
    // Taken as given, the way from 30 to 350 is 320 degrees long and halfway is 190. The short way
    // would pass 10 instead.
    Tween::LocalRotate(Thing, {0, 0, 350}, 0.2f, Turn::AsGiven).SetEase(Ease::Linear);
    Step();
    EXPECT_NEAR(degrees(), 190, 0.01);
    Step();
    // A whole turn every four steps. Five steps make 450 degrees, and from 350 that leads to 800,
    // which is 80.
    Tween::LocalRotate(Thing, {0, 0, 360}, 0.4f)
        .SetRelative()
        .SetLoops(-1, LoopType::Incremental)
        .SetEase(Ease::Linear);
    Step(5);
    EXPECT_NEAR(degrees(), 80, 0.01);
}

TEST_F(TweenTest, JumpsPunchesAndShakesEndWhereTheyShould) {
    Tween::Move(Thing, {4, 2, 0}, 0.4f).AsJump(5).SetEase(Ease::Linear);
    Step(2);
    // Halfway the straight path is at 1, and the jump adds its height of 5.
    EXPECT_THAT(Thing->Position().Y, FloatEq(6));
    Step(2);
    EXPECT_EQ(Thing->Position(), Vec3({4, 2, 0}));

    struct Case {
        Tween Swing;
        float Highest, Lowest;
    };
    // The plus turns each lambda into a plain function pointer, so that all three have one type
    // and fit into the same list.
    for (const auto& make : {+[](const Tween& tween) { return &tween.AsPunch(1, 0); },
                             +[](const Tween& tween) { return &tween.AsPunch(10, 1); },
                             +[](const Tween& tween) { return &tween.AsShake(10, 90); }}) {
        float highest = 1, lowest = 1;
        // The 0.5 is the strength of the swing and not a goal: the scale stays between 0.5 and 1.5
        // and returns to 1.
        make(Tween::Scale(Thing, 0.5f, 1).OnUpdate([&] {
            const auto [x, y, z] = Thing->LocalScale();  // shaken in all directions
            highest = std::max({highest, x, y, z});
            lowest = std::min({lowest, x, y, z});
        }));
        // Small steps, so that the peaks of the quick swings are not missed.
        for (int i = 0; i < 100; ++i) Engine::Step(0.01);
        EXPECT_EQ(Thing->LocalScale(), Vec3({1, 1, 1}));
        EXPECT_GT(highest, 1.2f);
        EXPECT_LE(highest, 1.501f);
        EXPECT_GE(lowest, 0.499f);
    }
}

TEST_F(TweenTest, ColorsChangeInAllTheirParts) {
    Color color;
    Tween::Value(Color(0, 0.2f, 0.4f, 1), Color(1, 0.6f, 0, 0), 0.4f, [&](Color value) {
        color = value;
    }).SetEase(Ease::Linear);
    Step(2);
    // Each part is halfway on its own: red from 0 to 1, green from 0.2 to 0.6, blue from 0.4 to 0,
    // and alpha from 1 to 0.
    EXPECT_EQ(color.ToText(), Color(0.5f, 0.4f, 0.2f, 0.5f).ToText());
    Step(2);
    EXPECT_EQ(color.ToText(), Color(1, 0.6f, 0, 0).ToText());
}

TEST_F(TweenTest, FindsThemByTextNumberOrObjectAlsoInsideSequences) {
    const auto fader = Thing->AddComponent<Fader>();
    const auto watched = [&](const Tween& tween, const char* name) { return Watch(tween, name); };
    watched(Tween::DelayedCall(1, [] {}).SetId("pulse"), "text-");
    watched(Tween::DelayedCall(1, [] {}).SetId(Thing->InstanceId()), "number-");
    watched(Tween::To(fader, &Fader::Alpha, &Fader::SetAlpha, 0, 1), "object-");
    // The inner tween has not begun when it is looked for, as the interval before it takes a whole
    // second.
    watched(TweenSequence().AppendInterval(1).Append(Tween::Scale(Thing, 2, 1)), "sequence-");
    Step();
    Take();
    // Returns what the kill wrote into the log, so the caller sees exactly which tweens were hit.
    const auto killed = [&](const TweenId& id) {
        EXPECT_TRUE(Tween::IsAnyActive(id));
        Tween::KillAll(id);
        EXPECT_FALSE(Tween::IsAnyActive(id));
        return Take();
    };
    EXPECT_EQ(killed("pulse"), "text-kill ");
    EXPECT_EQ(killed(fader), "object-kill ");
    // The object is known only to the inner tween, but the whole sequence ends. The tween with the
    // object's number as its id is not found this way and is still there for the next line.
    EXPECT_EQ(killed(Thing), "sequence-kill ");
    EXPECT_EQ(killed(Thing->InstanceId()), "number-kill ");

    const auto place = Thing->AddComponent<RectTransform>();
    // A tween of a component is found by the component and also by the object to which it belongs.
    for (const TweenId& id : {TweenId(place), TweenId(Thing)}) {
        watched(Tween::AnchoredMove(place, Axis::X, 5, 1), "");
        EXPECT_EQ(killed(id), "kill ");
    }
}

TEST_F(TweenTest, CallbacksMayEndDestroyAndStartWhateverTheyLike) {
    const Tween later = Watch(Tween::DelayedCall(0.2f, [] {}), "later-");
    Watch(Tween::Move(Thing, {1, 0, 0}, 0.2f).OnComplete([&] {
        Tween::KillAll(Thing);  // the tween of this callback is over already
        // So many new tweens make the list of running ones grow while it is being gone through.
        for (int i = 0; i < 100; ++i) Tween::Move(Thing, Axis::X, 5, 0.1f);
    }),
          "first-");
    Tween self = Tween::Value(0, 1, 1, [](float) {});
    Watch(self.OnUpdate([&] { self.Kill(); }), "self-");
    const auto other = SceneObject::Create("Other");
    // The tween loses its object in its own update, so it ends without a kill in the log.
    Watch(Tween::Scale(other, 2, 0.2f).OnUpdate([&] { DestroyNow(other); }), "other-");
    Tween::Value(0, 1, 1, [](float) { throw Error("broken"); });

    const LogCapture capture;
    Step(2);
    // In each step the tweens are reported in the order in which they were created.
    EXPECT_EQ(Take(),
              "later-start first-start self-start self-kill other-start later-loop later-complete "
              "first-loop first-complete ");
    EXPECT_EQ(capture.Entries().size(), 1u) << "what fails once is given up";
    // The tweens started in the callback last 0.1 seconds and need this further step to reach 5.
    Step();
    EXPECT_EQ(Thing->Position().X, 5);
}

TEST_F(TweenTest, OneThatIsCompletedByItsOwnStepSaysSoOnce) {
    // With 1.5 the tween is completed early, in its second step. With 4 this happens in its last
    // step, when it would end anyway, and the two ends must not both be reported.
    for (const float limit : {1.5f, 4.f}) {
        Number = 0;
        const Tween tween = ToFour();
        tween.OnUpdate([&] {
            if (Number >= limit) tween.Complete();
        });
        Step(6);
        EXPECT_EQ(Take(), "start loop complete ") << limit;
        EXPECT_EQ(Number, 4);
    }
}

TEST_F(TweenTest, ASequenceRunsItsPartsInOrderHoweverLongTheFrame) {
    // The first move takes the time from 0 to 0.2 with the scaling beside it, then come the pause
    // until 0.3, the callback, and the inner sequence until 0.5.
    const auto build = [&] {
        return TweenSequence()
            .Append(Watch(Tween::Move(Thing, Axis::X, 2, 0.2f).SetEase(Ease::Linear), "a-"))
            .Join(Tween::Scale(Thing, 3, 0.1f))
            .AppendInterval(0.1f)
            .AppendCallback([this] { Log += "call "; })
            .Append(TweenSequence().Append(Watch(Tween::Move(Thing, Axis::X, 4, 0.2f).SetRelative(), "b-")))
            .InsertCallback(0.1f, [this] { Log += "early "; });
    };
    const std::string whole = "a-start a-loop a-complete call b-start b-loop b-complete ";
    build();
    Step();
    EXPECT_EQ(Thing->Position().X, 1);
    EXPECT_EQ(Thing->LocalScale().X, 3);
    EXPECT_EQ(Take(), "a-start early ");
    Step(4);
    // The relative move starts where the first one ended, so it leads from 2 to 6.
    EXPECT_EQ(Thing->Position().X, 6);
    EXPECT_EQ(Take(), "a-loop a-complete call b-start b-loop b-complete ");

    Thing->SetPosition({0, 0, 0});
    build();
    // One frame longer than the whole sequence. The first move reports its end before the callback
    // at 0.1 is called, but nothing is left out.
    Engine::Step(1);
    EXPECT_EQ(Thing->Position().X, 6);
    EXPECT_EQ(Take(), "a-start a-loop a-complete early call b-start b-loop b-complete ");

    Thing->SetPosition({0, 0, 0});
    // Without callbacks the parts must still be applied in order, or the relative move would start
    // from the wrong place.
    build().CompleteSilently();
    EXPECT_EQ(Thing->Position().X, 6);
    EXPECT_EQ(Take(), "");
}

TEST_F(TweenTest, ASequenceGoesBackAndForth) {
    TweenSequence()
        .Append(Tween::Move(Thing, Axis::X, 2, 0.2f).SetEase(Ease::Linear))
        .Append(Tween::Move(Thing, Axis::X, 6, 0.2f).SetEase(Ease::Linear))
        .SetLoops(-1, LoopType::Yoyo);
    std::vector<float> places;
    for (int i = 0; i < 10; ++i) {
        Step();
        places.push_back(std::round(Thing->Position().X * 100) / 100);
    }
    // On the way back the second part runs first, from 6 to 2, and then the first one from 2 to 0.
    EXPECT_THAT(places, ElementsAre(1, 2, 4, 6, 4, 2, 1, 0, 1, 2));
    Tween::KillAll(Thing);

    Thing->SetPosition({0, 0, 0});
    TweenSequence()
        .Append(Tween::Move(Thing, Axis::X, 2, 0.2f))
        .AppendCallback([this] { Log += "call "; })
        .SetLoops(3);
    // Three passes of 0.2 seconds; the callback at the end of a pass is called in each of them.
    Step(6);
    EXPECT_EQ(Thing->Position().X, 2);
    EXPECT_EQ(Take(), "call call call ");
}

// Takes the tween by value, because the task lives on after the call.
Task<> WaitFor(Tween tween, std::string* log) {
    co_await tween;
    *log += "task ";
}

TEST_F(TweenTest, TasksAndRoutinesWaitForItsEndAlsoWhenItIsKilled) {
    const auto fader = Thing->AddComponent<Fader>();
    // Lets a routine and a task wait for the same tween, to compare when each of them goes on.
    const auto wait = [&](const Tween& tween) {
        fader->StartRoutine(fader->WaitFor(tween, &Log));
        WaitFor(tween, &Log).Forget();
    };
    wait(Tween::DelayedCall(0.2f, [this] { Log += "called "; }));
    Step();
    EXPECT_EQ(Take(), "");
    // The task goes on as soon as the tween ends, the routine with the next step.
    Step();
    EXPECT_EQ(Take(), "called task ");
    Step();
    EXPECT_EQ(Take(), "routine ");

    const Tween killed = Tween::Scale(Thing, 2, 10);
    wait(killed);
    // A kill does not wake the waiting ones at once; both go on in the next step.
    killed.Kill();
    EXPECT_EQ(Take(), "");
    Step();
    EXPECT_EQ(Take(), "routine task ");
    // This tween is over already, so neither of them waits and no step is needed.
    wait(killed);
    EXPECT_EQ(Take(), "routine task ");
}

TEST(EaseTest, EasingsLeadFromStartToEnd) {
    for (const auto& member : EnumerationOf(Ease()).Members()) {
        // The 1 matters to the flashing kinds: with 2 they would end at the start.
        const Easing easing(static_cast<Ease>(member.Value), 1);
        EXPECT_EQ(easing.Evaluate(0), 0) << member.Name;
        EXPECT_NEAR(easing.Evaluate(1), 1, 1e-6) << member.Name;
        // Just before and just after the middle, where easings made of two halves could have a
        // jump.
        const float before = easing.Evaluate(0.4999f), after = easing.Evaluate(0.5001f);
        if (member.Name != "Custom") EXPECT_NEAR(before, after, 0.03) << member.Name;
    }
    EXPECT_FLOAT_EQ(Easing(Ease::InQuad).Evaluate(0.5f), 0.25f);
    EXPECT_FLOAT_EQ(Easing(Ease::OutQuad).Evaluate(0.5f), 0.75f);
    // This easing first goes back behind its start.
    EXPECT_LT(Easing(Ease::InBack).Evaluate(0.3f), 0);
    // A larger second argument makes it shoot further beyond the goal.
    EXPECT_GT(Easing(Ease::OutBack, 3).Evaluate(0.7f), Easing(Ease::OutBack).Evaluate(0.7f));
    // In JSON an easing is either a name or a list of points with time and value; an unknown name
    // is an error.
    EXPECT_EQ(JsonForm<Easing>::Read("OutBack"), Easing(Ease::OutBack));
    EXPECT_EQ(JsonForm<Easing>::Read(Json::Parse("[[0, 0], [1, 1]]")), Easing(Curve::Linear(0, 0, 1, 1)));
    EXPECT_THROW(JsonForm<Easing>::Read("Sideways"), JsonError);
}

}  // namespace
}  // namespace ombrik
