#include "platform/core/Task.h"

#include <gmock/gmock.h>

#include <string>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/system/MainThread.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> steps;

void Frame(double seconds = 0.1) {
    Clock::BeginFrame(seconds);
    MainThread::RunPending();
    tasks::RunWaits();
}

Task<int> Work(std::string name, int frames) {
    steps.push_back(name + " begins");
    for (int i = 0; i < frames; ++i) co_await tasks::NextFrame();
    steps.push_back(name + " ends");
    co_return frames;
}

Task<> Follow(std::string name, Task<int> other) {
    const int frames = co_await other;
    steps.push_back(name + " saw " + std::to_string(frames));
}

Task<> FailAfter(int frames) {
    for (int i = 0; i < frames; ++i) co_await tasks::NextFrame();
    throw Error("broken");
}

class TaskTest : public testing::Test {
protected:
    TaskTest() {
        steps.clear();
        Clock::Reset();
    }
    ~TaskTest() override { tasks::ResetWaits(); }
};

TEST_F(TaskTest, InstantWorkIsOverWhenTheCallReturns) {
    const Task<> follower = Follow("f", Work("w", 0));
    EXPECT_TRUE(follower.IsDone());
    EXPECT_THAT(steps, ElementsAre("w begins", "w ends", "f saw 0"));
}

TEST_F(TaskTest, SeveralMayAwaitOneTaskAlsoAfterItsEnd) {
    const Task<int> work = Work("w", 2);
    Follow("a", work).Forget();
    Follow("b", work).Forget();
    Frame();
    EXPECT_THAT(steps, ElementsAre("w begins"));
    Frame();
    EXPECT_THAT(steps, ElementsAre("w begins", "w ends", "a saw 2", "b saw 2"));
    EXPECT_TRUE(Follow("c", work).IsDone());
}

TEST_F(TaskTest, AFailureReachesThoseWhoAwaitItAndIsLoggedOnlyWhenNobodyDoes) {
    LogCapture log;
    {
        const Task<> outer = tasks::WhenAll({FailAfter(1), FailAfter(2)});
        Frame();
        EXPECT_FALSE(outer.IsDone());
        Frame();
        EXPECT_THROW(outer.Result(), Error);
    }
    EXPECT_THAT(log.Entries(), IsEmpty());
    FailAfter(1).Forget();
    Frame();
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "broken"));
}

TEST_F(TaskTest, DelaysFollowGameTimeOrRealTime) {
    Clock::SetTimeScale(0);
    const Task<> game = tasks::Delay(0.15);
    const Task<> real = tasks::DelayRealtime(0.15);
    const Task<> nothing = tasks::Delay(0);
    EXPECT_FALSE(nothing.IsDone());
    Frame();
    EXPECT_TRUE(nothing.IsDone());
    Frame();
    EXPECT_TRUE(real.IsDone());
    EXPECT_FALSE(game.IsDone());
    Clock::SetTimeScale(2);
    Frame();
    EXPECT_TRUE(game.IsDone());
}

TEST_F(TaskTest, CancellingEndsTheWaitAtOnceAndReachesLinkedSources) {
    LogCapture log;
    CancellationSource parent;
    CancellationSource child(parent.Token());
    {
        const Task<> delay = tasks::Delay(100, child.Token());
        const Task<int> first = tasks::WhenAny({tasks::Delay(100), delay});
        parent.Cancel();
        EXPECT_TRUE(delay.IsCancelled());
        EXPECT_EQ(first.Result(), 1);
        EXPECT_TRUE(tasks::NextFrame(child.Token()).IsCancelled());
    }
    EXPECT_THAT(log.Entries(), IsEmpty());
}

TEST_F(TaskTest, CancellingReachesWaitsOfWhichOnlyTheTokenIsLeftButNoneThatIsOver) {
    CancellationSource source;
    const Task<> linked = tasks::Delay(100, CancellationSource(source.Token()).Token());
    const Task<> over = tasks::NextFrame(source.Token());
    over.WhenDone([&] { source.Cancel(); });
    const Task<> next = tasks::NextFrame(source.Token());
    Frame();
    EXPECT_FALSE(over.IsCancelled());
    EXPECT_TRUE(next.IsCancelled());
    EXPECT_TRUE(linked.IsCancelled());
}

TEST_F(TaskTest, OnlyTheFirstResultOfASourceCountsAndContinuationsRunLater) {
    const TaskSource<int> source;
    Follow("f", source.Task()).Forget();
    EXPECT_TRUE(source.TrySetResult(1));
    EXPECT_FALSE(source.TrySetResult(2));
    EXPECT_FALSE(source.TrySetCancelled());
    EXPECT_THAT(steps, IsEmpty());
    Frame();
    EXPECT_THAT(steps, ElementsAre("f saw 1"));
}

Task<int> ComputeElsewhere(bool* wasElsewhere) {
    co_await tasks::OnWorker();
    *wasElsewhere = !MainThread::IsCurrent();
    co_await tasks::OnMainThread();
    co_return MainThread::IsCurrent() ? 1 : 0;
}

TEST_F(TaskTest, WorkMayLeaveTheMainThreadAndComesBack) {
    bool wasElsewhere = false;
    const Task<int> task = ComputeElsewhere(&wasElsewhere);
    while (!task.IsDone()) Frame();
    EXPECT_TRUE(wasElsewhere);
    EXPECT_EQ(task.Result(), 1);
}

TEST_F(TaskTest, AResetEndsTasksWhereverTheyAre) {
    {
        const TaskSource<int> source, dropped;
        Follow("a", source.Task()).Forget();
        Follow("b", dropped.Task()).Forget();
        bool wasElsewhere = false;
        for (int i = 0; i < 50; ++i) {
            const Task<int> elsewhere = ComputeElsewhere(&wasElsewhere);
            tasks::ResetWaits();
            EXPECT_FALSE(elsewhere.IsDone());
        }
        source.TrySetResult(1);
        Frame();
    }
    EXPECT_THAT(steps, IsEmpty());
}

struct Witness {
    ~Witness() { steps.push_back("gone"); }
};

Task<> WaitWith(Task<> other) { co_await std::move(other); }

Task<> WaitFor(const TaskSource<>* source) {
    const Witness witness;
    co_await WaitWith(source->Task());
}

TEST_F(TaskTest, AWaitThatNobodyCanEndAnyMoreIsCancelled) {
    auto source = std::make_unique<TaskSource<>>();
    WaitFor(source.get()).Forget();
    EXPECT_THAT(steps, IsEmpty());
    source.reset();
    Frame();
    EXPECT_THAT(steps, ElementsAre("gone"));
}

class Sleeper : public Object {
public:
    const Type& GetType() const override { throw Error("not described"); }
    Task<> Sleep() {
        co_await tasks::NextFrame();
        steps.push_back(IsRetired() ? "gone, with " + _memory : "here");
    }

private:
    std::string _memory = "a memory that is longer than a short text";
};

TEST_F(TaskTest, ATaskKeepsTheMemoryOfItsObject) {
    Sleeper sleeper;
    sleeper.Sleep().Forget();
    EXPECT_TRUE(sleeper.IsKept());
    sleeper.Retire();
    Frame();
    EXPECT_FALSE(sleeper.IsKept());
    EXPECT_THAT(steps, ElementsAre("gone, with a memory that is longer than a short text"));
}

}  // namespace
}  // namespace ombrik
