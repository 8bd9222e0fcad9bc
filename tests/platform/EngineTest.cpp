#include "platform/scene/Engine.h"

#include <gmock/gmock.h>

#include <chrono>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/core/Task.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"

namespace ombrik {

namespace {
std::vector<std::string> saved;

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
    void OnDestroyed() override { Save("object").Forget(); }
    int Steps = 0;
};
DESCRIBE(Saver)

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
    Clock::SetTimeScale(0);
    Engine::End();
    EXPECT_THAT(saved,
                testing::UnorderedElementsAre("one", "two", "one told", "two told", "object", "object told"));
}

TEST_F(EngineTest, NothingKeepsTheProgramFromEnding) {
    LogCapture log;
    const Task<> older = tasks::Until([] { return false; });  // never awaited
    const auto start = std::chrono::steady_clock::now();
    Engine::Quitting().Add([] { tasks::Until([] { return false; }).Forget(); });
    Engine::End(0.05);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "before all of its last work is done"));
}

TEST_F(EngineTest, FixedStepsKeepUpWithAFastGameOnASlowDevice) {
    const auto counter = SceneObject::Create("counter")->AddComponent<Saver>();
    Clock::SetTimeScale(3);
    for (int i = 0; i < 10; ++i) Engine::Step(0.1);
    EXPECT_NEAR(counter->Steps * Clock::FixedDeltaTime(), Clock::Time(), 0.03);
}

}  // namespace
}  // namespace ombrik
