#pragma once

#include <atomic>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/core/Cancellation.h"
#include "platform/core/Error.h"
#include "platform/core/Object.h"

namespace ombrik {

template <class T>
class Task;

namespace tasks {

// What a task and everybody who waits for it share.
class StateBase {
public:
    StateBase() = default;
    StateBase(const StateBase&) = delete;
    StateBase& operator=(const StateBase&) = delete;
    // Logs a failure that nobody has seen. Coroutines that still wait can never go on, and end here.
    ~StateBase();

    bool IsDone() const { return _isDone; }
    // At once when the task is done already and nobody is waiting before.
    void ContinueWith(std::function<void()> continuation);
    // Continues the coroutine on this thread when the task is done. False if it is done and needs no wait.
    bool Resume(std::coroutine_handle<> waiting) { return Enqueue({waiting}); }
    // For a coroutine that ends while it waits.
    void StopWaiting(std::coroutine_handle<> waiting);
    // Continuations that belong to this thread run inside this call.
    static void Finish(const std::shared_ptr<StateBase>& state);
    // Continuations run at the next chance on the main thread, never inside this call.
    static void FinishLater(const std::shared_ptr<StateBase>& state);
    void Fail(std::exception_ptr error) { _error = std::move(error); }
    void ThrowIfFailed();
    const std::exception_ptr& Error() const { return _error; }
    // Logs a failure that nobody has seen yet.
    void ReportFailure();

private:
    struct Continuation {
        std::coroutine_handle<> Coroutine = nullptr;  // this one or the next
        std::function<void()> Function = nullptr;
        bool IsOnMainThread = true;
        void Run() const;
    };
    bool Enqueue(Continuation&& continuation);
    static void RunContinuations(const std::shared_ptr<StateBase>& state);

    std::atomic<bool> _isDone = false;
    bool _isSeen = false;
    std::exception_ptr _error;
    std::vector<Continuation> _continuations;
};

template <class T>
class State : public StateBase {
public:
    std::optional<T> Value;
};
template <>
class State<void> : public StateBase {};

// Every coroutine of a task is known, so that a reset can end those that still wait.
class KnownCoroutine {
public:
    KnownCoroutine() = default;
    KnownCoroutine(const KnownCoroutine&) = delete;
    KnownCoroutine& operator=(const KnownCoroutine&) = delete;
    ~KnownCoroutine();
    void Enlist(std::coroutine_handle<> coroutine);

private:
    friend void ResetWaits();
    friend class Group;
    std::coroutine_handle<> _coroutine;
    std::int64_t _number = 0;  // rises in the order of their start
    KnownCoroutine* _previous = nullptr;
    KnownCoroutine* _next = nullptr;
};

// The tasks that begin inside a call, such as those that save when the game ends.
class Group {
public:
    explicit Group(const std::function<void()>& call);
    bool IsDone() const;

private:
    std::int64_t _first;
    std::int64_t _last;
};

// What a coroutine is given has to live as long as it does. Its parameters are copied into it, and the object in
// whose member function it runs is kept; what a reference refers to dies at the first wait, as do the captures of
// a lambda. The first type may stand for `this`: a class that is no Object has to see to its life itself.
template <class T>
concept Callable = requires {
    &std::remove_cvref_t<T>::operator();
};
template <class T>
inline constexpr bool IsKept =
    !std::is_reference_v<T> || std::is_polymorphic_v<std::remove_cvref_t<T>> ||
    std::is_empty_v<std::remove_cvref_t<T>> || (!std::is_const_v<std::remove_reference_t<T>> && !Callable<T>);
template <class First, class... Others>
inline constexpr bool AreKept = IsKept<First> && !(std::is_reference_v<Others> || ...);

// Keeps the object in whose member function a coroutine runs: its memory outlives its end until the
// coroutine's.
class Keeper {
public:
    Keeper() = default;
    template <class First, class... Others>
    explicit Keeper(First& first, Others&...) {
        if constexpr (std::is_base_of_v<Object, std::remove_cvref_t<First>>)
            Keep(&first);
        else if constexpr (std::is_polymorphic_v<std::remove_cvref_t<First>>)
            Keep(dynamic_cast<const Object*>(&first));
    }
    Keeper(const Keeper&) = delete;
    Keeper& operator=(const Keeper&) = delete;
    ~Keeper() {
        if (_object) _object->Release();
    }

private:
    void Keep(const Object* object) {
        _object = object;
        if (object) object->Keep();
    }
    const Object* _object = nullptr;
};

struct FinalStep {
    std::shared_ptr<StateBase> State;
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> coroutine) const noexcept {
        const auto state = State;
        coroutine.destroy();  // and with it this step: the locals of a task are gone before others go on
        StateBase::Finish(state);
    }
    void await_resume() const noexcept {}
};

template <class T>
class Promise;

template <class T>
class PromiseBase {
public:
    template <class... Args>
    explicit PromiseBase(Args&... args) : _keeper(args...) {}

