#pragma once

#include "common/names/ItemNames.h"

namespace ombrik {

// What abilities are for that don't simply help the units of their gear.

// They only change prices, which no fight can show.
inline bool IsForShops(ItemNames ability) {
    return ability == ItemNames::AbilityGoodFortune || ability == ItemNames::AbilityBetterDeals;
}
// They change the production of gears, which a board has to show.
inline bool IsForBoards(ItemNames ability) {
    using enum ItemNames;
    return ability == AbilityQuickAssembly ||
           (ability >= AbilityProductionCooldownTopBottom && ability <= AbilityHealthIncreaseLeftRight);
}

}  // namespace ombrik
