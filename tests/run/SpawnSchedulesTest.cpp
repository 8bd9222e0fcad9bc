/*
 * Checks over fifty seeds that a pattern of special levels keeps its forced levels, its spacing
 * and its rough count.
 */
#include "run/generation/SpawnSchedules.h"

#include <gmock/gmock.h>

#include <algorithm>

namespace ombrik {
namespace {

TEST(SpawnSchedulesTest, ForcedLevelsStandAloneAndTheOthersAreSpread) {
    for (int seed = 0; seed < 50; ++seed) {
        const SpecialLevels levels{.First = 6, .PerFifty = 20, .Forced = {6, 10, 15, 99}};
        const auto pattern = levels.Pattern(seed);
        ASSERT_EQ(pattern.size(), 50u);
        // An index is the level minus First, so levels 6, 10 and 15 land on 0, 4 and 9, while 99
        // lies beyond the fifty entries.
        for (const int forced : {0, 4, 9}) EXPECT_TRUE(pattern[forced]);
        for (const int neighbour : {1, 3, 5, 8, 10}) EXPECT_FALSE(pattern[neighbour]);
        EXPECT_NEAR(std::ranges::count(pattern, true), 20, 6);
        EXPECT_EQ(levels.Pattern(seed), pattern);
        EXPECT_LE(std::ranges::count(SpecialLevels{.PerFifty = 10}.Pattern(seed), true), 10);
    }
    EXPECT_EQ(std::ranges::count(SpecialLevels{.First = 8, .Forced = {6, 10}}.Pattern(1), true), 1);
}

}  // namespace
}  // namespace ombrik
