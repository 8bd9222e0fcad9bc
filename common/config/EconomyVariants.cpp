#include "common/config/EconomyVariants.h"

#include "common/config/Nonsense.h"
#include "framework/RemoteConfigService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(IABTest)
DESCRIBE(ABOfferPacks, RevampStarterPackEnabled, StarterRevampHourDuration, PyramidRankEnabled,
         PyramidRankHourDuration, PyramidRankHourCooldown, PyramidSummonEnabled, PyramidSummonHourDuration,
         PyramidSummonHourCooldown, PyramidRankCalendar, PyramidSummonCalendar, OfferOverridesJson)
DESCRIBE(ABTestingIAPGemsConfig, gemsPerChapter, gemsPerLevelAfterChapterDrops, adTicketsEnabled,
         startingLevelToShowDiamondOffersInPremiumShop, chanceOfDiamondOfferInPremiumShop)
DESCRIBE(ABTestingChapterRewardsConfig, chapterRewardsActive, gemsPerChapter, gemsPerLevelAfterChapterDrops)
DESCRIBE(ABTestingMultiplyRewardRVDaily, Enable, MaxMultiplyRewardCount)
DESCRIBE(ABTestingClaimAllOverhaul, Enable, PityIncrement)
DESCRIBE(ABTestingOfferRewards, Value)
DESCRIBE(ABTestingStarterPackPricing, DefaultPricing, MediumPricing, HighPricing)
DESCRIBE(ABTesting_SmallPackPriceChange, Enable)
DESCRIBE(ABQuestConfig, DisabledQuestIds)
DESCRIBE(ABStaticQuests, Activate)
DESCRIBE(ABTestingSkillTreeImprovement, EnableUiImprovement, EnableLimitedRewards)

Ref<ABOfferPacks> ABOfferPacks::GetConfig() { return GetRemoteConfiguration<ABOfferPacks>(); }

void ABOfferPacks::OnRead() {
    CheckDays(*this, "PyramidRankCalendar", PyramidRankCalendar);
    CheckDays(*this, "PyramidSummonCalendar", PyramidSummonCalendar);
}

}  // namespace ombrik
