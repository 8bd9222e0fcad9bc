/*
 * Runs the continuations of tasks and ends the timed waits below them. A coroutine that awaits
 * leaves its handle in the awaited state; finishing that state resumes it, directly or through the
 * queue of the main thread or the worker when it was registered on the other side. RunWaits
 * finishes the frame waits and the due delays, which sets the coroutines behind them going again.
 * Started coroutines are also linked in a list, from which Group tells whether its own have ended
 * and ResetWaits destroys what is left.
 */
#include "platform/core/Task.h"

#include <algorithm>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "platform/core/Clock.h"
#include "platform/core/FinishWork.h"
#include "platform/core/Log.h"
#include "platform/system/MainThread.h"

namespace ombrik::tasks {

namespace {

std::mutex knownMutex;
KnownCoroutine* firstKnown = nullptr;  // the one that began last
std::atomic<std::int64_t> lastNumber = 0;

}  // namespace

void KnownCoroutine::Enlist(std::coroutine_handle<> coroutine) {
    std::lock_guard lock(knownMutex);
    _coroutine = coroutine;
    // Numbered under the same lock that puts it in front, so numbers fall along the list and
    // Group::IsDone can stop at the first one below its range.
    _number = ++lastNumber;
    _next = firstKnown;
    if (_next) _next->_previous = this;
    firstKnown = this;
}

KnownCoroutine::~KnownCoroutine() {
    std::lock_guard lock(knownMutex);
    if (_next) _next->_previous = _previous;
    if (_previous)
        _previous->_next = _next;
    else if (firstKnown == this)
        firstKnown = _next;
}

// If 7 was the last number and the call starts three coroutines, the range is 8 to 10. A call that
// starts none gives 8 to 7, which is done at once.
Group::Group(const std::function<void()>& call) {
    _first = lastNumber + 1;
    call();
    _last = lastNumber;
}

bool Group::IsDone() const {
    std::lock_guard lock(knownMutex);
    for (const KnownCoroutine* each = firstKnown; each && each->_number >= _first; each = each->_next) {
        if (each->_number <= _last) return false;
    }
    return true;
}

namespace {

// A thread for work that shouldn't run on the main thread.
class Worker {
public:
    ~Worker() {
        {
            std::lock_guard lock(_mutex);
            _isEnding = true;
        }
        _wake.notify_one();
        if (_thread.joinable()) _thread.join();
    }
    void Post(std::function<void()> code) {
        std::lock_guard lock(_mutex);
        _waiting.push_back(std::move(code));
        if (!_isHeld) Wake();
    }
    // From now on there is a thread only inside this call, which returns when nothing is left: so a program can go on in two
    // processes after it.
    void FinishAll() {
        {
            std::lock_guard lock(_mutex);
            _isHeld = true;
            // A thread that sleeps with nothing to do must be woken too: it returns only once it
            // sees _isHeld, and the join below waits for that.
            if (!_waiting.empty() || _thread.joinable()) Wake();
        }
        if (_thread.joinable()) _thread.join();
    }
    void Release() {
        std::lock_guard lock(_mutex);
        _isHeld = false;
        if (!_waiting.empty()) Wake();
    }
    // Forgets what waits for the thread, and returns when it runs nothing.
    void Clear() {
        // Declared before the lock and so destroyed after it: what the dropped functions captured
        // goes without the mutex held.
        std::deque<std::function<void()>> dropped;
        std::unique_lock lock(_mutex);
        _isHeld = false;
        dropped.swap(_waiting);
        _idle.wait(lock, [this] { return !_isBusy; });
    }

private:
    void Wake() {
        if (!_thread.joinable()) _thread = std::thread([this] { Run(); });
        _wake.notify_one();
    }
    void Run() {
        std::unique_lock lock(_mutex);
        while (true) {
            _wake.wait(lock, [this] { return _isEnding || _isHeld || !_waiting.empty(); });
            if (_isEnding || _waiting.empty()) return;
            auto code = std::move(_waiting.front());
            _waiting.pop_front();
            _isBusy = true;
            lock.unlock();
            // The function is destroyed at the end of this statement, so its captures go while the
            // mutex is free, and before Clear can see the thread as idle.
            std::exchange(code, nullptr)();
            lock.lock();
            _isBusy = false;
            _idle.notify_one();
        }
    }

