#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"

namespace ombrik {

class FtueCinematicConfigSO;
class ScriptableGear;
class ScriptableGridData;
class ScriptableLevel;

// One level of the campaign as a variant of ABTestingFTUELevel1Redesign plays it. What is left out stays as
// always.
class FtueLevelSetupSO : public Asset {
    DESCRIBED_CLASS(FtueLevelSetupSO, Asset)

public:
    struct ShopOverride {
        DESCRIBED_RECORD(ShopOverride)

        int ShopIndex = 0;
        std::vector<Ref<ScriptableGear>> Gears;
    };
    // All that this shop offers; empty for the usual gears.
    std::vector<Ref<ScriptableGear>> TryGetShopOverride(int shopIndex) const;

    int ProgressionLevel = 0;
    std::string Variant;
    Ref<ScriptableLevel> Level;
    Ref<ScriptableGridData> Board;
    Ref<FtueCinematicConfigSO> Cinematic;
    std::vector<ShopOverride> ShopOverrides;
    bool HideLowProductionOnFirstWave = false;
};

}  // namespace ombrik
