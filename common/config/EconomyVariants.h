#pragma once

#include "common/config/IABTest.h"

namespace ombrik {

// What variant tests change in offers, prices and rewards.

class ABTestingMultiplyRewardRVDaily : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingMultiplyRewardRVDaily, IRemoteConfig)

public:
    bool Enable = false;
    int MaxMultiplyRewardCount = 0;
};

class ABTestingSkillTreeImprovement : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingSkillTreeImprovement, IRemoteConfig)

public:
    bool EnableUiImprovement = false, EnableLimitedRewards = false;
};

}  // namespace ombrik
