#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <utility>

#include "platform/core/Task.h"

namespace ombrik {

class Object;

// What a routine waits for; see `wait`.
struct RoutineWait {
    enum class Kind { Frame, EndOfFrame, FixedStep, GameTime, RealTime, Condition };
    Kind WaitKind;
    double Seconds = 0;
    std::function<bool()> Condition = nullptr;
};

namespace wait {
inline RoutineWait NextFrame() { return {RoutineWait::Kind::Frame}; }
inline RoutineWait EndOfFrame() { return {RoutineWait::Kind::EndOfFrame}; }  // layout and drawing are done
inline RoutineWait FixedStep() { return {RoutineWait::Kind::FixedStep}; }
// 0 still means the next frame.
inline RoutineWait Seconds(double seconds) { return {RoutineWait::Kind::GameTime, seconds}; }
inline RoutineWait RealSeconds(double seconds) { return {RoutineWait::Kind::RealTime, seconds}; }
// Tested at once, and then once a frame.
inline RoutineWait Until(std::function<bool()> condition) {
    return {RoutineWait::Kind::Condition, 0, std::move(condition)};
}
}  // namespace wait

// Work over frames that belongs to a component (Component::StartRoutine) and ends with it:
//
//     Routine Door::Open() {
//         _lock->SetActive(false);
//         co_await wait::Seconds(0.5);
//         co_await Swing();            // another routine; one that ends without waiting costs no frame
//     }
//
// It does not start by itself, and takes its parameters by value. Stopping it runs no more of its code, only the destructors
// of its locals. For work that outlives its object, and for results, there is Task.
class Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~Routine() {
        if (_handle) _handle.destroy();
    }

private:
    friend class RoutineRunner;
    explicit Routine(Handle handle) : _handle(handle) {}
    Handle _handle;
};

// One started routine with those that it waits for.
class RoutineRunner {
public:
    explicit RoutineRunner(Routine routine) : _routine(std::move(routine)) {}

    bool IsDone() const { return _isDone; }
    void Stop();
    const std::shared_ptr<tasks::State<void>>& Done() const { return _done; }
    // Goes on if what it waits for is over; `moment` is Frame, EndOfFrame or FixedStep.
    void Step(RoutineWait::Kind moment);
    void Resume();

private:
    friend struct Routine::promise_type;
    bool IsOver(RoutineWait::Kind moment) const;
    void GiveUp();

    Routine _routine;
    Routine::Handle _current = _routine._handle;  // the innermost one
    RoutineWait _wait{RoutineWait::Kind::Frame};
    std::int64_t _waitFrame = -1;
    bool _isExecuting = false;
    bool _isDone = false;
    std::shared_ptr<tasks::State<void>> _done = std::make_shared<tasks::State<void>>();
};

struct Routine::promise_type {
    RoutineRunner* Runner = nullptr;
    Handle Outer;
    std::exception_ptr Failure;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() { Failure = std::current_exception(); }

    auto final_suspend() const noexcept {
        struct ToOuter {
            bool await_ready() const noexcept { return false; }
            std::coroutine_handle<> await_suspend(Handle finished) const noexcept {
                const promise_type& promise = finished.promise();
                if (!promise.Outer) return std::noop_coroutine();
                promise.Runner->_current = promise.Outer;
                return promise.Outer;
            }
            void await_resume() const noexcept {}
        };
        return ToOuter{};
    }

    auto await_transform(RoutineWait wait) {
        struct Awaiter {
            bool IsOver;
            bool await_ready() const { return IsOver; }
            void await_suspend(std::coroutine_handle<>) const {}
            void await_resume() const {}
        };
        return Awaiter{!BeginWait(std::move(wait))};
    }

    auto await_transform(Routine inner) {
        struct Awaiter {
            Routine Inner;
            bool await_ready() const { return false; }
            std::coroutine_handle<> await_suspend(Handle outer) const {
                promise_type& promise = Inner._handle.promise();
                promise.Runner = outer.promise().Runner;
                promise.Outer = outer;
                promise.Runner->_current = Inner._handle;
                return Inner._handle;
            }
            void await_resume() const {
                if (Inner._handle.promise().Failure) std::rethrow_exception(Inner._handle.promise().Failure);
            }
        };
        return Awaiter{std::move(inner)};
    }

    // A task is looked at once a frame; its result comes out of the wait.
    template <class T>
    auto await_transform(Task<T> task) {
        struct Awaiter {
            Task<T> Awaited;
            bool IsOver;
            bool await_ready() const { return IsOver; }
            void await_suspend(std::coroutine_handle<>) const {}
            T await_resume() const { return Awaited.Result(); }
        };
        const bool isOver = !BeginWait(wait::Until([task] { return task.IsDone(); }));
        return Awaiter{std::move(task), isOver};
    }

    // Anything else that says when it is done, such as a tween.
    template <class Work>
    requires requires(const Work& work) { work.Done(); }
    auto await_transform(const Work& work) { return await_transform(work.Done()); }

private:
    // False when there is nothing to wait for.
    bool BeginWait(RoutineWait wait);
};

// Stands for a started routine. Harmless once that has ended.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(const std::shared_ptr<RoutineRunner>& runner)
        : _runner(runner), _done(runner->Done()) {}

    bool IsRunning() const {
        const auto runner = _runner.lock();
        return runner && !runner->IsDone();
    }
    void Stop() const {
        if (const auto runner = _runner.lock()) runner->Stop();
    }
    // Done when the routine has run to its end; cancelled when it is stopped.
    Task<> AsTask() const { return _done ? Task<>(_done) : Task<>::Completed(); }

private:
    std::weak_ptr<RoutineRunner> _runner;
    std::shared_ptr<tasks::State<void>> _done;
};

// All started routines, in the order of their start. For the frame loop and components.
class Routines {
public:
    // Whoever adds it has to begin it with Resume.
    static std::shared_ptr<RoutineRunner> Add(Routine routine);
    static void Step(RoutineWait::Kind moment);
    static void Reset();
};

}  // namespace ombrik

template <class First, class... Others>
struct std::coroutine_traits<ombrik::Routine, First, Others...> {
    static_assert(ombrik::tasks::AreKept<First, Others...>, "A routine takes its parameters by value.");
    using promise_type = ombrik::Routine::promise_type;
};
