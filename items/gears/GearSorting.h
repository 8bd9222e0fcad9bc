#pragma once

#include <memory>
#include <vector>

#include "items/gears/Gear.h"

namespace ombrik {

DESCRIBED_ENUM(SortBehaviour, Rarity, Power, Faction)

// The orders in which gears are shown. Ties go by name.
namespace GearSorting {

using GearList = std::vector<std::shared_ptr<Gear>>;

// Dummies come last, whatever the direction.
void SortDeckScreen(GearList& gears, SortBehaviour behaviour, bool isDescending);
// The first gear of each kind comes before all others.
void SortDeckScreenWithUniqueFirst(GearList& gears, SortBehaviour behaviour, bool isDescending);
// What may be fed: dummies first, then from the lowest rarity up, with the gears of that faction leading.
void SortGearLevelupScreen(GearList& gears, const Ref<FactionSO>& faction);

}  // namespace GearSorting
}  // namespace ombrik