    std::mutex _mutex;
    std::condition_variable _wake;
    std::condition_variable _idle;
    std::deque<std::function<void()>> _waiting;
    bool _isBusy = false;
    bool _isHeld = false;
    bool _isEnding = false;
    std::thread _thread;
};

Worker& TheWorker() {
    static Worker worker;
    return worker;
}

// A task may be awaited on one thread and end on another.
std::mutex continuationMutex;

struct Failure {
    std::weak_ptr<StateBase> Task;
    double Time;
};
std::vector<Failure> unseenFailures;  // in the order of their time

void ReportUnseenFailures() {
    constexpr double patience = 0.5;
    const auto isRecent = [](const Failure& failure) {
        return Clock::UnscaledTime() < failure.Time + patience;
    };
    // With failures at 10.0 and 10.3, a call at 10.6 reports the first and stops at the second,
    // which is due from 10.8.
    const auto end = std::ranges::find_if(unseenFailures, isRecent);
    for (auto each = unseenFailures.begin(); each != end; ++each) {
        if (const auto task = each->Task.lock()) task->ReportFailure();
    }
    unseenFailures.erase(unseenFailures.begin(), end);
}

}  // namespace

StateBase::~StateBase() {
    // Destroying a waiting coroutine calls StopWaiting on this state, which takes
    // continuationMutex and searches the list. So the list is swapped out first, and the lock
    // isn't held here.
    for (const Continuation& continuation : std::exchange(_continuations, {})) {
        if (continuation.Coroutine) continuation.Coroutine.destroy();
    }
    ReportFailure();
}

void StateBase::ReportFailure() {
    if (!_error || std::exchange(_isSeen, true)) return;
    try {
        std::rethrow_exception(_error);
    } catch (const CancelledError&) {
        // Given up, not failed.
    } catch (...) {
        Log::Exception(_error, "a task that nobody awaited");
    }
}

bool StateBase::Enqueue(Continuation&& continuation) {
    continuation.IsOnMainThread = MainThread::IsCurrent();
    std::lock_guard lock(continuationMutex);
    // While earlier continuations are still listed, a newcomer queues behind them even if the task
    // is done, which keeps the order.
    if (_isDone && _continuations.empty()) return false;
    _continuations.push_back(std::move(continuation));
    return true;
}

void StateBase::ContinueWith(std::function<void()> continuation) {
    Continuation whenDone{nullptr, std::move(continuation)};  // stays if it is refused
    if (!Enqueue(std::move(whenDone))) whenDone.Function();   // NOLINT(bugprone-use-after-move)
}

void StateBase::StopWaiting(std::coroutine_handle<> waiting) {
    std::lock_guard lock(continuationMutex);
    const auto found = std::find_if(_continuations.rbegin(), _continuations.rend(),
                                    [&](const Continuation& each) { return each.Coroutine == waiting; });
    // Emptied, not erased: RunContinuations goes by index and would skip one if the later entries
    // moved up.
    if (found != _continuations.rend()) *found = {};
}

void StateBase::Finish(const std::shared_ptr<StateBase>& state) {
    state->_isDone = true;
    RunContinuations(state);
}

void StateBase::FinishLater(const std::shared_ptr<StateBase>& state) {
    state->_isDone = true;
    MainThread::Post([state] { RunContinuations(state); });
}

void StateBase::Continuation::Run() const {
    if (Coroutine)
        Coroutine.resume();
    else if (Function)
        Guarded("a task's continuation", Function);
}

void StateBase::RunContinuations(const std::shared_ptr<StateBase>& state) {
    const bool isOnMainThread = MainThread::IsCurrent();
    std::vector<Continuation>& all = state->_continuations;
    for (std::size_t next = 0;; ++next) {
        Continuation continuation;
        {
            // A continuation may end others that still wait, and new ones may be added.
            std::lock_guard lock(continuationMutex);
            if (next == all.size()) {
                all.clear();
                // At index 0 the list was empty, so nobody has been told of the error; it is noted
                // for ReportUnseenFailures.
                if (next == 0 && isOnMainThread && state->_error && !state->_isSeen)
                    unseenFailures.push_back({state, Clock::UnscaledTime()});
                return;
            }
            continuation = std::exchange(all[next], {});
        }
        // A waiting coroutine has given up its share of the state and reads the result through a
        // bare pointer. The posted functions therefore capture the state, which has to last until
        // the coroutine has resumed.
        if (continuation.IsOnMainThread == isOnMainThread)
            continuation.Run();
        else if (continuation.IsOnMainThread)
            MainThread::Post([state, continuation] { continuation.Run(); });
        else
            TheWorker().Post([state, continuation] { continuation.Run(); });
    }
}

void StateBase::ThrowIfFailed() {
    if (!_error) return;
    _isSeen = true;
    std::rethrow_exception(_error);
}

namespace {

struct Wait {
    std::shared_ptr<State<void>> Task;
    CancellationToken Token;  // kept, since it may be all that is left of its source
    CancellationToken::Registration Registration;
    std::int64_t Frame;  // begun in this frame: over in a later one at the earliest
    double End = 0;
    std::int64_t Order = 0;

