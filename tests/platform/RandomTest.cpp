/*
 * Checks that a seeded generator gives fixed draws, spreads them evenly, accepts bounds without
 * any room and can be scripted.
 */
#include "platform/data/Random.h"

#include <gtest/gtest.h>

#include <array>
#include <limits>

namespace ombrik {
namespace {

TEST(RandomTest, ASeedGivesTheSameDrawsEverywhere) {
    Random random(42);
    // These numbers follow from the seed and from the calls before them. Another algorithm, or
    // another number of draws in a call, would change them.
    EXPECT_EQ(random.Int(0, 1000), 741);
    EXPECT_EQ(random.Int(-5, 5), -4);
    EXPECT_FLOAT_EQ(random.Float(0, 1), 0.27860114f);
    EXPECT_DOUBLE_EQ(random.Double(), 0.34419071652363753);
    random.Seed(42);
    EXPECT_EQ(random.Int(0, 1000), 741);
}

TEST(RandomTest, DrawsFillTheirRangeEvenly) {
    Random random(1);
    std::array<int, 4> counts{};
    // The upper bound is left out, so the draws are 10 to 13. A draw outside them would make at()
    // throw.
    for (int i = 0; i < 4000; ++i) ++counts.at(random.Int(10, 14) - 10);
    // Chance alone strays by about 27 from 1000, so 120 leaves ample room.
    for (const int count : counts) EXPECT_NEAR(count, 1000, 120);
    float least = 9, most = 0;
    for (int i = 0; i < 4000; ++i) {
        const float value = random.Float(2, 3);
        least = std::min(least, value);
        most = std::max(most, value);
        EXPECT_LE(random.InUnitCircle().Length(), 1);
    }
    EXPECT_GE(least, 2);
    EXPECT_LT(least, 2.01f);
    // Rounding to float may reach the upper bound itself, so 3 is allowed.
    EXPECT_LE(most, 3);
    EXPECT_GT(most, 2.99f);
}

TEST(RandomTest, AnyBoundsGiveADraw) {
    Random random(1);
    EXPECT_EQ(random.Int(3, 3), 3);
    EXPECT_EQ(random.Below(0), 0);
    EXPECT_EQ(random.Float(0.1f, 0.1f), 0.1f);
    bool hasNegative = false, hasPositive = false;
    for (int i = 0; i < 50; ++i) {
        // The distance between these bounds doesn't fit into an int.
        const int value = random.Int(std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
        (value < 0 ? hasNegative : hasPositive) = true;
    }
    EXPECT_TRUE(hasNegative && hasPositive);
}

TEST(RandomTest, TestsCanScriptTheDraws) {
    Random random(42);
    random.Script({7, 0.25, 1, 0, 0.5});
    EXPECT_EQ(random.Int(0, 10), 7);
    EXPECT_EQ(random.Double(), 0.25);
    EXPECT_EQ(random.Float(0, 1), 1);
    // A point takes two scripted numbers, x and then y.
    EXPECT_EQ(random.InUnitCircle(), (Vec2{0, 0.5f}));
    // The script is used up, so the generator goes on. It gives the first draw of seed 42, which
    // shows that scripted draws didn't move it.
    EXPECT_EQ(random.Int(0, 1000), 741);
}

}  // namespace
}  // namespace ombrik
