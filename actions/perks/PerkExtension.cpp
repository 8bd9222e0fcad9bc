/*
 * Reads the abilities in a gear's slots straight from the saved GearData. Without a save, or for a
 * gear that isn't in it, the list is empty.
 */
#include "actions/perks/PerkExtension.h"

#include <algorithm>

#include "items/ItemService.h"
#include "items/gears/Gear.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/PerkData.h"
#include "persistence/session/NakamaManager.h"

namespace ombrik {

std::vector<GearPerk> PerkExtension::GetPerks(const Gear& gear) {
    std::vector<GearPerk> perks;
    const auto save = GetData<GearData>();
    if (!save) return perks;
    const auto owned = std::ranges::find(save->Gears, gear.Data);
    if (owned == save->Gears.end()) return perks;
    // Entries name their gear by its place in Gears: the gear at place 2 gets those with GearIndex
    // 2 that are in a slot.
    const auto index = owned - save->Gears.begin();
    for (const GearPerkSerializer& entry : save->Perks) {
        if (entry.GearIndex == index && entry.Slot >= 0)
            perks.push_back({GetItemService()->Get<GearPerkSO>(entry.Id), entry.Level});
    }
    return perks;
}

}  // namespace ombrik
