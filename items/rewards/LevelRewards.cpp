/*
 * Builds the default tables of what a level gives and looks up the amount for a level. Coins come
 * from a few given points, tokens and cards from tables of ones and zeros. The constructors pass
 * item, table and end rule to LevelRewardTable, whose GetRewardAmount does the lookup. Lost levels
 * have a separate table with the part that is paid out.
 */
#include "items/rewards/LevelRewards.h"

#include "common/config/Tables.h"
#include "common/names/ItemNames.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LevelRewardTable, Values)
DESCRIBE(BlueCoinsLevelWinningRewards)
DESCRIBE(GreenCoinsLevelWinningRewards)
DESCRIBE(MysteryTokenLevelWinningRewards, PityRewardDropRate)
DESCRIBE(SpecialTokenLevelWinningRewards)
DESCRIBE(CommonDummyLevelWinningRewards)
DESCRIBE(UncommonDummyLevelWinningRewards)
DESCRIBE(CommonGxpLevelWinningRewards)
DESCRIBE(UncommonGxpLevelWinningRewards)
DESCRIBE(LosingPayoutRatioPerLevel, Values)

namespace {

// Levels count from 0, so the last one is 677, which is also the last point of the tables written
// as text below.
constexpr int Levels = 678;

// A table with 1 at `count` levels: at the given ones first, the others spread evenly over the rest.
std::vector<int> OnesAt(std::vector<int> first, int count) {
    std::vector<int> table(Levels);
    for (const int level : first) table[level] = 1;
    // `first` must be in ascending order and not empty, because the spread starts after its last
    // entry. For the common cards 35 - 5 = 30 ones are left for the levels after 78.
    const int more = count - static_cast<int>(first.size());
    // Multiplying before dividing keeps the steps even up to the last level: 78 + 599 * 1 / 30 =
    // 97 comes first and 78 + 599 * 30 / 30 = 677 last. A fixed step of 599 / 30 = 19 would end at
    // 648.
    for (int i = 1; i <= more; ++i) table[first.back() + (Levels - 1 - first.back()) * i / more] = 1;
    return table;
}

// Used for the dummies and for the GXP cards, so both sets come at the same levels, whichever of
// them RewardProvider loads.
std::vector<int> CommonCards() { return OnesAt({9, 20, 30, 48, 78}, 35); }
std::vector<int> UncommonCards() { return OnesAt({16, 63, 88, 134, 150}, 20); }

}  // namespace

int LevelRewardTable::GetRewardAmount(int level) const {
    const int length = static_cast<int>(Values.size());
    // Levels inside the table are read as they are. The check of the length keeps an empty table
    // out of the cycle.
    if (_end == End::Cycle && level >= length && length > 0)
        level = GetFinalValueFromCycle(level, length, LEVEL_HARD_CURRENCY_REWARDS_CYCLE);
    return EntryAt(Values, level);
}

BlueCoinsLevelWinningRewards::BlueCoinsLevelWinningRewards()
    : LevelRewardTable(ItemNames::BlueCoins,
                       TableThrough("0:2000 1:2350 2:2700 3:2950 4:3200 5:3400 6:3600 7:3750 8:3900 9:4050 "
                                    "10:4200 11:4300 100:7800 300:10000 677:11800"),
                       End::LastEntry) {}
GreenCoinsLevelWinningRewards::GreenCoinsLevelWinningRewards()
    : LevelRewardTable(
          ItemNames::GreenCoins,
          TableThrough("0:10 4:10 5:15 6:15 7:20 8:20 9:25 10:35 11:40 100:2250 300:9900 677:25200"),
          End::LastEntry) {}
MysteryTokenLevelWinningRewards::MysteryTokenLevelWinningRewards()
    : LevelRewardTable(ItemNames::MysterySummonToken, OnesAt({5, 11, 28, 33, 43, 58}, 51)) {}
// All zeros: by default no level gives this token, and the provider passes over amounts of 0.
SpecialTokenLevelWinningRewards::SpecialTokenLevelWinningRewards()
    : LevelRewardTable(ItemNames::SpecialSummonToken, std::vector<int>(Levels)) {}
CommonDummyLevelWinningRewards::CommonDummyLevelWinningRewards()
    : LevelRewardTable(ItemNames::GearRandomDummyCommon, CommonCards()) {}
UncommonDummyLevelWinningRewards::UncommonDummyLevelWinningRewards()
    : LevelRewardTable(ItemNames::GearRandomDummyUncommon, UncommonCards()) {}
CommonGxpLevelWinningRewards::CommonGxpLevelWinningRewards()
    : LevelRewardTable(ItemNames::GxpCardCommon, CommonCards()) {}
UncommonGxpLevelWinningRewards::UncommonGxpLevelWinningRewards()
    : LevelRewardTable(ItemNames::GxpCardUncommon, UncommonCards()) {}

LosingPayoutRatioPerLevel::LosingPayoutRatioPerLevel()
    : Values(TableThrough<double>("0:0.25 2:0.25 3:0.24 62:0.24 63:0.23 677:0.23")) {}

double LosingPayoutRatioPerLevel::GetRatio(int level) const {
    // Without a table a lost level pays its full rewards.
    return Values.empty() ? 1 : EntryAt(Values, level);
}

}  // namespace ombrik
