/*
 * Tests coroutine tasks with frames that are stepped by hand. The coroutines write what they do
 * into one shared list, and the tests compare its order after each Frame, which moves the clock
 * and then resumes what is due. Some tests also send work to the worker thread and back; the way
 * back needs the main thread to run its pending calls. The fixture clears the list and the clock
 * before each test and drops leftover waits after it.
 */
#include "platform/core/Task.h"

#include <gmock/gmock.h>

#include <atomic>
#include <limits>
#include <string>

#include "platform/core/Clock.h"
#include "platform/core/FinishWork.h"
#include "platform/core/Log.h"
#include "platform/system/MainThread.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// There is no lock, so only code on the main thread may append. What happens on the worker is
// counted in strays instead.
std::vector<std::string> steps;

// The clock moves first, so that waits which fall due in this frame are measured against its new
// time.
void Frame(double seconds = 0.1) {
    Clock::BeginFrame(seconds);
    MainThread::RunPending();
    tasks::RunWaits();
}

// Runs at once up to its first wait, so "begins" is noted before the call returns. The name is
// taken by value because the coroutine goes on after the caller's argument is gone.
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

// The error is stored in the task and thrown where the task is awaited or its result is read, not
// at the call.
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
    // Delays of 100 seconds are still pending at the end of some tests and must not reach the next
    // one.
    ~TaskTest() override { tasks::ResetWaits(); }
};

// Awaiting a task that is already over doesn't suspend, so all of this happens without a single
// Frame.
TEST_F(TaskTest, InstantWorkIsOverWhenTheCallReturns) {
    const Task<> follower = Follow("f", Work("w", 0));
    EXPECT_TRUE(follower.IsDone());
    EXPECT_THAT(steps, ElementsAre("w begins", "w ends", "f saw 0"));
}

TEST_F(TaskTest, SeveralMayAwaitOneTaskAlsoAfterItsEnd) {
    const Task<int> work = Work("w", 2);
    // Forget gives up the handle, but the coroutine runs on.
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
        // WhenAll waits for all of its tasks even after one has failed, so it ends with the second
        // failure, in the second frame. Awaiting the parts and reading Result count as taking
        // notice, so nothing is logged.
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

TEST_F(TaskTest, AFailureThatNobodyAwaitsIsLoggedAlsoWhileItsTaskIsKept) {
    LogCapture log;
    const Task<> kept = FailAfter(1);
    // Eight frames are 0.8 seconds, so WhenAll is still waiting for its delay. It does await the
    // failed part, though, and the one entry in the log is that of the kept task.
    const Task<> awaited = tasks::WhenAll({tasks::Delay(100), FailAfter(2)});
    for (int i = 0; i < 8; ++i) Frame();
    EXPECT_THAT(log.Entries(), testing::SizeIs(1));
}

TEST_F(TaskTest, TimesThatAreNoNumberHoldUpNobody) {
    constexpr double none = std::numeric_limits<double>::quiet_NaN();
    // Comparisons with NaN are false, so if one got into the game time, no later delay would ever
    // fall due. A delay of NaN must end as well and must not hold up those beside it.
    Clock::SetTimeScale(none);
    Frame();
    Clock::SetTimeScale(1);
    const Task<> odd = tasks::Delay(none);
    const Task<> usual = tasks::Delay(0.1);
    Frame();
    Frame();
    EXPECT_TRUE(odd.IsDone());
    EXPECT_TRUE(usual.IsDone());
}

TEST_F(TaskTest, DelaysFollowGameTimeOrRealTime) {
    // At scale 0 game time stands still, so two frames end only the real delay of 0.15. A delay of
    // 0 still waits for the next frame, whatever the scale. At scale 2 one frame is worth 0.2 game
    // seconds, enough for the other delay.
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
        // This ends the delay without a Frame. WhenAny yields the index of the task that ended
        // first, here 1, and a wait begun with a cancelled token is cancelled from the start.
        parent.Cancel();
        EXPECT_TRUE(delay.IsCancelled());
        EXPECT_EQ(first.Result(), 1);
        EXPECT_TRUE(tasks::NextFrame(child.Token()).IsCancelled());
    }
    EXPECT_THAT(log.Entries(), IsEmpty());
}

TEST_F(TaskTest, CancellingReachesWaitsOfWhichOnlyTheTokenIsLeftButNoneThatIsOver) {
    CancellationSource source;
    // The inner source is gone at the end of this statement. The wait has only its token, which
    // must still pass on the parent's cancelling.
    const Task<> linked = tasks::Delay(100, CancellationSource(source.Token()).Token());
    const Task<> over = tasks::NextFrame(source.Token());
    // Cancels in the middle of the frame in which both waits are due. The first is over by then
    // and stays completed; the second has not had its turn and is cancelled.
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
    // Sets the value but doesn't run the waiting coroutine inside this call: that follows in the
    // next Frame. Later attempts return false and change nothing.
    EXPECT_TRUE(source.TrySetResult(1));
    EXPECT_FALSE(source.TrySetResult(2));
    EXPECT_FALSE(source.TrySetCancelled());
    EXPECT_THAT(steps, IsEmpty());
    Frame();
    EXPECT_THAT(steps, ElementsAre("f saw 1"));
}

// Yields 1 if it came back to the main thread. The flag is written on the worker, so it has to
// outlive the task.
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