    // The earliest end is the largest element of a heap.
    bool operator<(const Wait& other) const {
        return End != other.End ? End > other.End : Order > other.Order;
    }
};

std::vector<Wait> frameWaits;
std::vector<Wait> gameTimeWaits;  // heaps
std::vector<Wait> realTimeWaits;
std::int64_t lastOrder = 0;

Wait BeginWait(const CancellationToken& token, double end) {
    auto state = std::make_shared<State<void>>();
    // Finishes the task inside the cancelling call, so a coroutine waiting on that thread gets its
    // CancelledError there. The wait stays listed until its turn, when the IsDone tests pass over
    // it.
    auto registration = token.Register([state] {
        if (state->IsDone()) return;
        state->Fail(std::make_exception_ptr(CancelledError()));
        StateBase::Finish(state);
    });
    return {std::move(state), token, std::move(registration), Clock::FrameCount(), end, ++lastOrder};
}

Task<> BeginDelay(std::vector<Wait>& heap, const CancellationToken& token, double end) {
    if (std::isnan(end)) end = 0;  // would stand in the way of all others
    Wait wait = BeginWait(token, end);
    const Task<> task(wait.Task);
    if (!task.IsDone()) {
        heap.push_back(std::move(wait));
        std::push_heap(heap.begin(), heap.end());
    }
    return task;
}

// Takes out all that is due before finishing any, since a resumed coroutine may push a new delay
// onto this heap. A wait due at 10 but begun in the current frame goes back, so a loop over
// Delay(0) advances once a frame. It goes back only after the first loop, which would otherwise
// pop it again without end.
void EndDelays(std::vector<Wait>& heap, double now) {
    std::vector<Wait> over;
    std::vector<Wait> tooEarly;
    while (!heap.empty() && heap.front().End <= now) {
        std::pop_heap(heap.begin(), heap.end());
        (heap.back().Frame < Clock::FrameCount() ? over : tooEarly).push_back(std::move(heap.back()));
        heap.pop_back();
    }
    for (Wait& wait : tooEarly) {
        heap.push_back(std::move(wait));
        std::push_heap(heap.begin(), heap.end());
    }
    for (const Wait& wait : over) {
        if (!wait.Task->IsDone()) StateBase::Finish(wait.Task);
    }
}

}  // namespace

Task<> NextFrame(const CancellationToken& token) {
    Wait wait = BeginWait(token, 0);
    const Task<> task(wait.Task);
    if (!task.IsDone()) frameWaits.push_back(std::move(wait));
    return task;
}

Task<> Delay(double seconds, const CancellationToken& token) {
    return BeginDelay(gameTimeWaits, token, Clock::Time() + seconds);
}

Task<> DelayRealtime(double seconds, const CancellationToken& token) {
    return BeginDelay(realTimeWaits, token, Clock::UnscaledTime() + seconds);
}

Task<> Until(std::function<bool()> condition, CancellationToken token) {
    // Thrown inside the coroutine, so it fails the task and doesn't reach the caller. A cancelled
    // token wins over a condition that already holds.
    token.ThrowIfCancelled();
    while (!condition()) co_await NextFrame(token);
}

Task<> WhenAll(std::vector<Task<>> all) {
    for (const Task<>& task : all) task.WhenDone([] {});  // keeps their failures from being logged as unseen
    for (const Task<>& task : all) {
        try {
            co_await task;
        } catch (...) {
            // Raised below, once all have ended.
        }
    }
    // Goes by place in the list, not by time: if the third fails before the second, the second's
    // error is raised.
    for (const Task<>& task : all) task.Result();
}

Task<int> WhenAny(std::vector<Task<>> any) {
    auto first = std::make_shared<State<int>>();
    for (std::size_t i = 0; i < any.size(); ++i) {
        any[i].WhenDone([first, index = static_cast<int>(i)] {
            if (first->IsDone()) return;
            first->Value = index;
            StateBase::Finish(first);
        });
    }
    return Task<int>(first);
}

bool ThreadSwitch::await_ready() const { return ToMainThread == MainThread::IsCurrent(); }

// Once posted, the coroutine may run and end on the other thread, and this object with it, so
// nothing may follow the Post.
void ThreadSwitch::await_suspend(std::coroutine_handle<> coroutine) const {
    if (ToMainThread)
        MainThread::Post(coroutine);
    else
        TheWorker().Post(coroutine);
}

void RunWaits() {
    ReportUnseenFailures();
    std::vector<Wait> later;
    // The list is swapped out because finished waits resume coroutines that may call NextFrame and
    // append to frameWaits. Those kept for a later frame go back in front of the new ones, in
    // their old order.
    for (Wait& wait : std::exchange(frameWaits, {})) {
        if (wait.Frame >= Clock::FrameCount())
            later.push_back(std::move(wait));
        else if (!wait.Task->IsDone())
            StateBase::Finish(wait.Task);
    }
    frameWaits.insert(frameWaits.begin(), std::make_move_iterator(later.begin()),
                      std::make_move_iterator(later.end()));
    EndDelays(gameTimeWaits, Clock::Time());
    EndDelays(realTimeWaits, Clock::UnscaledTime());
}

// After this returns, posted code only queues up, without a thread, until ReleaseWork starts one
// for it.
void FinishWork() { TheWorker().FinishAll(); }
void ReleaseWork() { TheWorker().Release(); }

// The order matters. The worker comes first, as its running code may still post to the main
// thread, and no coroutine may be running when it is destroyed. Each destroyed one unlinks itself,
// which moves firstKnown on, and withdraws its handle from the state it awaits, so clearing the
// waits afterwards doesn't destroy it twice.
void ResetWaits() {
    // Coroutines on their way from one thread to the other are nowhere else.
    TheWorker().Clear();
    MainThread::Clear();
    while (firstKnown) firstKnown->_coroutine.destroy();
    frameWaits.clear();
    gameTimeWaits.clear();
    realTimeWaits.clear();
    unseenFailures.clear();
}

}  // namespace ombrik::tasks
