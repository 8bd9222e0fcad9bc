#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "common/names/ShopType.h"

namespace ombrik {

struct CoreGearQuantityRate {
    float Weight = 0;
    int Amount = 0;
};

struct LevelShopTypeOverride {
    DESCRIBED_RECORD(LevelShopTypeOverride)
    std::vector<int> Levels;
    std::vector<ShopType> Values;  // by wave
};

// What the shop between two fights offers, and at what price.
class InGameShopConfig : public IRemoteConfig {
    DESCRIBED_CLASS(InGameShopConfig, IRemoteConfig)

public:
    // How likely it is that so many of the offered gears come from the core.
    std::vector<CoreGearQuantityRate> GetCoreQuantityRates() const;
    float GetPreMergeChance(int waveIndex) const;
    float GetPreMergeSurcharge(int mergeTier) const;
    // The last entry holds for all later waves.
    const std::vector<ShopType>& GetShopTypeByWave() const { return _shopTypes; }
    const std::map<int, std::vector<ShopType>>& GetLevelShopTypeOverrides() const { return _overrides; }
    void OnRead();

    std::vector<float> CoreRates = {85, 15, 0, 0};  // for 2, 1 and 0 core gears
    float OnlyCoreRates = 0;
    float ProducerRates = 80;
    std::vector<float> PreMergeChancePerSlotByWave = {0,     0,     0,    0.05f, 0.1f,  0.1f,
                                                      0.15f, 0.15f, 0.2f, 0.2f,  0.25f, 0.25f};
    std::vector<float> PreMergeSurchargeByTier = {0, 0};  // from tier 2 on
    bool EnableShopTypeSystem = false;
    std::string ShopTypeByWaveJson, LevelShopTypeOverridesJson;
    int PaidSlotBaseDiamondPrice = 10;
    int PaidSlotDiamondPriceIncrement = 5;
    std::vector<std::string> PaidSlotShowcaseGears;
    int PaidSlotShowcasePurchaseCap = 1;
    float SellingFactor = 0.5f;

private:
    std::vector<ShopType> _shopTypes = {ShopType::REGULAR};
    std::map<int, std::vector<ShopType>> _overrides;
};

}  // namespace ombrik
