/*
 * Checks when the engine calls components and what becomes of the tree, references, time and
 * routines around those calls. Probe and Walker write lines into the shared list calls, and Take
 * empties it, so an expectation covers just what came since the last Take. Probe can also react
 * through Then, which lets a test change the tree in the midst of a callback. Engine::Step moves
 * everything on by one frame.
 */
#include "platform/scene/Scene.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {
std::vector<std::string> calls;
}

// Notes the calls that it gets, and can be told to react to them.
class Probe : public Component {
    DESCRIBED_CLASS(Probe, Component)
public:
    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnFirstFrame() override { Note("first"); }
    void Update() override { Note("update"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }

    std::string Label;
    Ref<Probe> Friend;
    std::unique_ptr<class ProbeData> Data;
    std::function<void(const std::string&)> Then;

private:
    void Note(const std::string& what) {
        // The note goes in before the reaction, so what the reaction causes is listed after the
        // call that caused it.
        calls.push_back((Label.empty() ? Name() : Label) + " " + what);
        if (Then) Then(what);
    }
};

class EarlyProbe : public Probe {
    DESCRIBED_CLASS(EarlyProbe, Probe)
public:
    static constexpr int Order = -1;
};

// An object outside of the scene that refers into it.
class ProbeData : public Described {
    DESCRIBED_CLASS(ProbeData, Described)
public:
    Ref<SceneObject> Target;
};

DESCRIBE(Probe, Label, Friend, Data)
DESCRIBE(EarlyProbe)
DESCRIBE(ProbeData, Target)

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class SceneTest : public testing::Test {
protected:
    SceneTest() {
        // Reset comes first because destroying leftovers writes notes of its own, which clear then
        // removes.
        Engine::Reset();
        calls.clear();
    }
    ~SceneTest() override { Engine::Reset(); }

    static Ref<Probe> Make(const std::string& name, Ref<SceneObject> parent = nullptr) {
        return SceneObject::Create(name, parent)->AddComponent<Probe>();
    }
    static std::vector<std::string> Take() { return std::exchange(calls, {}); }
};

TEST_F(SceneTest, CreatedAndEnabledRunInsideTheCallAndTheFirstFrameBeforeTheFirstUpdate) {
    const auto probe = Make("a");
    EXPECT_THAT(Take(), ElementsAre("a created", "a enabled"));
    Engine::Step(0.1);
    EXPECT_THAT(Take(), ElementsAre("a first", "a update"));
    // Destroy, unlike DestroyNow, takes effect late in the next step, so the component still gets
    // one update there.
    Destroy(probe->Owner());
    Engine::Step(0.1);
    EXPECT_THAT(Take(), ElementsAre("a update", "a disabled", "a destroyed"));
    EXPECT_FALSE(probe);
}

TEST_F(SceneTest, NothingRunsBelowAnInactiveParentUntilItsFirstActivation) {
    const auto parent = SceneObject::Create("parent");
    parent->SetActive(false);
    Make("never", parent);
    const auto child = Make("child", parent);
    Engine::Step(0.1);
    EXPECT_THAT(Take(), IsEmpty());

    // This is the object called never. Its probe has not had OnCreated, so it gets no call to mark
    // its end either.
    DestroyNow(parent->Child(0));
    EXPECT_THAT(Take(), IsEmpty());
    parent->SetActive(true);
    parent->SetActive(false);
    EXPECT_TRUE(child->Owner()->IsActive());
    EXPECT_FALSE(child->IsActiveAndEnabled());
    EXPECT_THAT(Take(), ElementsAre("child created", "child enabled", "child disabled"));
}

TEST_F(SceneTest, ADisabledComponentIsCreatedButHasNoFrames) {
    const auto probe = Make("a");
    // Disabled before any frame, the probe keeps its OnFirstFrame for later: it comes with the
    // first step after it is enabled again.
    probe->SetEnabled(false);
    Engine::Step(0.1);
    EXPECT_THAT(Take(), ElementsAre("a created", "a enabled", "a disabled"));
    probe->SetEnabled(true);
    Engine::Step(0.1);
    EXPECT_THAT(Take(), ElementsAre("a enabled", "a first", "a update"));
}

TEST_F(SceneTest, LowerOrderNumbersComeFirstThenAge) {
    const auto parent = SceneObject::Create("parent");
    parent->SetActive(false);
    const auto late = Make("late", parent);
    SceneObject::Create("early", parent)->AddComponent<EarlyProbe>();
    Make("last", parent);
    parent->SetActive(true);
    EXPECT_THAT(Take(), ElementsAre("early created", "early enabled", "late created", "late enabled",
                                    "last created", "last enabled"));
    late->SetEnabled(false);
    Engine::Step(0.1);
    // Enabling late again must not put it behind last: the order goes by age and not by the time
    // of enabling. The step that follows uses up late's first frame, whose notes are thrown away.
    late->SetEnabled(true);
    Engine::Step(0.1);
    Take();
    Engine::Step(0.1);
    EXPECT_THAT(Take(), ElementsAre("early update", "late update", "last update"));
}

TEST_F(SceneTest, ComponentsMayChangeTheTreeWhileItIsWalked) {
    const auto a = Make("a");
    const auto b = Make("b");
    a->Then = [&](const std::string& what) {
        if (what != "update") return;
        a->Then = nullptr;
        // A new object is created and enabled inside the call and has its first frame within the
        // running step, but its first update in the next one. b has had its first frame and is
        // gone before its update. The error ends only a's update, not the frame.
        Make("new");
        DestroyNow(b->Owner());
        throw Error("and fails");
    };
    LogCapture log;
    Engine::Step(0.1);
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "and fails (in Probe.Update of "));
    EXPECT_THAT(Take(), ElementsAre("a created", "a enabled", "b created", "b enabled", "a first", "b first",
                                    "a update", "new created", "new enabled", "b disabled", "b destroyed",
                                    "new first"));
    Engine::Step(0.1);
    EXPECT_THAT(Take(), ElementsAre("a update", "new update"));
}

