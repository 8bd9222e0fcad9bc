/*
 * Creates countdowns, ticks them, and mirrors those with a tag in the player's TimerSave.
 * InitializeAsync rebuilds the live timers from the save; later New adds and stores more, and
 * Update lets each one compare itself with the clock. A timer that completes raises OnComplete,
 * through which RemoveTimer takes it out of the list and the save. GetSave may give null, so it is
 * checked before each use.
 */
#include "persistence/timers/TimerManager.h"

#include <algorithm>

#include "framework/Realtime.h"
#include "persistence/local/IndividualTimer.h"
#include "persistence/records/TimerSave.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/AdsManager.h"

namespace ombrik {

DESCRIBE(TimerManager, _nakamaManager)

Ref<TimerSave> TimerManager::GetSave() const { return _nakamaManager->GetData<TimerSave>(); }

Task<> TimerManager::InitializeAsync() {
    LoadTimers();
    return Service::InitializeAsync();
}

void TimerManager::LoadTimers() {
    _timers.clear();
    _lastTime = Clock::UnscaledTime();
    const auto save = GetSave();
    if (!save) return;
    // Has to run before the loop below, which reads only NewTimers. Saving right after it keeps
    // the old entries from being converted again at the next start.
    LoadOldSaveToCurrentSave(*save);
    save->Save();
    const DateTime now = Realtime::UtcNow();
    for (const auto& [tag, timer] : save->NewTimers) {
        const DateTime endTime = Timer::FromBinary(timer.EndTime);
        if (Realtime::HasPassed(endTime)) continue;
        // Those that only seem to be over run on, until the first tick tells.
        const TimeSpan timeLeft = std::max(endTime - now, TimeSpan::FromSeconds(1));
        Add(tag, endTime, timeLeft, TimeSpan::FromTicks(timer.Duration));
    }
}

// Skips timers that can't be read.
void TimerManager::LoadOldSaveToCurrentSave(TimerSave& save) {
    for (const auto& [tag, text] : save.AllTimers) {
        Guarded("the old timer " + tag, [&] {
            auto old = ReadJson<IndividualTimer>(text);
            // An old entry hands over its end but no duration. It replaces a new entry with the
            // same tag.
            if (old.InitializeAfterLoad()) save.NewTimers[old.SaveTag] = {Timer::ToBinary(old.TimerEndTime)};
        });
    }
    save.AllTimers = {};
}

std::shared_ptr<Timer> TimerManager::Add(const std::string& tag, DateTime endTime, TimeSpan timeLeft,
                                         TimeSpan duration) {
    const auto timer = std::make_shared<Timer>(++_ids, tag, endTime, timeLeft, duration);
    // Subscribed before the timer is handed out, so that the removal is in place ahead of any
    // handler of the game.
    timer->OnComplete.Add(this, &TimerManager::RemoveTimer);
    _timers.push_back(timer);
    return timer;
}

std::shared_ptr<Timer> TimerManager::New(TimeSpan duration, const std::string& tag,
                                         std::optional<DateTime> start) {
    // Until the time is known, the clock may be days behind. Then the first tick decides when the duration ends.
    const bool isSure = Realtime::IsKnown() || tag.empty() || duration <= TimeSpan();
    // Unless a start is given, Maximum puts the end out of reach. Once the time is known, the
    // first tick finds it further away than the duration, Shorten sets it to that moment plus the
    // duration, and Update stores it.
    const DateTime now = isSure ? Realtime::UtcNow() : DateTime::Maximum();
    const auto timer = Add(tag, start.value_or(now) + duration, duration, duration);
    Store(*timer);
    return timer;
}

void TimerManager::Store(const Timer& timer) {
    if (timer.Tag().empty()) return;
    if (const auto save = GetSave()) {
        save->NewTimers[timer.Tag()] = {timer.Serialize(), timer.Duration().Ticks()};
        save->Save();
    }
}

std::shared_ptr<Timer> TimerManager::TryGet(const std::string& tag) const {
    const auto found = std::ranges::find(_timers, tag, [](const auto& timer) { return timer->Tag(); });
    return found == _timers.end() ? nullptr : *found;
}

void TimerManager::RemoveTimer(Timer& timer) {
    // Copied because the erase below may release the last reference to the timer, and its tag with
    // it.
    const std::string tag = timer.Tag();
    const bool wasLive = std::erase_if(_timers, [&](const auto& each) { return each.get() == &timer; }) > 0;
    if (!wasLive || tag.empty()) return;  // a newer timer may have the tag by now
    if (const auto save = GetSave()) {
        save->NewTimers.erase(tag);
        save->Save();
    }
}

bool TimerManager::RemoveTimer(const std::string& tag) {
    const auto timer = TryGet(tag);
    if (timer) RemoveTimer(*timer);
    return timer != nullptr;
}

bool TimerManager::MayEnd() {
    // Update asks this too: while one condition fails, no countdown is refreshed or ended by a
    // tick, and overdue ones end in the first tick afterwards.
    return Realtime::IsKnown() && !NakamaManager::ReloadingGame() && !AdsManager::RewardedVideo().IsOpen();
}

// Begins with the latest timer. Handlers may remove any timer; new timers wait for the next tick.
void TimerManager::Update(float) {
    if (_timers.empty() || Clock::UnscaledTime() - _lastTime < 1 || !MayEnd()) return;
    _lastTime = Clock::UnscaledTime();
    const DateTime now = Realtime::UtcNow();
    // The copied pointers keep a timer alive even if a handler removes it during this pass; the
    // search in the loop then skips it.
    const auto timers = _timers;
    for (auto timer = timers.rbegin(); timer != timers.rend(); ++timer) {
        if (std::ranges::find(_timers, *timer) == _timers.end()) continue;
        // Comes before Update, which would otherwise count towards the uncorrected end.
        if ((*timer)->Shorten(now)) Store(**timer);
        (*timer)->Update(now);
    }
}

void TimerManager::CheatClearAllTimers() {
    if (!AccessProcess::IsGranted()) return;
    if (auto* clock = dynamic_cast<CheatTimeSource*>(&Realtime::Source())) clock->Reset();
    // They go without their events; whoever still holds one gets no more ticks from here.
    _timers.clear();
    if (const auto save = GetSave()) {
        save->NewTimers = {};
        save->Save();
    }
}

void TimerManager::CheatProgressTimer(TimeSpan span) {
    if (!AccessProcess::IsGranted()) return;
    if (auto* clock = dynamic_cast<CheatTimeSource*>(&Realtime::Source())) clock->FastForward(span);
}

}  // namespace ombrik
