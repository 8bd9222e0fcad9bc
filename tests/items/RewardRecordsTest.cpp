/*
 * Checks how reward tables answer for a level or chapter: by its own entry, by an entry further
 * back once the table has ended, or with 0 when a gear cannot be named.
 */
#include <gmock/gmock.h>

#include "common/names/ItemNames.h"
#include "items/rewards/ChapterRewards.h"
#include "items/rewards/LevelRewards.h"
#include "platform/core/Log.h"

namespace ombrik {

namespace {

TEST(RewardRecordsTest, PastTheEndOfATableTheLastLevelsGoRoundOrTheLastOneHolds) {
    const BlueCoinsLevelWinningRewards blueCoins;
    EXPECT_EQ(blueCoins.GetRewardAmount(5), 3400);
    EXPECT_EQ(blueCoins.GetRewardAmount(10000), 11800);
    MysteryTokenLevelWinningRewards tokens;
    EXPECT_EQ(std::ranges::count(tokens.Values, 1), 51);
    tokens.Values[558] = 7;
    EXPECT_EQ(tokens.GetRewardAmount(678), 7);
    const RankUpCharmChapterRewards charms;
    EXPECT_EQ(charms.Values.size(), 42);
    // Index 42 is just past the 42 values, so the lookup goes back seven places to index 35.
    EXPECT_EQ(charms.GetRewardAmount(42), charms.Values[35]);
    EXPECT_EQ(charms.GetRewardAmount(48), 115);
    EXPECT_EQ(GetFinalValueFromCycle(5, 3, 7), 2);
    EXPECT_EQ(LosingPayoutRatioPerLevel().GetRatio(62), 0.24);
}

TEST(RewardRecordsTest, AChapterGivesAGearOfAKnownNameOnly) {
    GearLevelWinningRewards gears;
    gears.Levels = {3, 5, 7, 6};
    gears.GearNames = {"GearCannon", "Gearcannon", "MiniGear"};
    LogCapture log;
    EXPECT_EQ(gears.GetGearForLevel(3), ItemNames::GearCannon);
    // Level 4 is not listed and level 6 has no name at its index 3; both give 0 silently, while a
    // name that matches no gear also logs a warning.
    EXPECT_EQ(gears.GetRewardAmount(4) + gears.GetRewardAmount(6), 0);
    EXPECT_TRUE(log.Entries().empty());
    EXPECT_EQ(gears.GetRewardAmount(5), 0);
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "'Gearcannon' for level 5"));
    EXPECT_EQ(gears.GetRewardAmount(7), 0);
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "'MiniGear' for level 7"));
}

}  // namespace

}  // namespace ombrik
