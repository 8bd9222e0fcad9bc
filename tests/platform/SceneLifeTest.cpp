/*
 * Tests what callbacks, coroutines and destructors may do to the scene while the engine is at work
 * on it. Mortal passes its callbacks to a React function, which a test sets per component or,
 * through Usual, for those still to be made. The first tests act out single cases with it.
 * RandomLives puts its own check into Usual, counts the callbacks per component and answers them
 * with further random changes; the last test repeats this for many seeds and expects no logged
 * exception.
 */
#include <gmock/gmock.h>

#include <cstdlib>
#include <functional>
#include <map>
#include <random>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/Sleep.h"

// Callbacks may change the scene's tree in any way. Still each component must be created, enabled, disabled
// and destroyed in this order and in pairs, and destroyed ones must not be called. Most mistakes are only
// found by the sanitizers.

namespace ombrik {

// A component whose callbacks do what the test says.
class Mortal : public Component {
    DESCRIBED_CLASS(Mortal, Component)
public:
    // The order matters: RandomLives::Check takes Updated and all after it for the callbacks that
    // need an enabled component.
    enum Moment { Created, Enabled, Disabled, Destroyed, Updated, FixedStep };
    using Reaction = std::function<void(Mortal&, Moment)>;

    // Copied when the component is constructed, so a later change of Usual does not reach
    // components that exist already.
    Reaction React = Usual;
    static inline Reaction Usual;  // for new components
    std::function<void()> AtItsVeryEnd;

    ~Mortal() override {
        if (AtItsVeryEnd) AtItsVeryEnd();
    }
    void OnCreated() override { Call(Created); }
    void OnEnabled() override { Call(Enabled); }
    void OnDisabled() override { Call(Disabled); }
    void OnDestroyed() override { Call(Destroyed); }
    void Update() override { Call(Updated); }
    void FixedUpdate() override { Call(FixedStep); }