TEST_F(SceneTest, WhatIsBeingDestroyedMayDestroyWhatItIsPartOf) {
    for (const std::string when : {"disabled", "destroyed"}) {
        for (const bool isComponent : {true, false}) {
            const auto parent = Make("parent");
            const auto child = Make("child", parent->Owner());
            // The child's end sets off that of its parent, which in turn contains the child. Each
            // of the four cases must still end both exactly once.
            child->Then = [&](const std::string& what) {
                if (what == when) DestroyNow(parent->Owner());
            };
            Destroy(isComponent ? Ref<Object>(child) : Ref<Object>(child->Owner()));
            Engine::Step(0.1);
            EXPECT_FALSE(parent);
            const auto notes = Take();
            EXPECT_EQ(std::ranges::count(notes, "child destroyed"), 1);
            EXPECT_EQ(std::ranges::count(notes, "parent destroyed"), 1);
        }
    }
}

TEST_F(SceneTest, NothingLeavesAnObjectThatIsBeingDestroyed) {
    const auto parent = Make("parent");
    const auto child = SceneObject::Create("child", parent->Owner());
    parent->Then = [&](const std::string& what) {
        // The parent is already being destroyed, so the move is refused with a logged error and
        // the child goes down with it.
        if (what == "disabled") child->SetParent(nullptr);
    };
    LogCapture log;
    DestroyNow(parent->Owner());
    EXPECT_FALSE(child);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "cannot be moved"));
}

TEST_F(SceneTest, GameTimeDoesNotJumpAfterAHalt) {
    Clock::SetTimeScale(2);
    // The 10 s are cut to 0.5 and then doubled by the time scale, which gives 1; scaling first
    // would cut 20 to 0.5. Unscaled time takes the full 10.
    Engine::Step(10, 0.5);
    EXPECT_EQ(Clock::Time(), 1);
    EXPECT_EQ(Clock::UnscaledTime(), 10);
}

TEST_F(SceneTest, ReferencesInsideACopyPointIntoTheCopy) {
    const auto source = Make("source");
    const auto child = Make("child", source->Owner());
    const auto outside = Make("outside");
    source->Friend = child;
    child->Friend = outside;
    child->Data = std::make_unique<ProbeData>();
    // This reference lies in an owned object rather than in a component and must be led to the
    // copy too. The one to outside, which is not part of what is copied, keeps its target.
    child->Data->Target = source->Owner();
    child->Owner()->SetActive(false);
    Take();

    const auto copy = Instantiate(source, Vec3{1, 2, 3});
    EXPECT_THAT(Take(), ElementsAre("source created", "source enabled"));
    ASSERT_EQ(copy->Friend->Owner()->Parent(), copy->Owner());
    EXPECT_EQ(copy->Friend->Friend, outside);
    EXPECT_EQ(copy->Friend->Data->Target, copy->Owner());
    EXPECT_FALSE(copy->Friend->Owner()->IsActive());
    EXPECT_EQ(copy->Owner()->Position().Y, 2);
}

TEST_F(SceneTest, PlacesAreKeptWhenTheParentChanges) {
    const auto parent = SceneObject::Create("parent");
    parent->SetPosition({10, 0, 0});
    parent->SetLocalRotation(Quaternion::FromEuler({0, 180, 0}));  // looks to the left
    parent->SetLocalScale({2, 2, 2});
    const auto child = SceneObject::Create("child");
    child->SetPosition({4, 1, 0});
    child->SetParent(parent);
    EXPECT_NEAR(child->Position().X, 4, 1e-4);
    // Seen from the parent at 10, the child at 4 is -6 away; the half turn makes that 6 and the
    // scale of 2 makes it 3. For the same reason the child's scale of 1 becomes 0.5.
    EXPECT_NEAR(child->LocalPosition().X, 3, 1e-4);
    EXPECT_NEAR(child->LocalScale().X, 0.5, 1e-4);
    child->SetParent(nullptr, false);
    EXPECT_NEAR(child->Position().X, 3, 1e-4);
    // The child has left its parent, so Child(0) throws before SetParent is even called.
    EXPECT_THROW(parent->SetParent(parent->Child(0)), OutOfRangeError);
}

