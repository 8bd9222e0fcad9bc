#include "platform/core/Task.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/system/MainThread.h"

namespace ombrik::tasks {

namespace {

std::mutex knownMutex;
KnownCoroutine* firstKnown = nullptr;

}  // namespace

void KnownCoroutine::Enlist(std::coroutine_handle<> coroutine) {
    std::lock_guard lock(knownMutex);
    _coroutine = coroutine;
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

StateBase::~StateBase() {
    for (const Continuation& continuation : std::exchange(_continuations, {})) {
        if (continuation.Coroutine) continuation.Coroutine.destroy();
    }
    if (!_error || _isSeen) return;
    try {
        std::rethrow_exception(_error);
    } catch (const CancelledError&) {
        // Given up, not failed.
    } catch (...) {
        Log::Exception(_error, "a task that nobody awaited");
    }
}

void StateBase::ContinueWith(std::function<void()> continuation) {
    if (_isDone)
        continuation();
    else
        _continuations.push_back({nullptr, std::move(continuation)});
}

void StateBase::Finish(const std::shared_ptr<StateBase>& state) {
    if (!MainThread::IsCurrent()) {
        MainThread::Post([state] { Finish(state); });
        return;
    }
    state->_isDone = true;
    state->RunContinuations();
}

void StateBase::FinishLater(const std::shared_ptr<StateBase>& state) {
    state->_isDone = true;
    MainThread::Post([state] { state->RunContinuations(); });
}

void StateBase::StopWaiting(std::coroutine_handle<> waiting) {
    const auto found = std::find_if(_continuations.rbegin(), _continuations.rend(),
                                    [&](const Continuation& each) { return each.Coroutine == waiting; });
    if (found != _continuations.rend()) *found = {};
}

void StateBase::RunContinuations() {
    // None is added any more, but one may end others that still wait.
    for (Continuation& each : _continuations) {
        const Continuation continuation = std::exchange(each, {});
        if (continuation.Coroutine)
            continuation.Coroutine.resume();
        else if (continuation.Function)
            Guarded("a task's continuation", continuation.Function);
    }
    _continuations.clear();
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

// One thread for the little work that leaves the main one.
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
    void Post(std::coroutine_handle<> coroutine) {
        std::lock_guard lock(_mutex);
        if (!_thread.joinable()) _thread = std::thread([this] { Run(); });
        _waiting.push_back(coroutine);
        _wake.notify_one();
    }
    // Forgets those that wait for the thread, and returns when it runs none.
    void Clear() {
        std::unique_lock lock(_mutex);
        _waiting.clear();
        _idle.wait(lock, [this] { return !_isBusy; });
    }

private:
    void Run() {
        std::unique_lock lock(_mutex);
        while (true) {
            _wake.wait(lock, [this] { return _isEnding || !_waiting.empty(); });
            if (_isEnding) return;
            const auto coroutine = _waiting.front();
            _waiting.pop_front();
            _isBusy = true;
            lock.unlock();
            coroutine.resume();
            lock.lock();
            _isBusy = false;
            _idle.notify_one();
        }
    }

    std::mutex _mutex;
    std::condition_variable _wake;
    std::condition_variable _idle;
    std::deque<std::coroutine_handle<>> _waiting;
    bool _isBusy = false;
    bool _isEnding = false;
    std::thread _thread;
};

Worker& TheWorker() {
    static Worker worker;
    return worker;
}

Task<> CompleteWithAll(std::vector<Task<>> all) {
    for (const Task<>& task : all) {
        try {
            co_await task;
        } catch (...) {
            // Raised below, once all have ended.
        }
    }
    for (const Task<>& task : all) task.Result();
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
    token.ThrowIfCancelled();
    while (!condition()) co_await NextFrame(token);
}

Task<> WhenAll(std::vector<Task<>> all) { return CompleteWithAll(std::move(all)); }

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

void ThreadSwitch::await_suspend(std::coroutine_handle<> coroutine) const {
    if (!ToMainThread) {
        TheWorker().Post(coroutine);
        return;
    }
    MainThread::Post([coroutine] { coroutine.resume(); });
}

void RunWaits() {
    std::vector<Wait> later;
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

void ResetWaits() {
    // Coroutines on their way from one thread to the other are nowhere else.
    TheWorker().Clear();
    MainThread::Clear();
    while (firstKnown) firstKnown->_coroutine.destroy();
    frameWaits.clear();
    gameTimeWaits.clear();
    realTimeWaits.clear();
}

}  // namespace ombrik::tasks
