/*
 * Writes a gear's power and stats at one upgrade state onto a card, along with the differences
 * from another state. The gear supplies only its rarity and the stats to show.
 */
#include "collection/gears/GearChange.h"

#include <algorithm>

#include "battlefield/stats/StatCalculator.h"
#include "battlefield/stats/StatView.h"
#include "collection/gears/GearView.h"
#include "items/gears/GearService.h"

namespace ombrik {

void ShowGearChange(GearView& card, const Gear& gear, const GearSerializer& from, const GearSerializer& to) {
    const auto& upgrades = GetGearService()->UpgradeSystem();
    const double powerBefore = upgrades.GetPower(from, gear.Rarity()),
                 power = upgrades.GetPower(to, gear.Rarity());
    // PowerStat is preferred, Power is the fallback, and a card with neither shows no power.
    if (card.PowerStat) {
        card.PowerStat->SetValues(power, power - powerBefore);
    } else if (card.Power) {
        card.Power->SetMainValue(power);
        card.Power->SetModifierValue(power - powerBefore, power != powerBefore, OperatorSign::Plus);
    }

    const auto before = StatCalculator::GetStats(from, powerBefore),
               now = StatCalculator::GetStats(to, power);
    const auto& names = gear.GearSettings->StatsToShow;
    auto view = card.StatViews.begin();
    for (std::size_t i = 0; i < std::min(names.size(), card.StatViews.size()); ++i) {
        // The view advances only after a stat is written, so a missing one leaves no gap: if the
        // second of three is missing, the third goes into the second view.
        if (!now.HasStat(names[i])) continue;
        (*view++)->SetValues(now[names[i]].Value(), now[names[i]].Value() - before[names[i]].Value());
    }
}

}  // namespace ombrik
