/*
 * Keeps the started routines and resumes each when its wait is over. A co_await stores its wait in
 * the runner through BeginWait; Step tests it at each moment of the frame and resumes the
 * innermost coroutine. A coroutine must not be destroyed while it runs, so a stop from within only
 * sets _isDone, and Step or Resume gives the routine up once its code has returned control.
 */
#include "platform/scene/Routine.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"

namespace ombrik {

namespace {

std::vector<std::shared_ptr<RoutineRunner>> running;

}  // namespace

bool Routine::promise_type::BeginWait(RoutineWait wait) {
    using Kind = RoutineWait::Kind;
    if (wait.WaitKind == Kind::Condition && wait.Condition()) return false;
    // No comparison with NaN is true, so such a wait would never end.
    if (std::isnan(wait.Seconds)) wait.Seconds = 0;
    // From here on Seconds is a point in time: 0.5 begun at 10 becomes 10.5.
    if (wait.WaitKind == Kind::GameTime) wait.Seconds += Clock::Time();
    if (wait.WaitKind == Kind::RealTime) wait.Seconds += Clock::UnscaledTime();
    Runner->_wait = std::move(wait);
    Runner->_waitFrame = Clock::FrameCount();
    return true;
}

bool RoutineRunner::IsOver(RoutineWait::Kind moment) const {
    using Kind = RoutineWait::Kind;
    // The frame number is not asked here: with two fixed steps in one frame, a routine can go on
    // in both.
    if (_wait.WaitKind == Kind::EndOfFrame || _wait.WaitKind == Kind::FixedStep)
        return _wait.WaitKind == moment;
    if (moment != Kind::Frame || _waitFrame == Clock::FrameCount()) return false;
    switch (_wait.WaitKind) {
        case Kind::GameTime:
            return Clock::Time() >= _wait.Seconds;
        case Kind::RealTime:
            return Clock::UnscaledTime() >= _wait.Seconds;
        case Kind::Condition:
            return _wait.Condition();
        default:
            return true;
    }
}

void RoutineRunner::Step(RoutineWait::Kind moment) {
    bool isOver = false;
    _isExecuting = true;
    const bool hasFailed = !Guarded("a routine's condition", [&] { isOver = IsOver(moment); });
    _isExecuting = false;
    // Has to be asked before the failure: with _isDone set, Stop would return without giving up.
    if (_isDone)  // stopped by its condition
        GiveUp();
    else if (hasFailed)  // as the condition would for ever
        Stop();
    else if (isOver)
        Resume();
}

void RoutineRunner::Resume() {
    _routine._handle.promise().Runner = this;
    _isExecuting = true;
    _current.resume();
    _isExecuting = false;
    if (_isDone && !_routine._handle.done()) {  // stopped by its own code
        GiveUp();
    } else if (_routine._handle.done()) {
        _isDone = true;
        if (_routine._handle.promise().Failure)
            Log::Exception(_routine._handle.promise().Failure, "a routine");
        // Moved out of the member, the coroutine is destroyed at the end of this block, after
        // Finish.
        const Routine ended = std::move(_routine);
        tasks::StateBase::Finish(_done);
    }
}

void RoutineRunner::Stop() {
    if (std::exchange(_isDone, true) || _isExecuting) return;
    GiveUp();
}

void RoutineRunner::GiveUp() {
    // Destroying the outermost coroutine is enough: each inner one is held by the awaiter in the
    // frame of the one that waits for it.
    const Routine ended = std::move(_routine);
    _done->Fail(std::make_exception_ptr(CancelledError()));
    tasks::StateBase::FinishLater(_done);
}

std::shared_ptr<RoutineRunner> Routines::Add(Routine routine) {
    running.push_back(std::make_shared<RoutineRunner>(std::move(routine)));
    return running.back();
}

void Routines::Step(RoutineWait::Kind moment) {
    // New ones join at the end and have their first wait before them.
    const std::size_t count = running.size();
    for (std::size_t i = 0; i < count; ++i) {
        // A copy of the pointer, since a routine started meanwhile may make the vector move its
        // elements.
        const auto runner = running[i];
        if (!runner->IsDone()) runner->Step(moment);
    }
    std::erase_if(running, [](const auto& runner) { return runner->IsDone(); });
}

void Routines::Reset() {
    // Taken out first, because destructors that run in Stop may add routines while this loop goes
    // on.
    const auto all = std::exchange(running, {});
    for (const auto& runner : all) runner->Stop();
}

}  // namespace ombrik
