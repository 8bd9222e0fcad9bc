/*
 * Pins down the text that Format makes from a pattern and its arguments. Placeholders pick
 * arguments by index, so one can appear twice, and what follows the colon is read according to the
 * argument's type. Number patterns are checked from a table of doubles, followed by integers and
 * floats, whose digits must not suffer from a detour through double. A malformed pattern has to
 * end in a FormatError that the caller can catch.
 */
#include "platform/data/Format.h"

#include <gtest/gtest.h>

#include "platform/core/Error.h"
#include "platform/data/DateTime.h"

namespace ombrik {
namespace {

TEST(FormatTest, ShowsValuesOfAnyKind) {
    const std::string name = "Ada";
    EXPECT_EQ(Format("{0} {1} {2} {3} {4} {0}", name, -3, 0.5f, true, DayOfWeek::Friday),
              "Ada -3 0.5 True Friday Ada");
    // Doubled braces stand for single ones, so three in a row are a literal brace and the start of
    // a placeholder. The number is the largest of 64 bits; as a double it would end in 616.
    EXPECT_EQ(Format("{{{0}}} 100%", std::uint64_t{18446744073709551615u}), "{18446744073709551615} 100%");
    EXPECT_EQ(Format("{0:yyyy-MM-dd}|{0}|{1}", DateTime(2024, 5, 1), TimeSpan::FromSeconds(90)),
              "2024-05-01|05/01/2024 00:00:00|00:01:30");
    // 26.5 hours are 1 day, 2 hours and 30 minutes: "hh" shows the 2 left over beside the day, not
    // 26. A custom pattern doesn't show the sign of a negative span.
    EXPECT_EQ(Format("{0:hh\\:mm\\:ss}|{0:d'd' h'h'}|{1:m:ss.ff}", TimeSpan::FromHours(26.5),
                     TimeSpan::FromSeconds(-65.25)),
              "02:30:00|1d 2h|1:05.25");
    EXPECT_EQ(Format("plain"), "plain");
}

TEST(FormatTest, WritesNumbersAsAsked) {
    struct Case {
        const char* Format;
        double Value;
        const char* Text;
    };
    // "0" is a digit that is filled up, "#" one that appears only when needed. Sections after ";"
    // serve negative numbers and zero. The sign is settled after rounding: -0.001 becomes 0.00
    // without a minus, and takes the first section of "+0.00;-0.00".
    for (const Case& c : {
             Case{"{0:00}", 5, "05"},
             Case{"{0:00}", 123, "123"},
             Case{"{0:00}", -5, "-05"},
             Case{"{0:0.00}", 1234.5, "1234.50"},
             Case{"{0:0.00}", 0.996, "1.00"},
             Case{"{0:0.00}", -0.001, "0.00"},
             Case{"{0:0.0}", 0.45, "0.5"},
             Case{"{0:0.##}", 3, "3"},
             Case{"{0:0.##}", 3.456, "3.46"},
             Case{"{0:#.##}", 0.5, ".5"},
             Case{"{0:#}", 0, ""},
             Case{"{0:F4}", 2.0 / 3, "0.6667"},
             Case{"{0:F0}", 9.5, "10"},
             Case{"{0:N0}", 1234567.8, "1,234,568"},
             Case{"{0:N0}", 999, "999"},
             Case{"{0:N2}", -1000, "-1,000.00"},
             Case{"{0:#,##0}", 0, "0"},
             Case{"{0:#,##0}", 1e15, "1,000,000,000,000,000"},
             Case{"{0:#,##0}", 12345678, "12,345,678"},
             Case{"{0:F2}", 1234567.89, "1234567.89"},
             Case{"{0:+0.00;-0.00}", 1.5, "+1.50"},
             Case{"{0:+0.00;-0.00}", -1.5, "-1.50"},
             Case{"{0:+0.00;-0.00}", -0.001, "+0.00"},
             Case{"{0:0;-0;none}", 0, "none"},
             Case{"{0:0.0's'}", 2, "2.0s"},
             Case{"{0:0-00}", 1234, "12-34"},
             Case{"{0:0.00}", 1e-9, "0.00"},
             Case{"{0:0.00}", std::numeric_limits<double>::infinity(), "Infinity"},
         }) {
        EXPECT_EQ(Format(c.Format, c.Value), c.Text) << c.Format << " of " << c.Value;
    }
    EXPECT_EQ(Format("{0:D2}:{1:D2}:{2:D2}", 7, 0, 59), "07:00:59");
    // The magnitude of this number doesn't fit its own type, so simply negating it would overflow.
    EXPECT_EQ(Format("{0:N0}", std::numeric_limits<std::int64_t>::min()), "-9,223,372,036,854,775,808");
    // 0.45f lies slightly below 0.45; widened to double and then rounded, it would give 0.4.
    EXPECT_EQ(Format("{0:0.0}", 0.45f), "0.5");
    EXPECT_EQ(Format("{0:0.00}", 123456.78f), "123456.78");
}

TEST(FormatTest, AMalformedFormatCanBeCaught) {
    // "{1}" asks for an argument that isn't there, and "D2" is for integers, not for 1.5.
    for (const char* wrong : {"{", "}", "{0", "{}", "{a}", "{-1}", "{1}", "{0}}", "{0:Q2}", "{0:D2}"}) {
        EXPECT_THROW(Format(wrong, 1.5), FormatError) << wrong;
    }
}

}  // namespace
}  // namespace ombrik
