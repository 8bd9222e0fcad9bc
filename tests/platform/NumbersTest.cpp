/*
 * Pins down the edge cases of rounding, conversion, wrapping arithmetic and the way between
 * numbers and text. Tables of cases name the failing value in the message where a bare mismatch
 * would not tell it.
 */
#include "platform/data/Numbers.h"

#include <gtest/gtest.h>

namespace ombrik {
namespace {

constexpr double Infinity = std::numeric_limits<double>::infinity();
constexpr int Least = std::numeric_limits<int>::min(), Most = std::numeric_limits<int>::max();

TEST(NumbersTest, HalvesGoToTheEvenNeighbour) {
    EXPECT_EQ(Round(2.5), 2);
    EXPECT_EQ(Round(3.5), 4);
    EXPECT_EQ(Round(-2.5), -2);
    // 0.125 and 0.375 are exact in binary, so these are true halves: 12.5 goes to 12 and 37.5 to
    // 38.
    EXPECT_EQ(Round(0.125, 2), 0.12);
    EXPECT_EQ(Round(0.375, 2), 0.38);
    EXPECT_EQ(Round(1e300, 3), 1e300);
}

TEST(NumbersTest, ConversionsSaturate) {
    struct Case {
        double Value;
        int Result;
    };
    for (const Case& c :
         {Case{2.9, 2}, Case{-2.9, -2}, Case{3e9, Most}, Case{-3e9, Least}, Case{Infinity, Most},
          Case{-Infinity, Least}, Case{std::nan(""), 0}, Case{2147483646.5, Most - 1}}) {
        EXPECT_EQ(ToInt(c.Value), c.Result) << c.Value;
    }
    EXPECT_EQ(ToInt64(1e19), std::numeric_limits<std::int64_t>::max());
    EXPECT_EQ(Saturate<std::uint8_t>(-1), 0);
    // Rounds to 2147483648, one more than an int holds, and is therefore held at the limit.
    EXPECT_EQ(RoundToInt(2147483647.5), Most);
    EXPECT_EQ(FloorToInt(-0.5), -1);
}

TEST(NumbersTest, WholeNumbersWrapRound) {
    EXPECT_EQ(WrappingAdd(Most, 1), Least);
    EXPECT_EQ(WrappingSubtract(Least, 1), Most);
    // The product is 2^32 + 65536, of which the lower 32 bits remain.
    EXPECT_EQ(WrappingMultiply(65536, 65537), 65536);
    EXPECT_EQ(WrappingMultiply(std::int64_t{1} << 62, 4), 0);
}

TEST(NumbersTest, TheirTextIsShortAndExact) {
    struct Case {
        double Value;
        const char* Text;
    };
    for (const Case& c : {Case{0, "0"}, Case{-0.0, "0"}, Case{0.1, "0.1"}, Case{-1234.5, "-1234.5"},
                          Case{100, "100"}, Case{1e14, "100000000000000"}, Case{1e15, "1E+15"},
                          Case{1.2345678901234568e17, "1.2345678901234568E+17"}, Case{0.0001, "0.0001"},
                          Case{0.00001, "1E-05"}, Case{5e-324, "5E-324"}, Case{-Infinity, "-Infinity"},
                          Case{std::nan(""), "NaN"}}) {
        EXPECT_EQ(NumberToText(c.Value), c.Text);
    }
    // Floats need their own shortest form: widened to double, this value would take many more
    // digits.
    EXPECT_EQ(NumberToText(0.1f), "0.1");
    EXPECT_EQ(NumberToText(16777216.0f), "16777216");
    EXPECT_EQ(NumberToText(1e8f), "1E+08");
}

TEST(NumbersTest, OnlyWholeTextsAreNumbers) {
    EXPECT_EQ(ParseInt(" +0042\n"), 42);
    EXPECT_EQ(ParseInt("-2147483648"), Least);
    EXPECT_EQ(ParseInt64("9223372036854775807"), std::numeric_limits<std::int64_t>::max());
    EXPECT_EQ(ParseDouble("-1.5E3"), -1500);
    EXPECT_EQ(ParseDouble(".5"), 0.5);
    // These fail for both kinds of number; texts that are wrong just for an int follow below.
    for (const char* wrong : {"", " ", "+", "+-1", "1 2", "12a", "0x10", "1,5", "inf", "nan", "1e999"}) {
        EXPECT_FALSE(ParseInt(wrong)) << wrong;
        EXPECT_FALSE(ParseDouble(wrong)) << wrong;
    }
    EXPECT_FALSE(ParseInt("2147483648"));
    EXPECT_FALSE(ParseInt("1.0"));
}

}  // namespace
}  // namespace ombrik
