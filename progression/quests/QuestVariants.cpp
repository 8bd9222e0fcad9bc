/*
 * Registers the configs of quest rewards and variants, and gives the daily and weekly missions
 * their default rewards.
 */
#include "progression/quests/QuestVariants.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(MissionRewardsRemoteConfig, Amounts, CurrencyIds)
DESCRIBE(DailyMissionRewardsRemoteConfig)
DESCRIBE(WeeklyMissionRewardsRemoteConfig)
DESCRIBE(ABQuestConfig, DisabledQuestIds)
DESCRIBE(ABStaticQuests, Activate)

DailyMissionRewardsRemoteConfig::DailyMissionRewardsRemoteConfig()
    : MissionRewardsRemoteConfig({5, 1, 15, 2, 4},
                                 {"Diamonds", "BossGem", "Diamonds", "BossGem", "MysterySummonToken"}) {}

// Amounts and CurrencyIds are read side by side: the third step pays 30 Diamonds. Both lists need
// the same length, here five.
WeeklyMissionRewardsRemoteConfig::WeeklyMissionRewardsRemoteConfig()
    : MissionRewardsRemoteConfig({10, 2, 30, 10, 1}, {"Diamonds", "MysterySummonToken", "Diamonds",
                                                      "MysterySummonToken", "SpecialSummonToken"}) {}

}  // namespace ombrik
