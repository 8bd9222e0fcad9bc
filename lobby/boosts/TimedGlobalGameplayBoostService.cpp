/*
 * Keeps each offered boost's active state in a timer tagged with the boost's ID: a boost is active
 * while such a timer can be found. Activation creates the timer, hooks its end and raises the
 * status event with true; the end of the timer raises the same event with false. Units ask for the
 * active boosts through Help, which checks the timers at that moment.
 */
#include "lobby/boosts/TimedGlobalGameplayBoostService.h"

#include <algorithm>

#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "framework/BaseGameContext.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TimedGlobalGameplayBoostService, _timerManager)

TimedGlobalGameplayBoostService::TimedGlobalGameplayBoostService()
    : _allBoosts(Assets::LoadAll<ScriptableGlobalGameplayBoostData>("lobby/boosts")) {
    std::erase_if(_allBoosts, [](const Boost& boost) { return !boost->IsOffered; });
}

Task<> TimedGlobalGameplayBoostService::InitializeAsync() {
    FollowAll();  // boosts that are still active from an earlier start
    NakamaManager::OnPlayerChanged().Add(this, &TimedGlobalGameplayBoostService::FollowAll);
    return Service::InitializeAsync();
}

void TimedGlobalGameplayBoostService::FollowAll() {
    for (const Boost& boost : _allBoosts) {
        const auto timer = TryGetTimer(boost);
        if (!timer) continue;
        // FollowAll runs at start, on player changes and after each activation, so it can meet the
        // same timer again. Removing first keeps one subscription, otherwise one end would be
        // reported several times.
        timer->OnComplete.Remove(this, &TimedGlobalGameplayBoostService::TimerElapsed);
        timer->OnComplete.Add(this, &TimedGlobalGameplayBoostService::TimerElapsed);
    }
}

void TimedGlobalGameplayBoostService::ActivateBoost(const Boost& boost, Vec2 uiPosition) {
    if (!TryGetTimer(boost)) Timer::New(boost->DurationInSeconds, boost->ID);
    FollowAll();
    // Raised even if the boost was active already and no new timer was made.
    OnActivationStatusChanged.Raise(boost, true, uiPosition);
}

std::shared_ptr<Timer> TimedGlobalGameplayBoostService::TryGetTimer(const Boost& boost) const {
    return Timer::TryGet(boost->ID);
}

void TimedGlobalGameplayBoostService::Help(TroopController& unit) {
    for (const Boost& boost : _allBoosts) {
        if (!TryGetTimer(boost)) continue;
        for (const StatModifierData& data : boost->Modifiers)
            unit.StatsModule->Stats().AddModifier(data.StatName, std::make_shared<StatModifier>(data));
    }
}

void TimedGlobalGameplayBoostService::TimerElapsed(Timer& timer) {
    // The tag is the boost ID that ActivateBoost gave to the timer. A tag that matches no boost in
    // the list raises nothing.
    const auto boost = std::ranges::find(_allBoosts, timer.Tag(), [](const Boost& each) { return each->ID; });
    if (boost != _allBoosts.end()) OnActivationStatusChanged.Raise(*boost, false, std::nullopt);
}

Ref<TimedGlobalGameplayBoostService> GetTimedGlobalGameplayBoostService() {
    return BaseGameContext::Get<TimedGlobalGameplayBoostService>();
}

}  // namespace ombrik
