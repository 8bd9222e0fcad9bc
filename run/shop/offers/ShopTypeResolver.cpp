/*
 * Looks up the shop's type by wave, from a list for the normalized level if there is one,
 * otherwise from the general list.
 */
#include "run/shop/offers/ShopTypeResolver.h"

#include <algorithm>

#include "common/config/InGameShopConfig.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"

namespace ombrik {

ShopType ShopTypeResolver::Resolve(const InGameShopConfig& config, int level, int wave) {
    const auto& overrides = config.GetLevelShopTypeOverrides();
    const auto found = overrides.find(CurrentChaptersProgression()->NormalizeLevelIndex(level));
    const auto& types = found == overrides.end() ? config.GetShopTypeByWave() : found->second;
    if (types.empty()) return ShopType::REGULAR;
    // Later waves repeat the last entry: with 3 types, wave 7 gives types[2]. The check for an
    // empty list must come first, since clamp needs an upper bound of at least 0.
    return types[static_cast<std::size_t>(std::clamp(wave, 0, static_cast<int>(types.size()) - 1))];
}

}  // namespace ombrik