    Routine HideLater() {
        co_await wait::NextFrame();
        Owner()->SetActive(false);
    }
    // The first check only waits, so that hide runs inside the condition in a later frame. Hiding
    // the object ends this routine while its own condition is still being evaluated. The true that
    // follows must not resume it, and the logged error would show it if it did.
    Routine WaitUntilHidden(std::function<void()> hide) {
        co_await wait::Until([this, hide, first = Clock::FrameCount()] {
            if (Clock::FrameCount() == first) return false;
            hide();
            return !Owner()->IsActiveInHierarchy();
        });
        Log::Error("nobody waits any more");
    }
    Task<> Sleep() {
        co_await tasks::NextFrame();
        co_await tasks::NextFrame();
    }
    // The guard lives in the coroutine's frame, so its destructor destroys the blocker however the
    // wait ends: by completion, by an error or with the frame itself.
    static Task<> BlockUntil(Task<> closed, Ref<SceneObject> blocker) {
        struct Unblock {
            Ref<SceneObject> Blocker;
            ~Unblock() { DestroyNow(Blocker); }
        } const unblock{blocker};
        co_await closed;
    }
    TaskSource<> Closed;

private:
    void Call(Moment moment) {
        const auto react = React;  // a copy, since it may replace itself
        if (react) react(*this, moment);
    }
};
DESCRIBE(Mortal)

namespace {

class SceneLifeTest : public testing::Test {
protected:
    SceneLifeTest() { Engine::Reset(); }
    ~SceneLifeTest() override {
        Mortal::Usual = nullptr;
        Engine::Reset();
    }
    static Ref<Mortal> Make(Ref<SceneObject> parent = nullptr) {
        return SceneObject::Create("mortal", parent)->AddComponent<Mortal>();
    }
};

TEST_F(SceneLifeTest, WhoSleepsIsPassedOverUntilItsTimeOrUntilSomebodyWakesIt) {
    std::string updates;
    for (const char name : {'a', 'b', 'c'}) {
        // The fixture's Reset still calls this reaction when updates is already gone, so it must
        // not touch the string for any moment but Updated.
        Make()->React = [&updates, name](Mortal& self, Mortal::Moment moment) {
            if (moment != Mortal::Updated) return;
            updates += name;
            // At 0.1 b goes to sleep until 0.35, so the steps at 0.2 and 0.3 pass it over and the
            // one at 0.4 does not: abc, ac, ac, abc. Later steps start from an empty string, so b
            // asks again, but for a time already past, which changes nothing.
            if (name == 'b' && updates == "ab") SleepUntil(self, 0.35);
        };
    }
    const auto steps = [&](int count) {
        for (; count > 0; --count) Engine::Step(0.1);
        return std::exchange(updates, {});
    };
    EXPECT_EQ(steps(4), "abcacacabc");
    const auto last = Make();
    last->React = [&](Mortal&, Mortal::Moment moment) {
        if (moment == Mortal::Updated) updates += 'd';
    };
    steps(1);
    SleepUntil(*last, 100);
    EXPECT_EQ(steps(1), "abc");
    Wake(*last);
    EXPECT_EQ(steps(1), "abcd");
    SleepUntil(*last, 100);
    WakeAll();
    EXPECT_EQ(steps(1), "abcd");
}

TEST_F(SceneLifeTest, AListMayDestroyItsRowsWhileItIsHidden) {
    const auto list = Make();
    const auto row = Make(list->Owner());
    std::vector<Mortal::Moment> ofRow;
    row->React = [&](Mortal&, Mortal::Moment moment) { ofRow.push_back(moment); };
    list->React = [&](Mortal&, Mortal::Moment moment) {
        // The row goes while the list is still being hidden, and must get its two last callbacks
        // once each, not again when its own turn would come.
        if (moment == Mortal::Disabled) DestroyNow(row->Owner());
    };
    Engine::Step(0);
    ofRow.clear();
    list->Owner()->SetActive(false);
    Engine::Step(0.1);
    EXPECT_THAT(ofRow, testing::ElementsAre(Mortal::Disabled, Mortal::Destroyed));
}

TEST_F(SceneLifeTest, WhatEndsMayDestroyOthers) {
    for (int i = 0; i < 20; ++i) {
        const auto popup = Make();
        // Each round makes three objects. The popup's end takes the other two along: one when the
        // wait on Closed ends, one in the popup's destructor. No root may remain of the 60.
        Mortal::BlockUntil(popup->Closed.Task(), Make()->Owner()).Forget();
        popup->AtItsVeryEnd = [other = Make()->Owner()] { DestroyNow(other); };
        Destroy(popup->Owner());
    }
    for (int i = 0; i < 3; ++i) Engine::Step(0.1);
    EXPECT_TRUE(Scenes::Active()->Roots().empty());
}

TEST_F(SceneLifeTest, ARoutineEndsWithItsComponentAndSaysSo) {
    const auto actor = Make();
    const RoutineHandle finished = actor->StartRoutine(actor->HideLater());
    const RoutineHandle stopped = actor->StartRoutine(actor->HideLater());
    stopped.Stop();
    EXPECT_TRUE(stopped.AsTask().IsCancelled());
    for (int i = 0; i < 3; ++i) Engine::Step(0.1);
    EXPECT_TRUE(stopped.AsTask().IsCancelled());
    EXPECT_TRUE(finished.AsTask().IsDone()) << "it ran to its end, though it hid its object there";
    EXPECT_FALSE(finished.AsTask().IsFailed());

    actor->Owner()->SetActive(true);
    actor->React = [](Mortal& self, Mortal::Moment) { self.StartRoutine(self.HideLater()); };
    Destroy(actor);  // destroys only the component: its object stays active
    for (int i = 0; i < 3; ++i) Engine::Step(0.1);
}

TEST_F(SceneLifeTest, AConditionMayEndTheRoutineThatWaitsForIt) {
    const LogCapture log;
    const auto actor = Make();
    const RoutineHandle routine =
        actor->StartRoutine(actor->WaitUntilHidden([&] { actor->Owner()->SetActive(false); }));
    for (int i = 0; i < 3; ++i) Engine::Step(0.1);
    EXPECT_TRUE(routine.AsTask().IsCancelled());
    EXPECT_TRUE(log.Entries().empty());
}

TEST_F(SceneLifeTest, WhatIsMeantForADestroyedParentDoesNotLandInTheScene) {
    const auto source = SceneObject::Create("source");
    const auto list = SceneObject::Create("list");
    DestroyNow(list);
    // A Ref whose object is gone reads as null, but it is not taken for the plain nullptr that
    // means no parent. Only source is left as a root, so no copy or row stayed behind.
    EXPECT_THROW(Instantiate(source, list), NullReferenceError);
    EXPECT_THROW(SceneObject::Create("row", list), NullReferenceError);
    EXPECT_THROW(source->SetParent(list), NullReferenceError);
    EXPECT_EQ(Scenes::Active()->Roots().size(), 1u);
}

// Changes the tree at random, in every callback and between frames. The variable SEEDS sets the number of
// rounds, such as SEEDS=20000.
class RandomLives {
public:
    explicit RandomLives(unsigned seed) : _random(seed) {
        // The lambda holds this, so the object must outlive the components that copy it. Play sees
        // to that by resetting the engine before it returns.
        Mortal::Usual = [this](Mortal& actor, Mortal::Moment moment) { Check(actor, moment); };
    }

