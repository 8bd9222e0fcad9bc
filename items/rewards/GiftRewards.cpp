/*
 * Derives the default amounts of the daily chests from the default amounts for winning the same
 * level.
 */
#include "items/rewards/GiftRewards.h"

#include "common/config/Tables.h"
#include "items/rewards/LevelRewards.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BlueCoinsDailyChestRewards, Values)
DESCRIBE(GreenCoinsDailyChestRewards, Values)
DESCRIBE(GemsEliteEnnemiesRewards, Value)
DESCRIBE(MysteryTokenEliteEnnemiesRewards, Value)
DESCRIBE(GemsFreebies, Value)
DESCRIBE(BlueCoinsFreebies, Value)
DESCRIBE(GreenCoinsFreebies, Value)

namespace {

// A third of the rewards for winning that level.
std::vector<int> ThirdOf(std::vector<int> rewards) {
    // Whole-number division drops the remainder: 2000 becomes 666, and an amount below 3 becomes
    // 0.
    for (int& amount : rewards) amount /= 3;
    return rewards;
}

}  // namespace

// The level record is built anew here, so the chest starts from that record's built-in defaults;
// remote values for winning a level don't change these amounts.
BlueCoinsDailyChestRewards::BlueCoinsDailyChestRewards()
    : Values(ThirdOf(BlueCoinsLevelWinningRewards().Values)) {}
GreenCoinsDailyChestRewards::GreenCoinsDailyChestRewards()
    : Values(ThirdOf(GreenCoinsLevelWinningRewards().Values)) {}
int BlueCoinsDailyChestRewards::GetAmount(int level) const { return EntryAt(Values, level); }
int GreenCoinsDailyChestRewards::GetAmount(int level) const { return EntryAt(Values, level); }

}  // namespace ombrik
