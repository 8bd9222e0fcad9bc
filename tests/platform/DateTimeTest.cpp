/*
 * Pins down the calendar, the saturating arithmetic and the text forms of DateTime and TimeSpan.
 * Most checks run in both directions: a time is turned into a number or a text and back, and has
 * to arrive unchanged, apart from the parts that the form can't hold. Malformed texts have to give
 * an empty result, while impossible numbers in the constructor throw.
 */
#include "platform/data/DateTime.h"

#include <gtest/gtest.h>

#include <limits>

#include "platform/core/Error.h"

namespace ombrik {
namespace {

TEST(DateTimeTest, CountsThroughTheCalendar) {
    struct Case {
        DateTime Time;
        std::int64_t UnixSeconds;
        DayOfWeek Day;
    };
    // The third case lies one millisecond before 1970 and gives -1, not 0: seconds are rounded
    // down towards the past, so that FromUnixSeconds(-1) still falls on the same day.
    for (const Case& c : {Case{{1970, 1, 1}, 0, DayOfWeek::Thursday},
                          Case{{2024, 2, 29, 12, 30, 5}, 1709209805, DayOfWeek::Thursday},
                          Case{{1969, 12, 31, 23, 59, 59, 999}, -1, DayOfWeek::Wednesday},
                          Case{{1, 1, 1}, -62135596800, DayOfWeek::Monday},
                          Case{{9999, 12, 31, 23, 59, 59}, 253402300799, DayOfWeek::Friday}}) {
        EXPECT_EQ(c.Time.ToUnixSeconds(), c.UnixSeconds);
        EXPECT_EQ(c.Time.DayOfWeek(), c.Day);
        // Only the dates are compared, since whole seconds have lost the milliseconds of the third
        // case.
        EXPECT_EQ(DateTime::FromUnixSeconds(c.UnixSeconds).Date(), c.Time.Date());
        EXPECT_EQ(DateTime::FromFileTime(c.Time.ToFileTime()), c.Time);
        EXPECT_EQ(DateTime(c.Time.Year(), c.Time.Month(), c.Time.Day()), c.Time.Date());
    }
    // A file time counts steps of 100 nanoseconds from the start of 1601.
    EXPECT_EQ(DateTime(2024, 5, 1).ToFileTime(), 133589952000000000);
    EXPECT_EQ(DateTime::FromUnixMilliseconds(1709209805123), DateTime(2024, 2, 29, 12, 30, 5, 123));
    EXPECT_THROW(DateTime(2023, 2, 29), OutOfRangeError);
}

TEST(DateTimeTest, ArithmeticStopsAtTheEnds) {
    const DateTime now(2024, 5, 1, 12);
    const TimeSpan longest = TimeSpan::FromTicks(std::numeric_limits<std::int64_t>::max());
    EXPECT_FALSE(DateTime().IsSet());
    // A default DateTime is the first day of year 1. Twelve hours are left over beyond the 739006
    // whole days, and Days() drops them.
    EXPECT_EQ((now - DateTime()).Days(), 739006);
    EXPECT_EQ(DateTime::Minimum() - TimeSpan::FromDays(1), DateTime::Minimum());
    EXPECT_EQ(now + longest, DateTime::Maximum());
    EXPECT_EQ(now - longest, DateTime::Minimum());
    EXPECT_EQ(longest + longest, longest);
    // The number of ticks is far beyond 64 bits, so it has to be limited before the conversion to
    // an integer, which would otherwise be undefined.
    EXPECT_EQ(TimeSpan::FromDays(1e300), longest);
    EXPECT_EQ(DateTime::FromUnixSeconds(std::numeric_limits<std::int64_t>::max()), DateTime::Maximum());
}

TEST(DateTimeTest, SpansShowTheUnitsOfAClock) {
    // This is -93600 s - 65.25 s = -93665.25 s. It splits into -1 day, -2 hours, -1 minute, -5
    // seconds and -250 milliseconds, so the parts share the sign of the whole.
    const TimeSpan span = TimeSpan::FromHours(-26) - TimeSpan::FromSeconds(65.25);
    EXPECT_EQ(span.Days(), -1);
    EXPECT_EQ(span.Hours(), -2);
    EXPECT_EQ(span.Minutes(), -1);
    EXPECT_EQ(span.Seconds(), -5);
    EXPECT_EQ(span.Milliseconds(), -250);
    EXPECT_DOUBLE_EQ(span.TotalSeconds(), -93665.25);
    EXPECT_EQ(TimeSpan::FromSeconds(0.1).Ticks(), 1'000'000);
    // The milliseconds pass through a double here. Trying a thousand neighbouring values shows a
    // rounding that loses one millisecond only now and then.
    for (std::int64_t ms = 1'700'000'000'000; ms < 1'700'000'001'000; ++ms) {
        const DateTime time = DateTime::UnixEpoch() + TimeSpan::FromMilliseconds(static_cast<double>(ms));
        ASSERT_EQ(time.ToUnixMilliseconds(), ms);
    }
}

TEST(DateTimeTest, SpansComeBackFromTheirText) {
    // Days stand before a point and fractions have up to seven digits, one per tick. The last text
    // is close to the longest span that 64-bit ticks can hold.
    for (const char* text : {"00:00:00", "-1.02:01:05.25", "23:59:59.9999999", "10675198.00:00:00"}) {
        ASSERT_TRUE(TimeSpan::TryParse(text)) << text;
        EXPECT_EQ(TimeSpan::TryParse(text)->ToText(), text);
    }
    EXPECT_EQ(TimeSpan::TryParse("8:30"), TimeSpan::FromMinutes(510));
    EXPECT_EQ(TimeSpan::TryParse("7"), TimeSpan::FromDays(7));
    // Hours end at 23 and minutes at 59, minutes need two digits, and a day followed by a point
    // needs a clock time after it.
    for (const char* wrong : {"", "-", "24:00", "1:60", "1:5", "1.", "1.5", "1:30x", "a"}) {
        EXPECT_FALSE(TimeSpan::TryParse(wrong)) << wrong;
    }
}

TEST(DateTimeTest, ReadsIsoTextInAllItsForms) {
    const DateTime time(2024, 5, 1, 12, 30, 5);
    struct Case {
        const char* Text;
        DateTime Time;
    };
    // An offset is taken away to reach UTC: 14:30:05+02:00 and 07:00:05-05:30 are both 12:30:05.
    // The first moment of year 1 equals a DateTime that isn't set.
    for (const Case& c : {Case{"2024-05-01T12:30:05Z", time}, Case{"2024-05-01 12:30:05", time},
                          Case{"2024-05-01T14:30:05+02:00", time}, Case{"2024-05-01T07:00:05-05:30", time},
                          Case{"2024-05-01", time.Date()},
                          Case{"2024-05-01T12:30:05.2500000Z", time + TimeSpan::FromSeconds(0.25)},
                          Case{"0001-01-01T00:00:00", DateTime()}}) {
        EXPECT_EQ(DateTime::TryParseIso(c.Text), c.Time) << c.Text;
        EXPECT_EQ(DateTime::TryParseIso(c.Time.ToIso()), c.Time);
    }
    EXPECT_EQ((time + TimeSpan::FromSeconds(0.25)).ToIso(), "2024-05-01T12:30:05.25Z");
    for (const char* wrong : {"", "2024-5-1", "2024-13-01", "2024-05-01T", "2024-05-01T12",
                              "2024-05-01T12:30:05ZZ", "2024-05-01T12:30+2"}) {
        EXPECT_FALSE(DateTime::TryParseIso(wrong)) << wrong;
    }
}

TEST(DateTimeTest, FormatsBothWays) {
    const DateTime time(2024, 5, 1, 9, 3, 7, 40);
    struct Case {
        const char* Format;
        const char* Text;
        DateTime Read;
    };
    // Read is what comes back from the text, so parts that the format leaves out become zero: the
    // first format loses the 40 milliseconds and the last one the seconds too. Quoted text such as
    // 'GMT' is taken literally.
    for (const Case& c :
         {Case{"yyyy-MM-dd HH:mm:ss", "2024-05-01 09:03:07", {2024, 5, 1, 9, 3, 7}},
          Case{"yyyy-MM-ddTHH:mm:ss.fffZ", "2024-05-01T09:03:07.040Z", time},
          Case{"ddd, dd MMM yyyy HH:mm:ss 'GMT'", "Wed, 01 May 2024 09:03:07 GMT", {2024, 5, 1, 9, 3, 7}},
          Case{"d/M/yyyy H:mm", "1/5/2024 9:03", {2024, 5, 1, 9, 3}}}) {
        EXPECT_EQ(time.ToText(c.Format), c.Text);
        EXPECT_EQ(DateTime::TryParse(c.Text, c.Format), c.Read) << c.Text;
    }
    for (const char* wrong :
         {"", "2024-05-01 9:03", "2024-05-01 09:03 ", "2024-02-30 09:03", "2024-05-01 24:00"}) {
        EXPECT_FALSE(DateTime::TryParse(wrong, "yyyy-MM-dd HH:mm")) << wrong;
    }
    // Both the weekday and the date are well formed; reading fails because they contradict each
    // other.
    EXPECT_FALSE(DateTime::TryParse("Thu 01 May 2024", "ddd dd MMM yyyy")) << "it was a Wednesday";
}

}  // namespace
}  // namespace ombrik
