/*
 * Builds a lookup from faction name to faction asset out of one settings asset when the service is
 * constructed, and answers queries from it. Buffs are not stored here: they are asked from the
 * mode's callback at each call.
 */
#include "items/definitions/FactionService.h"

#include "platform/content/Assets.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(FactionServiceSettings, _factions)
DESCRIBE(FactionService)

FactionService::FactionService() {
    for (const auto& faction : Assets::Load<FactionServiceSettings>("balancing/Factions")->Factions()) {
        // try_emplace leaves an existing entry alone and reports false, so a duplicate ID stops
        // construction instead of hiding a faction.
        if (!_factionItem.try_emplace(faction->ID, faction).second)
            throw InvalidArgumentError("There are two factions " + NameOf(faction->ID) + ".");
    }
}

Ref<FactionSO> FactionService::GetFactionSo(FactionName name) const {
    const auto found = _factionItem.find(name);
    if (found == _factionItem.end()) throw NotFoundError("There is no faction " + NameOf(name) + ".");
    return found->second;
}

bool FactionService::FactionBuffed(const Ref<FactionSO>& faction) const {
    // A null faction counts as not buffed.
    return faction && !Modifiers(faction->ID).empty();
}

}  // namespace ombrik
