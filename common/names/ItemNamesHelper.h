/*
 * Assigns item ids to families by checking whether they lie between a first and a last member. The
 * order of the members of ItemNames therefore decides what each check answers, and a member
 * inserted inside such a run joins its family.
 */
#pragma once

#include <array>
#include <vector>

#include "common/names/ItemNames.h"

namespace ombrik {

// The families of item ids.
namespace ItemNamesHelper {

// Both ends belong to the range; if `first` has the higher number, nothing matches.
constexpr bool IsBetween(ItemNames id, ItemNames first, ItemNames last) { return id >= first && id <= last; }

constexpr bool IsDummy(ItemNames id) {
    return IsBetween(id, ItemNames::GearDummyEvilCorp, ItemNames::GearDummy) ||
           IsBetween(id, ItemNames::GearDummyUncommon, ItemNames::GearUndeadDummyLegendary);
}
constexpr bool IsRandomGear(ItemNames id) {
    return IsBetween(id, ItemNames::GearEpicRandom, ItemNames::GearLegendaryRandom);
}
constexpr bool IsGXP(ItemNames id) { return IsBetween(id, ItemNames::Gxp, ItemNames::GxpCardLegendary); }
constexpr bool IsDailyChest(ItemNames id) {
    return IsBetween(id, ItemNames::ChestWood, ItemNames::ChestGold);
}

inline constexpr std::array SummonTokenList{ItemNames::SpecialSummonToken, ItemNames::LegendarySummonToken,
                                            ItemNames::MysterySummonToken};

const std::vector<ItemNames>& GetGearList();  // by number, without the tables of random gears

}  // namespace ItemNamesHelper
}  // namespace ombrik
