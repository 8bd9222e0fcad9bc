/*
 * Measures how often a spawner releases and works out the limits between which that count should
 * lie. The constructor notes the count and the displayed rate; each gear rotation then updates the
 * longest gap between ticks, and Watch adds up busy time. Possible turns these into bounds for
 * Counted. They rest on the rate from the start, so they only hold while HasChanged is false.
 */
#include "debug/ReleaseCount.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/production/ShootingGunGear.h"
#include "platform/core/Clock.h"

namespace ombrik {

ReleaseCount::ReleaseCount(GearSpawnerController& spawner)
    : _spawner(&spawner),
      _start(Clock::Time()),
      _lastTick(_start),
      _before(spawner.NumberOfReleases()),
      _rate(spawner.LastDisplayValue()) {
    const GearPeg& peg = *spawner.CurrentPeg();
    GearChain& chain = GearGridController::Instance()->ChainOf(peg, GearSpawnerController::ChainsThatCount());
    const float ticksPerSecond = spawner.Calculate(chain, peg).TotalTicksPerSecond;
    // A rate of 2 with 4 ticks per second and 8 contacts gives 2 / 4 * 8 = 4 releases. Without
    // ticks it is 0, which avoids a division by zero.
    _releasesOfATurn =
        ticksPerSecond > 0 ? _rate / ticksPerSecond * static_cast<float>(chain.Contacts.size()) : 0;
    _ticks = spawner.RotationModule().OnGearRotated.Add([this](GearController&) {
        const double now = Clock::Time();
        _longestGap = std::max(_longestGap, now - std::exchange(_lastTick, now));
    });
}

void ReleaseCount::Watch() {
    const auto* gun = _spawner ? _spawner->As<ShootingGunGear>() : nullptr;
    // Adds the whole frame, so it has to be called once per frame.
    if (_spawner && (_spawner->PendingLaunch() || (gun && gun->CurrentAmmo() > 0)))
        _busy += Clock::DeltaTime();
}

float ReleaseCount::Seconds() const { return static_cast<float>(Clock::Time() - _start); }
int ReleaseCount::Counted() const { return _spawner->NumberOfReleases() - _before; }
bool ReleaseCount::HasChanged() const {
    return std::abs(_spawner->LastDisplayValue() - _rate) > 0.001f * _rate;
}

ReleaseCount::Range ReleaseCount::Possible() const {
    const float seconds = Seconds(), free = seconds - static_cast<float>(_busy);
    const float cooldown = _spawner->Cooldown();
    if (_rate <= 0 || cooldown <= 0)
        return {_rate * free - _releasesOfATurn - 1, Promised() + _releasesOfATurn + 1};
    const float gap = static_cast<float>(_longestGap);
    const int limit = _spawner->SpawnerData().LimitLock;
    const float atMost = limit == -1 ? std::numeric_limits<float>::max() : static_cast<float>(limit);
    // With rate 2, gap 0.1, cooldown 0.25 and 10 seconds without busy time: at least 10 / 0.6 - 1
    // = 15.7 and at most 10 / 0.4 + 1 = 26.
    return {std::min(free / (1 / _rate + gap) - 1, atMost),
            std::min(seconds / std::max(1 / _rate - gap, cooldown) + 1, atMost)};
}

}  // namespace ombrik
