#pragma once

#include <string>
#include <vector>

#include "common/config/IABTest.h"
#include "platform/core/Ref.h"

namespace ombrik {

// What variant tests change in offers, prices and rewards.

class ABOfferPacks : public IRemoteConfig {
    DESCRIBED_CLASS(ABOfferPacks, IRemoteConfig)

public:
    static Ref<ABOfferPacks> GetConfig();
    void OnRead();

    bool RevampStarterPackEnabled = true;
    int StarterRevampHourDuration = 96;
    bool PyramidRankEnabled = true;
    int PyramidRankHourDuration = 96;
    int PyramidRankHourCooldown = 48;
    bool PyramidSummonEnabled = true;
    int PyramidSummonHourDuration = 96;
    int PyramidSummonHourCooldown = 48;
    std::vector<std::string> PyramidRankCalendar, PyramidSummonCalendar;
    std::string OfferOverridesJson;
};

class ABTestingIAPGemsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingIAPGemsConfig, IRemoteConfig)

public:
    std::vector<int> gemsPerChapter = {10, 10, 10};
    int gemsPerLevelAfterChapterDrops = 1;
    bool adTicketsEnabled = false;
    int startingLevelToShowDiamondOffersInPremiumShop = 10;
    float chanceOfDiamondOfferInPremiumShop = 0.4f;
};

class ABTestingChapterRewardsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingChapterRewardsConfig, IRemoteConfig)

public:
    bool chapterRewardsActive = true;
    std::vector<int> gemsPerChapter = {10, 10, 10};
    int gemsPerLevelAfterChapterDrops = 1;
};

class ABTestingMultiplyRewardRVDaily : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingMultiplyRewardRVDaily, IRemoteConfig)

public:
    bool Enable = false;
    int MaxMultiplyRewardCount = 0;
};

class ABTestingClaimAllOverhaul : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingClaimAllOverhaul, IRemoteConfig)

public:
    bool Enable = false;
    float PityIncrement = 5;
};

class ABTestingOfferRewards : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingOfferRewards, IRemoteConfig)

public:
    bool Value = false;
};

class ABTestingStarterPackPricing : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingStarterPackPricing, IRemoteConfig)

public:
    bool DefaultPricing = false, MediumPricing = false, HighPricing = false;
};

class ABTesting_SmallPackPriceChange : public IRemoteConfig {
    DESCRIBED_CLASS(ABTesting_SmallPackPriceChange, IRemoteConfig)

public:
    bool Enable = false;
};

class ABQuestConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABQuestConfig, IRemoteConfig)

public:
    std::vector<std::string> DisabledQuestIds;
};

class ABStaticQuests : public IABTest {
    DESCRIBED_CLASS(ABStaticQuests, IABTest)

public:
    bool IsEnabled() const override { return Activate; }

    bool Activate = false;
};

class ABTestingSkillTreeImprovement : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingSkillTreeImprovement, IRemoteConfig)

public:
    bool EnableUiImprovement = false, EnableLimitedRewards = false;
};

}  // namespace ombrik
