/*
 * Describes the records of missions and chests, and gives the daily and weekly missions their
 * built-in rewards. Both pass their lists to a shared base, which holds the amounts and the
 * currencies.
 */
#include "common/config/MissionsAndChests.h"

#include "platform/data/Describe.h"

namespace ombrik {

// The daily and weekly records list nothing, as they differ from the base only in their default
// values.
DESCRIBE(MissionRewardsRemoteConfig, Amounts, CurrencyIds)
DESCRIBE(DailyMissionRewardsRemoteConfig)
DESCRIBE(WeeklyMissionRewardsRemoteConfig)
DESCRIBE(DailyChestConfig, Enable, UnlockChapter, UnlockLevel, SlotsDefault, SlotsMax, SlotsRefreshTimerHours,
         ChestsDropRateByRarity, ChestsUpgradeRate, DroprateMinibossgem, RewardGemRvDouble,
         RewardChestRvDouble, ChestDropCSV, ChestCheckpointWaves, ChestCheckpointRewards)
DESCRIBE(ChipDropConfig, Enable, ChipDropBaseRate, ChipDropActivationLevel, ChipDropActivationWave,
         ChipDropLimitPerLevel)
DESCRIBE(MainBattlePassRemoteConfig, BaseWaveXP, StructureMultiplier, MiniBossMultiplier, FinalWaveMultiplier,
         UnlockLevel)

DailyMissionRewardsRemoteConfig::DailyMissionRewardsRemoteConfig()
    : MissionRewardsRemoteConfig({5, 1, 15, 2, 4},
                                 {"Diamonds", "BossGem", "Diamonds", "BossGem", "MysterySummonToken"}) {}

// Amounts and currencies belong together by position, so both lists need the same length and
// order: 10 Diamonds first, 1 SpecialSummonToken last.
WeeklyMissionRewardsRemoteConfig::WeeklyMissionRewardsRemoteConfig()
    : MissionRewardsRemoteConfig({10, 2, 30, 10, 1}, {"Diamonds", "MysterySummonToken", "Diamonds",
                                                      "MysterySummonToken", "SpecialSummonToken"}) {}

}  // namespace ombrik