TEST_F(SceneTest, AReloadFinishesTheOldSceneBeforeTheNewOneBegins) {
    auto content = Scenes::SetBuilder([](Scene& scene) {
        const auto object = SceneObject::Create("singleton");
        // Inactive until it is in the new scene, so that the probe's first callbacks already run
        // there.
        object->SetActive(false);
        object->MoveToScene(&scene);
        object->AddComponent<Probe>();
        object->SetActive(true);
    });
    const auto load = Scenes::Load("Main");
    load->AllowActivation(false);
    for (int i = 0; i < 5; ++i) Engine::Step(0.1);
    // Loading halts at 0.9 while activation is held back, and the lack of notes shows that the
    // builder's probe has not come to life.
    EXPECT_EQ(load->Progress(), 0.9);
    EXPECT_THAT(Take(), IsEmpty());
    load->AllowActivation(true);
    Engine::Step(0.1);
    EXPECT_TRUE(load->IsDone());
    const auto survivor = Make("survivor");
    survivor->Owner()->SurviveSceneChanges();
    Take();

    const auto unload = Scenes::Unload(Scenes::Find("Main"));
    while (!unload->IsDone()) Engine::Step(0.1);
    EXPECT_FALSE(Scenes::Find("Main"));
    EXPECT_TRUE(survivor);
    EXPECT_THAT(Take(), testing::Contains("singleton destroyed"));
    Scenes::SetBuilder(std::move(content));
}

class Walker : public Component {
    DESCRIBED_CLASS(Walker, Component)
public:
    // Nothing has no wait, so inner is noted inside StartRoutine. With steps of 0.1, next comes at
    // 0.1 and waits until 0.25, so the step at 0.2 is silent and later comes at 0.3. In the fourth
    // step the fixed step lets Fail throw, and its error arrives at the co_await as from a plain
    // call. EndOfFrame still belongs to that same step.
    Routine Walk() {
        calls.push_back("start");
        co_await Nothing();
        co_await wait::Seconds(0);
        calls.push_back("next");
        co_await wait::Seconds(0.15);
        calls.push_back("later");
        try {
            co_await Fail();
        } catch (const Error&) {
            calls.push_back("caught");
        }
        co_await wait::EndOfFrame();
        calls.push_back("end");
    }
    Routine Nothing() {
        calls.push_back("inner");
        co_return;
    }
    Routine Fail() {
        co_await wait::FixedStep();
        throw Error("inner");
    }
    // Hiding the object stops the routine at its next co_await and not at once, so hidden is noted
    // and never is not. With atOnce it ends inside StartRoutine.
    Routine HideItself(bool atOnce) {
        if (!atOnce) co_await wait::NextFrame();
        Owner()->SetActive(false);
        calls.push_back("hidden");
        co_await wait::NextFrame();
        calls.push_back("never");
    }
};
DESCRIBE(Walker)

TEST_F(SceneTest, RoutinesStepWithTheFramesAndNestedOnesCostNone) {
    const auto walker = SceneObject::Create("w")->AddComponent<Walker>();
    const RoutineHandle routine = walker->StartRoutine(walker->Walk());
    const Task<> task = routine.AsTask();
    EXPECT_THAT(Take(), ElementsAre("start", "inner"));
    Engine::Step(0.1);
    EXPECT_THAT(Take(), ElementsAre("next"));
    Engine::Step(0.1);
    EXPECT_THAT(Take(), IsEmpty());
    Engine::Step(0.1);
    EXPECT_THAT(Take(), ElementsAre("later"));
    EXPECT_TRUE(routine.IsRunning());
    Engine::Step(0.1);
    EXPECT_THAT(Take(), ElementsAre("caught", "end"));
    EXPECT_TRUE(task.IsDone());
}

TEST_F(SceneTest, RoutinesEndSilentlyWithTheirObject) {
    const auto walker = SceneObject::Create("w")->AddComponent<Walker>();
    walker->StartRoutine(walker->HideItself(false));
    const RoutineHandle other = walker->StartRoutine(walker->Walk());
    LogCapture log;
    // HideItself was started first and hides the object before Walk can go on to next in the same
    // step.
    for (int i = 0; i < 3; ++i) Engine::Step(0.1);
    EXPECT_FALSE(other.IsRunning());
    EXPECT_THAT(Take(), ElementsAre("start", "inner", "hidden"));
    EXPECT_THAT(log.Entries(), IsEmpty());
    EXPECT_FALSE(walker->StartRoutine(walker->Walk()).IsRunning());
    EXPECT_TRUE(log.Contains(LogLevel::Error, "its object is not active"));
    walker->Owner()->SetActive(true);
    EXPECT_FALSE(walker->StartRoutine(walker->HideItself(true)).IsRunning());
}

}  // namespace
}  // namespace ombrik
