/*
 * Tests how the engine ends, keeps time and divides frames into steps. Save is a task that moves
 * from the worker to the main thread and then waits, so it finishes only if the engine keeps
 * serving both while it ends. Saver and StepDiary are components that record which steps they saw.
 * The fixture resets the engine before and after each test and clears the shared list of saved
 * names.
 */
#include "platform/scene/Engine.h"

#include <gmock/gmock.h>

#include <chrono>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/core/Task.h"
#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/scene/Scene.h"
#include "platform/scene/ScreenFrame.h"

namespace ombrik {

namespace {
std::vector<std::string> saved;

// Takes the name by value because the coroutine outlives the caller's string once it has been
// suspended.
Task<> Save(std::string name) {
    co_await tasks::OnWorker();
    saved.push_back(name);  // no lock needed: there is only one worker
    co_await tasks::OnMainThread();
    co_await tasks::Delay(0.001);
    saved.push_back(name + " told");
}
}  // namespace

class Saver : public Component {
    DESCRIBED_CLASS(Saver, Component)
public:
    void FixedUpdate() override { ++Steps; }
    // Starts new work while the object is being destroyed, so the engine has to wait for tasks
    // after its objects are gone as well.
    void OnDestroyed() override { Save("object").Forget(); }
    int Steps = 0;
};
DESCRIBE(Saver)

class StepDiary : public Component {
    DESCRIBED_CLASS(StepDiary, Component)
public:
    void Update() override {
        Times.push_back(Clock::DeltaTime());
        RealTimes.push_back(Clock::UnscaledDeltaTime());
        // Counts a press in a step whose result will be shown; the next line counts those seen in
        // steps that only catch up.
        Taps += Input::IsPointerPressed() && !ScreenFrame::IsCatchingUp();
        UnseenTaps += Input::IsPointerPressed() && ScreenFrame::IsCatchingUp();
    }
    std::vector<double> Times, RealTimes;
    int Taps = 0, UnseenTaps = 0;
};
DESCRIBE(StepDiary)

namespace {

class EngineTest : public testing::Test {
protected:
    EngineTest() {
        Engine::Reset();
        saved.clear();
    }
    ~EngineTest() override { Engine::Reset(); }
};

TEST_F(EngineTest, WhatIsSavedAtTheEndReachesTheDisk) {
    SceneObject::Create("saver")->AddComponent<Saver>();
    Engine::Quitting().Add([] {
        Save("one").Forget();
        Save("two").Forget();
    });
    // Game time stands still, yet the delay inside Save still has to end for the "told" entries to
    // appear.
    Clock::SetTimeScale(0);
    Engine::End();
    EXPECT_THAT(saved,
                testing::UnorderedElementsAre("one", "two", "one told", "two told", "object", "object told"));
}

TEST_F(EngineTest, NothingKeepsTheProgramFromEnding) {
    LogCapture log;
    const Task<> older = tasks::Until([] { return false; });  // never awaited
    const auto start = std::chrono::steady_clock::now();
    // This task never finishes, so End has to give up after its limit of 0.05 seconds and log an
    // error.
    Engine::Quitting().Add([] { tasks::Until([] { return false; }).Forget(); });
    Engine::End(0.05);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "before all of its last work is done"));
}

TEST_F(EngineTest, LocalTimeIsThatOfTheDevicesZone) {
    const char* const zone = std::getenv("TZ");
    // Copied at once, since setenv may invalidate the pointer from getenv. Below, the pointer only
    // tells whether the variable was set at all.
    const std::string before = zone ? zone : "";
    // Spells out the rule itself: five hours behind UTC, with summer time from the second Sunday
    // in March to the first Sunday in November. January is therefore at -5 hours and July at -4.
    setenv("TZ", "EST5EDT,M3.2.0,M11.1.0", 1);
    tzset();
    EXPECT_EQ(Clock::LocalOffset(DateTime(2026, 1, 5)), TimeSpan::FromHours(-5));
    EXPECT_EQ(Clock::LocalOffset(DateTime(2026, 7, 5)), TimeSpan::FromHours(-4));
    zone ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST_F(EngineTest, FixedStepsKeepUpWithAFastGameOnASlowDevice) {
    const auto counter = SceneObject::Create("counter")->AddComponent<Saver>();
    Clock::SetTimeScale(3);
    // Each frame asks for 0.1 s times 3, or 0.3 s of game time, and the fixed steps have to cover
    // what the clock really advanced.
    for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    EXPECT_NEAR(counter->Steps * Clock::FixedDeltaTime(), Clock::Time(), 0.03);
}

TEST_F(EngineTest, WhatAFrameOnTheScreenCoversPassesInShortSteps) {
    struct Case {
        double Seconds, Scale;
        std::size_t Steps;
        double GameTime;
    };
    // Game time is the real time multiplied by the scale, and it decides the number of steps: 1/15
    // s becomes two steps of 1/30 s, while a millisecond more than 1/30 s still passes in one.
    // After eight hours the limit of 0.1 s applies, giving three steps.
    for (const Case& each : {Case{1.0 / 60, 1, 1, 1.0 / 60},
                             {1.0 / 30 + 0.001, 1, 1, 1.0 / 30 + 0.001},
                             {1.0 / 60 + 0.001, 2, 1, 1.0 / 30 + 0.002},
                             {1.0 / 15, 1, 2, 1.0 / 15},
                             {1.0 / 30, 2, 2, 1.0 / 15},
                             {1.0 / 15, 0, 1, 0},
                             {8 * 3600.0, 1, 3, 0.1}}) {  // the device has slept
        Engine::Reset();
        const auto diary = SceneObject::Create("diary")->AddComponent<StepDiary>();
        Engine::Step(0);
        // Forgets the step above, so that the diary holds just the three frames measured below.
        diary->Times.clear(), diary->RealTimes.clear();
        Clock::SetTimeScale(each.Scale);
        Input::Tap({1, 1});
        for (int frame = 0; frame < 3; ++frame) ScreenFrame::Step(each.Seconds, 0.1);
        EXPECT_EQ(diary->Times.size(), 3 * each.Steps) << each.Seconds;
        for (std::size_t i = 0; i < diary->Times.size(); ++i) {
            EXPECT_NEAR(diary->Times[i], each.GameTime / static_cast<double>(each.Steps), 1e-9);
            // The last step of a frame carries all of its real time and the others none. With
            // three steps per frame those are the entries 2, 5 and 8.
            EXPECT_EQ(diary->RealTimes[i], (i + 1) % each.Steps == 0 ? each.Seconds : 0);
        }
        // Over the three frames the tap is seen once, in a step that reaches the screen.
        EXPECT_EQ(diary->Taps, 1) << each.Seconds;
        EXPECT_EQ(diary->UnseenTaps, 0) << each.Seconds;
    }
}

}  // namespace
}  // namespace ombrik
