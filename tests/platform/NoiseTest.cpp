/*
 * Walks along several rows of the noise in steps of 0.01, from -50 to 50, and checks its range,
 * its mean and the difference between neighbouring values.
 */
#include "platform/data/Noise.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace ombrik {
namespace {

TEST(NoiseTest, GoesUpAndDownWithoutJumps) {
    for (const float row : {0.0f, -7.0f, 1234.0f, 0.3f}) {
        // The extremes start at the opposite ends, so the first value replaces them.
        float lowest = 1, highest = 0, sum = 0, before = PerlinNoise(row, -50);
        constexpr int steps = 10000;
        for (int i = 0; i < steps; ++i) {
            const float value = PerlinNoise(row, -50 + 0.01f * float(i));
            EXPECT_LT(std::abs(value - before), 0.03f);
            before = value;
            sum += value;
            lowest = std::min(lowest, value);
            highest = std::max(highest, value);
        }
        EXPECT_TRUE(lowest >= 0 && lowest < 0.3f && highest > 0.7f && highest <= 1);
        EXPECT_NEAR(sum / steps, 0.5f, 0.05f);
    }
}

}  // namespace
}  // namespace ombrik
