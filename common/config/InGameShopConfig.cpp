/*
 * Prepares the shop's settings for use. OnRead parses the shop types by wave and by level, while
 * the getters work out rates and chances from the plain lists at each call.
 */
#include "common/config/InGameShopConfig.h"

#include "common/config/JsonText.h"
#include "common/config/Tables.h"

namespace ombrik {

DESCRIBE(LevelShopTypeOverride, Levels, Values)
DESCRIBE(InGameShopConfig, CoreRates, OnlyCoreRates, ProducerRates, PreMergeChancePerSlotByWave,
         PreMergeSurchargeByTier, EnableShopTypeSystem, ShopTypeByWaveJson, LevelShopTypeOverridesJson,
         PaidSlotBaseDiamondPrice, PaidSlotDiamondPriceIncrement, PaidSlotShowcaseGears,
         PaidSlotShowcasePurchaseCap, SellingFactor)

void InGameShopConfig::OnRead() {
    ReadJsonText(*this, ShopTypeByWaveJson, _shopTypes);
    // Keeps the list from being empty, since its last entry has to serve all later waves.
    if (_shopTypes.empty()) _shopTypes = {ShopType::REGULAR};
    std::vector<LevelShopTypeOverride> overrides;
    ReadJsonText(*this, LevelShopTypeOverridesJson, overrides);
    for (const auto& entry : overrides) {
        // One entry can cover several levels; a later entry for the same level replaces the
        // earlier one.
        for (const int level : entry.Levels) _overrides[level] = entry.Values;
    }
}

// Pairs weights with amounts of core gears. The defaults give 85 for two, 15 for one and 0 for
// none or three; a missing rate counts as 0.
std::vector<CoreGearQuantityRate> InGameShopConfig::GetCoreQuantityRates() const {
    const auto rate = [&](std::size_t index) { return index < CoreRates.size() ? CoreRates[index] : 0; };
    return {{rate(0), 2}, {rate(1), 1}, {rate(2), 0}, {OnlyCoreRates, 3}};
}

float InGameShopConfig::GetPreMergeChance(int waveIndex) const {
    return EntryAt(PreMergeChancePerSlotByWave, waveIndex);
}

float InGameShopConfig::GetPreMergeSurcharge(int mergeTier) const {
    // The list starts at tier 2: tier 4 reads index 2, and tiers below 2 read index 0.
    return EntryAt(PreMergeSurchargeByTier, std::max(mergeTier, 2) - 2);
}

}  // namespace ombrik
