/*
 * Looks up the gears that a level setup prescribes for a shop, where an empty result stands for no
 * override.
 */
#include "run/generation/FtueLevelSetupSO.h"

#include <algorithm>

#include "board/grid/ScriptableGridData.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/data/Describe.h"
#include "run/generation/ScriptableLevel.h"
#include "tutorial/FtueCinematicConfigSO.h"

namespace ombrik {

DESCRIBE(FtueLevelSetupSO::ShopOverride, ShopIndex, Gears)
DESCRIBE(FtueLevelSetupSO, ProgressionLevel, Variant, Level, Board, Cinematic, ShopOverrides,
         HideLowProductionOnFirstWave)

std::vector<Ref<ScriptableGear>> FtueLevelSetupSO::TryGetShopOverride(int shopIndex) const {
    // The first match wins. An entry without gears is passed over, so a later one for the same
    // shop can still apply.
    const auto found = std::ranges::find_if(ShopOverrides, [&](const ShopOverride& shop) {
        return shop.ShopIndex == shopIndex && !shop.Gears.empty();
    });
    return found == ShopOverrides.end() ? std::vector<Ref<ScriptableGear>>() : found->Gears;
}

}  // namespace ombrik
