/*
 * Describes the remote settings of the daily chests and the boss gem drops, and checks those of
 * the chests once they are read. OnRead itself corrects nothing: it reports a bad value and leaves
 * it in place.
 */
#include "progression/chests/ChestConfigs.h"

#include <algorithm>

#include "common/config/Nonsense.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(DailyChestConfig, Enable, UnlockChapter, UnlockLevel, SlotsDefault, SlotsMax, SlotsRefreshTimerHours,
         ChestsDropRateByRarity, ChestsUpgradeRate, DroprateMinibossgem, RewardGemRvDouble,
         RewardChestRvDouble, ChestDropCSV, ChestCheckpointWaves, ChestCheckpointRewards)
DESCRIBE(ChipDropConfig, Enable, ChipDropBaseRate, ChipDropActivationLevel, ChipDropActivationWave,
         ChipDropLimitPerLevel)

void DailyChestConfig::OnRead() {
    if (SlotsRefreshTimerHours < 1)
        LogNonsense(*this, "SlotsRefreshTimerHours", "the shortest period is an hour");
    if (SlotsDefault < 1) LogNonsense(*this, "SlotsDefault", "without slots there are no chests");
    // Equal neighbours pass: {4, 4, 8} is accepted, {8, 4, 12} is reported.
    if (!std::ranges::is_sorted(ChestCheckpointWaves))
        LogNonsense(*this, "ChestCheckpointWaves", "they don't ascend");
    // Surplus rewards pass without a message.
    if (ChestCheckpointWaves.size() > ChestCheckpointRewards.size())
        LogNonsense(*this, "ChestCheckpointRewards", "there are fewer than waves");
}

}  // namespace ombrik
