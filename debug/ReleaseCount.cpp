#include "debug/ReleaseCount.h"

#include <algorithm>
#include <cmath>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/production/GearSpawnerController.h"
#include "items/balancing/DataProvider.h"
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
    _releasesOfATurn =
        ticksPerSecond > 0 ? _rate / ticksPerSecond * static_cast<float>(chain.Contacts.size()) : 0;
    _ticks = spawner.RotationModule().OnGearRotated.Add([this](GearController&) {
        const double now = Clock::Time();
        _longestGap = std::max(_longestGap, now - std::exchange(_lastTick, now));
    });
}

float ReleaseCount::Seconds() const { return static_cast<float>(Clock::Time() - _start); }
int ReleaseCount::Counted() const { return _spawner->NumberOfReleases() - _before; }
bool ReleaseCount::HasChanged() const {
    return std::abs(_spawner->LastDisplayValue() - _rate) > 0.001f * _rate;
}

ReleaseCount::Range ReleaseCount::Possible() const {
    const float seconds = Seconds(), cooldown = _spawner->Cooldown();
    if (_rate <= 0 || cooldown <= 0)
        return {Promised() - _releasesOfATurn - 1, Promised() + _releasesOfATurn + 1};
    const float gap = static_cast<float>(_longestGap);
    float magazine = 0;
    if (const auto* gun = GetDataProvider()->Gears().TryGet<GunComponent>(_spawner->gearName))
        magazine = gun->StartingDelay + static_cast<float>(gun->ShotsPerMagazine) * gun->DelayBetweenShots;
    return {seconds / (1 / _rate + gap + magazine) - 1, seconds / std::max(1 / _rate - gap, cooldown) + 1};
}

}  // namespace ombrik