    Task<T> get_return_object() {
        _known.Enlist(std::coroutine_handle<Promise<T>>::from_promise(static_cast<Promise<T>&>(*this)));
        return Task<T>(_state);
    }
    std::suspend_never initial_suspend() const noexcept { return {}; }
    FinalStep final_suspend() const noexcept { return {_state}; }
    void unhandled_exception() { _state->Fail(std::current_exception()); }

protected:
    std::shared_ptr<State<T>> _state = std::make_shared<State<T>>();

private:
    Keeper _keeper;
    KnownCoroutine _known;
};

template <class T>
class Promise : public PromiseBase<T> {
public:
    using PromiseBase<T>::PromiseBase;
    template <class Value>
    void return_value(Value&& value) {
        this->_state->Value.emplace(std::forward<Value>(value));
    }
};
template <>
class Promise<void> : public PromiseBase<void> {
public:
    using PromiseBase<void>::PromiseBase;
    void return_void() {}
};

}  // namespace tasks

// Work that may take several frames. A function that returns a Task starts at once and runs on the caller up
// to its first real wait (`co_await`); all of it runs on the main thread, unless it switches away itself. Any
// number of others may await it, also after its end, and awaiting a finished one goes on without a break. A
// failure goes to those who await it; one that nobody awaits within half a second is logged.
//
// Dropping a Task cancels nothing, and work started by an object goes on after the object's end: test what
// you use after each wait. The object's own fields stay readable.
//
// A wait whose end nobody can bring about any more, because its source has gone, ends with a CancelledError.
//
// A task takes its parameters by value, and is no lambda with captures: those would die at its first wait.
template <class T = void>
class [[nodiscard]] Task {
public:
    using promise_type = tasks::Promise<T>;

    // A finished task.
    template <class U = T>
    requires(!std::is_void_v<U>) static Task From(U value) {
        auto state = std::make_shared<tasks::State<T>>();
        state->Value.emplace(std::move(value));
        tasks::StateBase::Finish(state);
        return Task(std::move(state));
    }
    static Task Completed() requires std::is_void_v<T> {
        auto state = std::make_shared<tasks::State<T>>();
        tasks::StateBase::Finish(state);
        return Task(std::move(state));
    }
    static Task Failed(std::exception_ptr error) {
        auto state = std::make_shared<tasks::State<T>>();
        state->Fail(std::move(error));
        tasks::StateBase::Finish(state);
        return Task(std::move(state));
    }
    explicit Task(std::shared_ptr<tasks::State<T>> state) : _state(std::move(state)) {}

    bool IsDone() const { return _state->IsDone(); }
    bool IsFailed() const { return IsDone() && _state->Error() != nullptr; }
    bool IsCancelled() const;

    // The result of a finished task; raises what stopped it.
    T Result() const {
        if (!IsDone()) throw InvalidOperationError("The result of a task was asked for before its end.");
        _state->ThrowIfFailed();
        if constexpr (!std::is_void_v<T>) return Take(*_state);
    }
    // Called once when the task is done, also when it failed; at once when it is done already.
    void WhenDone(std::function<void()> continuation) const { _state->ContinueWith(std::move(continuation)); }
    // For work that is started and left to itself.
    void Forget() const {}

