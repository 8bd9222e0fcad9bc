/*
 * Measures one spawner on the board and turns the disturbances it met into a range for its release
 * count. The constructor notes the promised rate and the starting count, Watch adds up waiting and
 * sped-up time, and a listener on the rotation module keeps the longest gap between ticks.
 * Possible combines them, so it knows only the frames in which Watch was called.
 */
#include "debug/scenes/ReleaseCount.h"

#include <algorithm>
#include <cmath>

#include "board/grid/GearGridController.h"
#include "board/grid/GearSpinnerController.h"
#include "board/production/ShootingGunGear.h"
#include "platform/core/Clock.h"

namespace ombrik {

ReleaseCount::ReleaseCount(GearSpawnerController& spawner)
    : _spawner(&spawner),
      _start(Clock::Time()),
      _lastTick(_start),
      _before(spawner.NumberOfReleases()),
      _rate(spawner.LastDisplayValue()) {
    const float ticksPerSecond =
        spawner.Calculate(Chain(), spawner.ExternalProductionMultiplier()).TotalTicksPerSecond;
    // At 2 releases and 8 ticks per second, 3 contacts give 2 / 8 * 3 = 0.75 releases. Without
    // ticks it is 0.
    _releasesOfATurn =
        ticksPerSecond > 0 ? _rate / ticksPerSecond * static_cast<float>(Chain().Contacts.size()) : 0;
    _ticks = spawner.RotationModule().OnGearRotated.Add([this](GearController&) {
        const double now = Clock::Time();
        _longestGap = std::max(_longestGap, now - std::exchange(_lastTick, now));
    });
}

void ReleaseCount::Watch() {
    // Chain() needs the peg, so nothing is measured while the spawner is off the board.
    if (!_spawner || !_spawner->CurrentPeg()) return;
    const auto* gun = _spawner->As<ShootingGunGear>();
    if (_spawner->PendingLaunch() || (gun && gun->CurrentAmmo() > 0)) _busy += Clock::DeltaTime();
    float speed = 1;
    for (const auto& contact : Chain().Contacts)
        speed = std::max(speed, contact.Spinner->GetSpeedBurstMultiplier());
    // Only the fastest contact counts: triple speed for half a second wins (3 - 1) * 0.5 = 1
    // second.
    _won += (speed - 1) * Clock::DeltaTime();
}

GearChain& ReleaseCount::Chain() const {
    return GearGridController::Instance()->ChainOf(*_spawner->CurrentPeg(),
                                                   GearSpawnerController::ChainsThatCount());
}

float ReleaseCount::Seconds() const { return static_cast<float>(Clock::Time() - _start); }
int ReleaseCount::Counted() const { return _spawner->NumberOfReleases() - _before; }
bool ReleaseCount::HasChanged() const {
    return std::abs(_spawner->LastDisplayValue() - _rate) > 0.001f * _rate;
}

ReleaseCount::Range ReleaseCount::Possible() const {
    const float least = Seconds() - static_cast<float>(_busy), most = Seconds() + static_cast<float>(_won);
    const float cooldown = _spawner->Cooldown();
    if (_rate <= 0 || cooldown <= 0)
        return {_rate * least - _releasesOfATurn - 1, _rate * most + _releasesOfATurn + 1};
    const float gap = static_cast<float>(_longestGap);
    const int limit = _spawner->SpawnerData().LimitLock;
    // With a rate of 2, a gap of 0.1, a cooldown of 0.25 and 10 undisturbed seconds, the range is
    // 10 / 0.6 - 1 = 15.7 to 10 / 0.4 + 1 = 26. The cooldown bounds the shortest interval, which
    // also keeps the divisor positive when the gap exceeds 1 / _rate.
    const float releases = least / (1 / _rate + gap) - 1;
    return {limit == -1 ? releases : std::min(releases, static_cast<float>(limit)),
            most / std::max(1 / _rate - gap, cooldown) + 1};
}

}  // namespace ombrik
