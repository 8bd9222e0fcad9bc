/*
 * Keeps track of which gameplay boosts are running, and applies them to units. A boost is active
 * exactly as long as _allBoostTimers holds a timer under its ID; InitializeAsync picks up timers
 * that already exist, ActivateBoost adds new ones, and TimerElapsed removes them. Both of the
 * latter raise OnActivationStatusChanged for the views.
 */
#include "lobby/TimedGlobalGameplayBoostService.h"

#include <algorithm>

#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "framework/BaseGameContext.h"
#include "framework/timers/Timer.h"
#include "framework/timers/TimerManager.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TimedGlobalGameplayBoostService, _timerManager)

Task<> TimedGlobalGameplayBoostService::InitializeAsync() {
    for (const Boost& boost : _allBoosts) {
        if (const auto timer = Timer::TryGet(boost->ID)) Follow(boost, timer);
    }
    return Service::InitializeAsync();
}

void TimedGlobalGameplayBoostService::Follow(const Boost& boost, std::shared_ptr<Timer> timer) {
    timer->OnComplete.Add(this, &TimedGlobalGameplayBoostService::TimerElapsed);
    _allBoostTimers[boost->ID] = std::move(timer);
}

void TimedGlobalGameplayBoostService::ActivateBoost(const Boost& boost, Vec2 uiPosition) {
    // A boost that already runs is neither extended nor restarted, but the event below is raised
    // all the same.
    if (!TryGetTimer(boost)) Follow(boost, Timer::New(boost->DurationInSeconds, boost->ID));
    OnActivationStatusChanged.Raise(boost, true, uiPosition);
}

std::shared_ptr<Timer> TimedGlobalGameplayBoostService::TryGetTimer(const Boost& boost) const {
    const auto found = _allBoostTimers.find(boost->ID);
    return found == _allBoostTimers.end() ? nullptr : found->second;
}

void TimedGlobalGameplayBoostService::Help(TroopController& unit) {
    for (const Boost& boost : _allBoosts) {
        if (!TryGetTimer(boost)) continue;
        // Each unit gets modifier objects of its own. Boosts activated after this call don't reach
        // the unit unless it is passed in again.
        for (const StatModifierData& data : boost->Modifiers)
            unit.StatsModule->Stats().AddModifier(data.StatName, std::make_shared<StatModifier>(data));
    }
}

void TimedGlobalGameplayBoostService::TimerElapsed(Timer& timer) {
    // Timers carry the ID of their boost as tag, which leads back from the timer to the boost.
    const auto boost = std::ranges::find(_allBoosts, timer.Tag(), [](const Boost& each) { return each->ID; });
    if (boost == _allBoosts.end()) return;
    // Must come before the event: listeners such as TimedBoostView call TryGetTimer at once, and
    // would still find the elapsed timer.
    _allBoostTimers.erase(timer.Tag());
    OnActivationStatusChanged.Raise(*boost, false, std::nullopt);
}

Ref<TimedGlobalGameplayBoostService> GetTimedGlobalGameplayBoostService() {
    return BaseGameContext::Get<TimedGlobalGameplayBoostService>();
}

}  // namespace ombrik
