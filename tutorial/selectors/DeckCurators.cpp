/*
 * Picks gears from the player's inventory in two ways: by random draws, or by a fixed list that is
 * topped up from a sorted remainder. Both take shared pointers from the inventory and compare
 * those, so two separate gears with the same Id can both be chosen. A small inventory gives a
 * shorter result rather than an error.
 */
#include "tutorial/selectors/DeckCurators.h"

#include <algorithm>

#include "common/names/ItemNames.h"
#include "items/RaritySO.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"

namespace ombrik::FTUE {

DESCRIBE(IDeckCurator)
DESCRIBE(RandomDeckCurator)
DESCRIBE(MigrationDeckCurator)

using Gears = std::vector<std::shared_ptr<Gear>>;

namespace {

// Minus one sorts gears without a rarity behind those with an order of zero or more.
int OrderOf(const Gear& gear) { return gear.Rarity() ? gear.Rarity()->Order : -1; }

}  // namespace

Gears RandomDeckCurator::GetGears(int count) const {
    const auto& owned = GetGearService()->Inventory();
    Gears chosen;
    // A repeated draw is dropped and tried again, so the goal is capped: with 3 gears owned and a
    // count of 5 it stops at 3 instead of looping forever.
    while (std::ssize(chosen) < std::min(count, owned.Count())) {
        const auto& gear = owned[Random::Shared().Below(owned.Count())];
        if (std::ranges::count(chosen, gear) == 0) chosen.push_back(gear);
    }
    return chosen;
}

Gears MigrationDeckCurator::GetGears(int count) const {
    Gears candidates;
    for (const auto& gear : GetGearService()->Inventory()) {
        if (!gear->IsDummy()) candidates.push_back(gear);
    }
    Gears chosen;
    for (const ItemNames id : {ItemNames::GearCaveman, ItemNames::GearTribe, ItemNames::GearChompy}) {
        const auto found = std::ranges::find(candidates, id, [](const auto& gear) { return gear->Id(); });
        if (found == candidates.end()) continue;
        chosen.push_back(*found);
        candidates.erase(found);
    }
    std::ranges::stable_sort(candidates, [](const auto& a, const auto& b) {
        if (OrderOf(*a) != OrderOf(*b)) return OrderOf(*a) > OrderOf(*b);
        return a->Name() < b->Name();
    });
    // The first pass takes one gear for each Id and the second fills the remaining places with
    // repeats: sorted A, A, B with three places gives A, B, A.
    std::vector<ItemNames> kinds;
    for (const auto& gear : candidates) {
        if (std::ssize(chosen) >= count) break;
        if (std::ranges::find(kinds, gear->Id()) != kinds.end()) continue;
        kinds.push_back(gear->Id());
        chosen.push_back(gear);
    }
    for (const auto& gear : candidates) {
        if (std::ssize(chosen) >= count) break;
        if (std::ranges::count(chosen, gear) == 0) chosen.push_back(gear);
    }
    return chosen;
}

}  // namespace ombrik::FTUE
