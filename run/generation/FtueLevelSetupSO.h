#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"

namespace ombrik {

class FtueCinematicConfigSO;
class ScriptableGear;
class ScriptableGridData;
class ScriptableLevel;

// One level of the campaign in a variant of ABTestingFTUELevel1Redesign. Members that content leaves out
// change nothing.
class FtueLevelSetupSO : public Asset {
    DESCRIBED_CLASS(FtueLevelSetupSO, Asset)

public:
    struct ShopOverride {
        DESCRIBED_RECORD(ShopOverride)

        int ShopIndex = 0;
        std::vector<Ref<ScriptableGear>> Gears;
    };
    // The complete offers of this shop; empty for the usual ones.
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
