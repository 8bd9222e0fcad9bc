#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "items/definitions/ScriptableGlobalGameplayBoostData.h"
#include "platform/core/Event.h"

namespace ombrik {

class Timer;
class TimerManager;
class TroopController;

// Boosts that help in every battle for some time. The time goes on while the game is closed.
class TimedGlobalGameplayBoostService : public Service {
    DESCRIBED_CLASS(TimedGlobalGameplayBoostService, Service)

public:
    using Boost = Ref<ScriptableGlobalGameplayBoostData>;

    TimedGlobalGameplayBoostService();
    explicit TimedGlobalGameplayBoostService(std::vector<Boost> boosts) : _allBoosts(std::move(boosts)) {}
    Task<> InitializeAsync() override;

    const std::vector<Boost>& AllBoosts() const { return _allBoosts; }
    // A boost that is active already keeps its end.
    void ActivateBoost(const Boost& boost, Vec2 uiPosition);
    std::shared_ptr<Timer> TryGetTimer(const Boost& boost) const;  // null when it isn't active
    void Help(TroopController& unit);  // gives it all active boosts, for as long as it lives

    // Whether the boost is active now, and the place on the screen where it was activated.
    Event<const Boost&, bool, std::optional<Vec2>> OnActivationStatusChanged;

private:
    void FollowAll();
    void TimerElapsed(Timer& timer);

    Inject<TimerManager> _timerManager;
    std::vector<Boost> _allBoosts;
};

Ref<TimedGlobalGameplayBoostService> GetTimedGlobalGameplayBoostService();

}  // namespace ombrik
