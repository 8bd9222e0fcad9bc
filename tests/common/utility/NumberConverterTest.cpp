/*
 * Compares the short texts that NumberConverter makes of amounts, given as numbers or as strings
 * of digits, with and without trailing zeros.
 */
#include "common/utility/NumberConverter.h"

#include <gtest/gtest.h>

namespace ombrik {
namespace {

TEST(NumberConverterTest, ShortensAmounts) {
    // Digits are cut off, not rounded: 12345 gives 12.34K. Asking for 3 decimals still gives two.
    const struct {
        double Value;
        int Decimals;
        std::string Expected, WithoutZeros;
    } cases[] = {{0, 2, "0", "0"},
                 {999, 2, "999", "999"},
                 {1000, 2, "1.00K", "1K"},
                 {1500, 2, "1.50K", "1.5K"},
                 {1050, 2, "1.05K", "1.05K"},
                 {1234.9, 2, "1.23K", "1.23K"},
                 {1234, 3, "1.23K", "1.23K"},
                 {12345, 2, "12.34K", "12.34K"},
                 {12345, 0, "12K", "12K"},
                 {1234567, 2, "1.23M", "1.23M"},
                 {1e9, 2, "1.00B", "1B"},
                 {1e15, 2, "1.00Q", "1Q"}};
    for (const auto& [value, decimals, expected, withoutZeros] : cases) {
        EXPECT_EQ(NumberConverter::ReturnIdleMoneyString(value, decimals), expected);
        EXPECT_EQ(NumberConverter::ReturnIdleMoneyString(value, decimals, "$", true), "$" + withoutZeros);
    }
    // These 27 digits are 123.45 times 10 to the 24th, written as a string because a double can't
    // hold every such number exactly.
    EXPECT_EQ(NumberConverter::ReturnIdleMoneyString("12345" + std::string(22, '0'), 2), "123.45C");
    EXPECT_EQ(NumberConverter::ReturnIdleMoneyString(std::string(79, '1'), 0), "1X");

    EXPECT_EQ(NumberConverter::ReturnDamageString(2.5), "2");
    // Damage stays unshortened here where money would already have a suffix.
    EXPECT_EQ(NumberConverter::ReturnDamageString(999999), "999999");
    EXPECT_EQ(NumberConverter::ReturnDamageString(1234567), "1M");
}

}  // namespace
}  // namespace ombrik