    auto operator co_await() const& { return Awaiter{_state}; }
    auto operator co_await() && { return Awaiter{std::move(_state)}; }

private:
    // While a coroutine waits, only whoever will finish the task keeps it: a wait that nobody can end any more
    // goes, with the coroutine.
    struct Awaiter {
        std::shared_ptr<tasks::State<T>> Kept;
        tasks::State<T>* Awaited = Kept.get();
        std::coroutine_handle<> Waiting = nullptr;
        ~Awaiter() {
            if (Waiting) Awaited->StopWaiting(Waiting);
        }
        bool await_ready() const { return false; }
        bool await_suspend(std::coroutine_handle<> waiting) {
            const auto kept = std::move(Kept);
            Waiting = waiting;
            if (kept->Resume(waiting)) return true;  // and may have gone on already, on another thread
            Waiting = nullptr;
            Kept = kept;
            return false;
        }
        T await_resume() {
            Waiting = nullptr;
            Awaited->ThrowIfFailed();
            if constexpr (!std::is_void_v<T>) return Take(*Awaited);
        }
    };

    static auto Take(tasks::State<T>& state) {
        if constexpr (std::is_copy_constructible_v<T>)
            return *state.Value;
        else
            return std::move(*state.Value);  // only the first to ask can have it
    }

    std::shared_ptr<tasks::State<T>> _state;
};

// A task that somebody completes by hand, on the main thread. Only the first result counts. Those who wait
// for it go on at the next chance, not inside the completing call.
template <class T = void>
class TaskSource {
public:
    ombrik::Task<T> Task() const { return ombrik::Task<T>(_end->State); }

    // Each tells whether this was the first result.
    template <class... Value>
    bool TrySetResult(Value&&... value) const {
        if (_end->State->IsDone()) return false;
        if constexpr (!std::is_void_v<T>) _end->State->Value.emplace(std::forward<Value>(value)...);
        tasks::StateBase::FinishLater(_end->State);
        return true;
    }
    bool TrySetError(std::exception_ptr error) const { return _end->TrySetError(std::move(error)); }
    bool TrySetCancelled() const { return TrySetError(std::make_exception_ptr(CancelledError())); }

private:
    // Shared by all copies: when the last one goes, nobody can end the task any more.
    struct End {
        std::shared_ptr<tasks::State<T>> State = std::make_shared<tasks::State<T>>();
        ~End() {
            if (!State->IsDone()) TrySetError(std::make_exception_ptr(CancelledError()));
        }
        bool TrySetError(std::exception_ptr error) const {
            if (State->IsDone()) return false;
            State->Fail(std::move(error));
            tasks::StateBase::FinishLater(State);
            return true;
        }
    };
    std::shared_ptr<End> _end = std::make_shared<End>();
};

// Waits and combinations of tasks.
namespace tasks {

Task<> NextFrame(const CancellationToken& token = {});
// In game time, which the time scale stretches and stops.
Task<> Delay(double seconds, const CancellationToken& token = {});
// In real time.
Task<> DelayRealtime(double seconds, const CancellationToken& token = {});
// Tested once a frame, and at once.
Task<> Until(std::function<bool()> condition, CancellationToken token = {});

// Done when all are; fails like the first in the list that failed.
Task<> WhenAll(std::vector<Task<>> all);
// The index of the first one that is done, however it ended. The others go on.
Task<int> WhenAny(std::vector<Task<>> any);

// `co_await tasks::OnWorker();` goes on on a worker thread, where no Object may be touched;
// `co_await tasks::OnMainThread();` comes back. A task has to come back before it ends.
struct ThreadSwitch {
    bool ToMainThread;
    bool await_ready() const;
    void await_suspend(std::coroutine_handle<> coroutine) const;
    void await_resume() const {}
};
inline ThreadSwitch OnWorker() { return {false}; }
inline ThreadSwitch OnMainThread() { return {true}; }

// Frame loop: ends the waits that are over. Once a frame.
void RunWaits();
// Between tests: ends all tasks where they are, without running more of their code.
void ResetWaits();

}  // namespace tasks

template <class T>
bool Task<T>::IsCancelled() const {
    if (!IsFailed()) return false;
    try {
        std::rethrow_exception(_state->Error());
    } catch (const CancelledError&) {
        return true;
    } catch (...) {
        return false;
    }
}

}  // namespace ombrik

template <class T, class First, class... Others>
struct std::coroutine_traits<ombrik::Task<T>, First, Others...> {
    static_assert(ombrik::tasks::AreKept<First, Others...>, "A task takes its parameters by value.");
    using promise_type = ombrik::tasks::Promise<T>;
};
