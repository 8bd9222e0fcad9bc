#include "playtest/players/Outlook.h"

#include <algorithm>

#include "board/grid/GearGridController.h"
#include "board/modules/GearLockModule.h"
#include "board/pieces/SpecialPegs.h"
#include "board/pieces/SpecialSpellGears.h"
#include "board/production/BoardForecast.h"
#include "board/production/GearSpawnerController.h"
#include "run/bookkeeping/GameProgressManager.h"

namespace ombrik {

namespace {

// The part of the remaining fights in which a gear on that place works.
double ShareOfRun(GearPeg& peg) {
    constexpr double inFrost = 0.15;  // it hardly thaws before the fight ends
    auto* const special = peg.As<SpecialPegController>();
    if (!special || !special->IsActive()) return 1;
    const auto progress = GameProgressManager::Instance();
    if (special->As<FallingPegController>())
        return 1.0 / std::max(1, progress->FightCount() - progress->FightIndex());
    return special->As<FrostyPegController>() ? inFrost : 1;
}

// How much a spawner's releases still help.
double UseOf(GearSpawnerController& spawner) {
    constexpr double thawsLater = 0.5;
    if (spawner.As<GearCoinController>() && IsLastShop()) return 0;
    return spawner.LockModule().IsFrozen() ? thawsLater : 1;
}

}  // namespace

bool IsLastShop() {
    const auto progress = GameProgressManager::Instance();
    return progress->FightIndex() + 1 == progress->FightCount();
}

double OutlookOf(GearController& gear, const GearPeg& peg) {
    double sum = 0;
    for (const auto& [spawner, place, production] :
         ForecastSpawners(*GearGridController::Instance(), gear, peg))
        sum += production * ShareOfRun(place) * UseOf(spawner);
    return sum;
}

}  // namespace ombrik