    void Play() {
        for (int frame = 0; frame < 12; ++frame) {
            for (int i = 0; i < 8; ++i) Act();
            Engine::Step(0.05);
            for (const auto& scene : Scenes::Loaded()) {
                for (const auto& root : scene->Roots()) CheckActivity(*root, true);
            }
        }
        // With no acts left, the callbacks during Reset are still checked but change nothing more,
        // so every component can come to its end.
        _actsLeft = 0;
        Engine::Reset();
        for (auto& [id, calls] : _calls) EXPECT_EQ(calls[Mortal::Destroyed], calls[Mortal::Created]) << id;
    }

private:
    void Check(Mortal& actor, Mortal::Moment moment) {
        auto& calls = _calls.try_emplace(actor.InstanceId()).first->second;
        // The call is counted first, so a Created count of 1 shows that Created came before
        // anything else and came once. Enabled minus Disabled must be 1 while the component is
        // active and 0 otherwise. A call after Destroyed fails, because the count of 1 then meets
        // another moment.
        ++calls[moment];
        EXPECT_EQ(calls[Mortal::Created], 1);
        EXPECT_EQ(calls[Mortal::Enabled] - calls[Mortal::Disabled], actor.IsActiveAndEnabled());
        EXPECT_EQ(calls[Mortal::Destroyed], moment == Mortal::Destroyed);
        if (moment >= Mortal::Updated) EXPECT_TRUE(actor.IsActiveAndEnabled());
        // Comes last, since it may destroy the actor.
        Act();
    }

    static void CheckActivity(const SceneObject& object, bool isParentActive) {
        const bool isActive = isParentActive && object.IsActive();
        EXPECT_EQ(object.IsActiveInHierarchy(), isActive);
        for (const auto& each : object.Components())
            EXPECT_EQ(each->IsActiveAndEnabled(), isActive && each->IsEnabled());
        for (const auto& child : object.Children()) CheckActivity(*child, isActive);
    }

    int Pick(std::size_t count) { return static_cast<int>(_random() % std::max<std::size_t>(count, 1)); }
    template <class T>
    Ref<T> PickFrom(const std::vector<Ref<T>>& all) {
        // Destroyed objects stay in the lists and are picked as well, which brings up the
        // NullReferenceError that Act expects.
        return all.empty() ? nullptr : all[static_cast<std::size_t>(Pick(all.size()))];
    }

    void Act() {
        // All nested calls share the 600 acts, and an act may set off callbacks that act again, up
        // to seven levels deep.
        if (_actsLeft <= 0 || _depth > 6) return;
        --_actsLeft;
        ++_depth;
        try {
            Change(PickFrom(_objects), PickFrom(_objects), PickFrom(_actors));
        } catch (const InvalidArgumentError&) {  // it can't be moved below itself
        } catch (const NullReferenceError&) {    // it has been destroyed
        }
        --_depth;
    }

    void Add(const Ref<SceneObject>& object) {
        _objects.push_back(object);
        for (const auto& actor : object->GetComponents<Mortal>()) _actors.push_back(actor);
    }

    void Change(Ref<SceneObject> object, Ref<SceneObject> other, Ref<Mortal> actor) {
        switch (Pick(14)) {
            case 0:
            case 1: {
                const auto made = SceneObject::Create("object", Pick(3) ? object : nullptr);
                // Inactive until it is listed, so that the callbacks set off by SetActive can
                // already pick it.
                made->SetActive(false);
                made->AddComponent<Mortal>();
                Add(made);
                if (Pick(4)) made->SetActive(true);
                break;
            }
            case 2:
                return _actors.push_back(object->AddComponent<Mortal>());
            case 3:
                return object->SetActive(!object->IsActive());
            case 4:
                return actor->SetEnabled(!actor->IsEnabled());
            case 5:
                return object->SetParent(other);
            case 6:
                return object->SetParent(nullptr);
            case 7:
                return Destroy(object);
            case 8:
                return DestroyNow(object);
            case 9:
                return Pick(2) ? Destroy(actor) : DestroyNow(actor);
            case 10:
                return actor->Sleep().Forget();
            case 11:
                if (actor->Owner()->IsActiveInHierarchy()) actor->StartRoutine(actor->HideLater());
                break;
            case 12:
                return object->SetSiblingIndex(Pick(5));
            case 13:
                return Add(Instantiate(object, Pick(2) ? other : nullptr));
        }
    }

    std::mt19937 _random;
    std::map<int, std::map<Mortal::Moment, int>> _calls;  // by actor
    std::vector<Ref<SceneObject>> _objects;
    std::vector<Ref<Mortal>> _actors;
    int _actsLeft = 600;
    int _depth = 0;
};

TEST_F(SceneLifeTest, RandomChangesKeepTheOrderOfLife) {
    const char* rounds = std::getenv("SEEDS");
    const int last = rounds ? std::atoi(rounds) : 200;
    // Stops after the first seed that fails, and the trace names it. A SEEDS that is not a number
    // reads as 0, so no round runs.
    for (int seed = 1; seed <= last && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        LogCapture log;
        RandomLives(static_cast<unsigned>(seed)).Play();
        EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
    }
}

}  // namespace
}  // namespace ombrik
