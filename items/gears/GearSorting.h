#pragma once

#include <memory>
#include <vector>

#include "items/gears/Gear.h"

namespace ombrik {

DESCRIBED_ENUM(SortBehaviour, Rarity, Power, Faction)

// The orders in which gears are shown. Equal ones are sorted by name.
namespace GearSorting {

using GearList = std::vector<std::shared_ptr<Gear>>;

// Dummies always come last.
void SortDeckScreen(GearList& gears, SortBehaviour behaviour, bool isDescending);
// The first gear of each kind comes before all others.
void SortDeckScreenWithUniqueFirst(GearList& gears, SortBehaviour behaviour, bool isDescending);
// For gears that can be fed: dummies first, then by rising rarity, where gears of that faction come first.
void SortGearLevelupScreen(GearList& gears, const Ref<FactionSO>& faction);

}  // namespace GearSorting
}  // namespace ombrik