TEST_F(TaskTest, HeldWorkIsDoneBetweenFramesOnly) {
    // From here on, work for the worker waits for the next FinishWork, however many frames pass.
    // That call runs it on the other thread, and one more Frame is needed for the way back.
    tasks::FinishWork();
    bool wasElsewhere = false;
    const Task<int> task = ComputeElsewhere(&wasElsewhere);
    for (int i = 0; i < 10'000; ++i) Frame();
    EXPECT_FALSE(task.IsDone());
    tasks::FinishWork();
    EXPECT_TRUE(wasElsewhere);
    Frame();
    EXPECT_TRUE(task.IsDone());
}

TEST_F(TaskTest, WhoWaitedFirstGoesOnFirst) {
    const TaskSource<int> source;
    Follow("first", source.Task()).Forget();
    source.TrySetResult(1);
    // The source already has its result, but the first follower has not been resumed yet. Going on
    // at once would let the second overtake it.
    Follow("second", source.Task()).Forget();
    EXPECT_THAT(steps, IsEmpty());
    Frame();
    EXPECT_THAT(steps, ElementsAre("first saw 1", "second saw 1"));
}

std::atomic<int> strays;

Task<int> Half(int value) { co_return value / 2; }

// Even values await only Half, which is over at once; odd ones first await a task that the main
// thread completes. In both cases the coroutine must still be on the worker afterwards, or it
// counts as a stray.
Task<> HalveElsewhere(int value, Task<> onMainThread) {
    co_await tasks::OnWorker();
    if (value % 2) co_await onMainThread;
    if (co_await Half(value) != value / 2 || MainThread::IsCurrent()) ++strays;
    co_await tasks::OnMainThread();
}

TEST_F(TaskTest, TasksMayBeAwaitedOnTheWorkerWhichTheWaitDoesNotLeave) {
    strays = 0;
    // The result is set while the worker may be just before, in or past its await. Many rounds
    // meet different timings.
    for (int i = 0; i < 500; ++i) {
        const TaskSource<> source;
        const Task<> task = HalveElsewhere(i, source.Task());
        source.TrySetResult();
        // A wake-up that got lost then fails the test instead of hanging it.
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!task.IsDone() && std::chrono::steady_clock::now() < end) MainThread::RunPending();
        ASSERT_TRUE(task.IsDone()) << "never went on, at " << i;
    }
    EXPECT_EQ(strays, 0);
}

TEST_F(TaskTest, AResetEndsTasksWhereverTheyAre) {
    {
        const TaskSource<int> source, dropped;
        Follow("a", source.Task()).Forget();
        Follow("b", dropped.Task()).Forget();
        bool wasElsewhere = false;
        // The reset may meet the coroutine before, during or after its time on the worker, and in
        // none of these cases may the task finish.
        for (int i = 0; i < 50; ++i) {
            const Task<int> elsewhere = ComputeElsewhere(&wasElsewhere);
            tasks::ResetWaits();
            EXPECT_FALSE(elsewhere.IsDone());
        }
        // The follower was ended by the reset, so a late result must not wake it. Nor may the
        // other one wake when its source is destroyed at the end of the block.
        source.TrySetResult(1);
        Frame();
    }
    EXPECT_THAT(steps, IsEmpty());
}

// Notes when the coroutine that holds it gives up its local variables.
struct Witness {
    ~Witness() { steps.push_back("gone"); }
};

Task<> WaitWith(Task<> other) { co_await std::move(other); }

// The source is read only before the first wait, since the test destroys it while this coroutine
// is suspended. The cancelling comes through the nested WaitWith as an exception.
Task<> WaitFor(const TaskSource<>* source) {
    const Witness witness;
    const Task<> answer = source->Task();
    try {
        co_await WaitWith(answer);
    } catch (const CancelledError&) {
        steps.push_back("cancelled");
    }
}

TEST_F(TaskTest, AWaitThatNobodyCanEndAnyMoreIsCancelled) {
    auto source = std::make_unique<TaskSource<>>();
    WaitFor(source.get()).Forget();
    EXPECT_THAT(steps, IsEmpty());
    source.reset();
    Frame();
    EXPECT_THAT(steps, ElementsAre("cancelled", "gone"));
}

// Coroutines that the compiler should accept: member functions of an Object or of a helper that lives longer,
// and functions and lambdas without captures that take their parameters by value.
static_assert(tasks::AreKept<Object&, int> && tasks::AreKept<std::string, int> && tasks::AreKept<Witness&>);
// A const reference may be bound to a temporary that is gone when the coroutine resumes.
static_assert(!tasks::AreKept<const std::string&> && !tasks::AreKept<Object&, const std::string&>);
// Captures live in the lambda object and not in the coroutine, so they could be gone after the
// first wait.
constexpr auto WithCapture = [number = 1](int) { return number; };
constexpr auto Plain = [](int) {};
static_assert(!tasks::AreKept<decltype(WithCapture)&, int> && tasks::AreKept<decltype(Plain)&, int>);

class Sleeper : public Object {
public:
    const Type& GetType() const override { throw Error("not described"); }
    Task<> Sleep() {
        co_await tasks::NextFrame();
        steps.push_back(IsRetired() ? "gone, with " + _memory : "here");
    }

private:
    // Too long for the buffer inside a std::string, so the text lies on the heap and would be
    // freed with the member.
    std::string _memory = "a memory that is longer than a short text";
};

TEST_F(TaskTest, ATaskKeepsTheMemoryOfItsObject) {
    Sleeper sleeper;
    sleeper.Sleep().Forget();
    EXPECT_TRUE(sleeper.IsKept());
    // Retires the object while its coroutine sleeps. The coroutine must still read the intact
    // text, and the object is kept only until the coroutine ends.
    sleeper.Retire();
    Frame();
    EXPECT_FALSE(sleeper.IsKept());
    EXPECT_THAT(steps, ElementsAre("gone, with a memory that is longer than a short text"));
}

}  // namespace
}  // namespace ombrik
