/*
 * Runs a countdown towards a fixed end time: each Update derives the time left from it, and once
 * none is left, Complete raises the final events. New and TryGet go through the context's
 * TimerManager.
 */
#include "persistence/timers/Timer.h"

#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "persistence/timers/TimerManager.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

std::shared_ptr<Timer> Timer::New(TimeSpan duration, const std::string& tag) {
    return BaseGameContext::Get<TimerManager>()->New(duration, tag);
}

std::shared_ptr<Timer> Timer::New(int seconds, const std::string& tag) {
    return New(TimeSpan::FromSeconds(seconds), tag);
}

std::shared_ptr<Timer> Timer::TryGet(const std::string& tag) {
    const auto manager = BaseGameContext::TryGet<TimerManager>();
    return manager ? manager->TryGet(tag) : nullptr;
}

void Timer::Update(DateTime now) {
    _timeLeft = _endTime - now;
    if (IsComplete())
        Complete();
    else
        OnUpdate.RaiseGuarded("a countdown", *this);
}

bool Timer::Shorten(DateTime now) {
    // With a duration of 60 s and an end 100 s away, the end moves to 60 s from now. A duration of
    // 0 is unknown and gives no limit.
    if (_duration <= TimeSpan() || _endTime - now <= _duration) return false;
    _endTime = now + _duration;
    return true;
}

// Each event is guarded, so that an error in a view can't prevent a reward.
void Timer::Complete() {
    if (std::exchange(_hasEnded, true)) return;
    const auto kept = shared_from_this();  // the manager releases it
    // Cleared before the events, so that handlers find IsComplete() true.
    _timeLeft = {};
    _endTime = Realtime::UtcNow();
    OnUpdate.RaiseGuarded("a countdown", *this);
    OnComplete.RaiseGuarded("the end of a countdown", *this);
}

void Timer::CheatMoveEndTime(TimeSpan span) {
    if (!AccessProcess::IsGranted()) return;
    _endTime += span;
    // With the old duration, Shorten would take back a later end.
    _duration = {};
}

}  // namespace ombrik
