#pragma once

#include "common/IRemoteConfig.h"

namespace ombrik {

// What the fights of a run pay for the season.
class MainBattlePassRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(MainBattlePassRemoteConfig, IRemoteConfig)

public:
    int BaseWaveXP = 1;
    float StructureMultiplier = 2;
    float MiniBossMultiplier = 2;
    float FinalWaveMultiplier = 2;
    int UnlockLevel = 10;
};

}  // namespace ombrik
