/*
 * Orders lists of gears for the deck screen and the level-up screen. SortBy reads the keys of each
 * gear into an Entry, sorts the entries with the rule of the screen and rebuilds the list from
 * them. Each rule runs through its criteria from the most to the least important, and gears that
 * are equal in all of them keep their former order.
 */
#include "items/gears/GearSorting.h"

#include <algorithm>
#include <compare>
#include <string>
#include <unordered_map>
#include <unordered_set>

namespace ombrik::GearSorting {

namespace {

// The values that comparisons need, read once for each gear.
struct Entry {
    // Points into the list being sorted, so it holds only until SortBy replaces that list.
    const std::shared_ptr<Gear>* Item;
    ItemNames Kind;
    int Rarity;
    int Faction;  // -1 for none
    double Power;
    bool IsDummy;
};

// Names are only needed for equal gears, so they are read at their first use.
class Names {
public:
    // Two gears of one kind are in no order, which leaves them as they stood.
    bool AreInOrder(const Entry& a, const Entry& b) { return a.Kind != b.Kind && Of(a) < Of(b); }

private:
    const std::string& Of(const Entry& entry) {
        std::string& name = _names[entry.Kind];
        if (name.empty()) name = (*entry.Item)->Name();
        return name;
    }
    std::unordered_map<ItemNames, std::string> _names;
};

void SortBy(GearList& gears, auto less) {
    std::vector<Entry> entries;
    entries.reserve(gears.size());
    for (const auto& gear : gears) {
        entries.push_back({&gear, gear->Id(), gear->Rarity() ? gear->Rarity()->Order : 0,
                           gear->Faction() ? gear->Faction()->Order : -1, gear->Power, gear->IsDummy()});
    }
    std::ranges::stable_sort(entries, less);
    GearList sorted;
    sorted.reserve(gears.size());
    // The pointers are copied out while the old list is still whole, and only then is it replaced.
    for (const Entry& entry : entries) sorted.push_back(*entry.Item);
    gears = std::move(sorted);
}

std::weak_ordering Compare(double a, double b) {
    return a < b   ? std::weak_ordering::less
           : a > b ? std::weak_ordering::greater
                   : std::weak_ordering::equivalent;
}

std::weak_ordering CompareKeys(const Entry& a, const Entry& b, SortBehaviour behaviour) {
    const auto rarity = Compare(a.Rarity, b.Rarity), power = Compare(a.Power, b.Power);
    switch (behaviour) {
        case SortBehaviour::Rarity:
            return rarity != 0 ? rarity : power;
        case SortBehaviour::Power:
            return power != 0 ? power : rarity;
        case SortBehaviour::Faction:
            return a.Faction != b.Faction ? Compare(a.Faction, b.Faction) : power;
    }
    return std::weak_ordering::equivalent;
}

}  // namespace

void SortDeckScreen(GearList& gears, SortBehaviour behaviour, bool isDescending) {
    Names names;
    SortBy(gears, [&](const Entry& a, const Entry& b) {
        // This test and the next stand before isDescending is looked at, so dummies, and gears
        // without a faction when sorting by faction, come last in both directions.
        if (a.IsDummy != b.IsDummy) return b.IsDummy;
        if (behaviour == SortBehaviour::Faction && (a.Faction < 0) != (b.Faction < 0)) return b.Faction < 0;
        const auto order = CompareKeys(a, b, behaviour);
        if (order != 0) return isDescending ? order > 0 : order < 0;
        // Names go upwards in both directions.
        return names.AreInOrder(a, b);
    });
}

void SortDeckScreenWithUniqueFirst(GearList& gears, SortBehaviour behaviour, bool isDescending) {
    SortDeckScreen(gears, behaviour, isDescending);
    std::unordered_set<ItemNames> seen;
    GearList first, others;
    // Rock, Fire, Rock, Frost becomes Rock, Fire, Frost, Rock: the first of each kind leads, and
    // both groups keep the sorted order.
    for (auto& gear : gears) (seen.insert(gear->Id()).second ? first : others).push_back(std::move(gear));
    std::ranges::move(others, std::ranges::move(first, gears.begin()).out);
}

void SortGearLevelupScreen(GearList& gears, const Ref<FactionSO>& faction) {
    // Without a faction, -2 stands for no leader; -1 would be the value of gears that have none.
    const int leading = faction ? faction->Order : -2;
    SortBy(gears, [&](const Entry& a, const Entry& b) {
        // Dummies come first here, unlike on the deck screen.
        if (a.IsDummy != b.IsDummy) return a.IsDummy;
        if ((*a.Item)->IsEquipped != (*b.Item)->IsEquipped) return (*b.Item)->IsEquipped;
        if ((a.Faction < 0) != (b.Faction < 0)) return b.Faction < 0;
        if (a.Rarity != b.Rarity) return a.Rarity < b.Rarity;
        if (a.Faction != b.Faction) {
            // The factions differ at this point, so at most one of them is the leading one, and
            // its gear goes first.
            if (a.Faction == leading || b.Faction == leading) return a.Faction == leading;
            return a.Faction < b.Faction;
        }
        return a.Power > b.Power;
    });
}

}  // namespace ombrik::GearSorting
