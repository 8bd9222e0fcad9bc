#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/data/Enumeration.h"

namespace ombrik {

class Json;
template <class T>
struct JsonForm;

// A length of time in steps of 100 nanoseconds. Results out of range stop at the ends.
class TimeSpan {
public:
    static constexpr std::int64_t TicksPerSecond = 10'000'000;

    constexpr TimeSpan() = default;
    static constexpr TimeSpan FromTicks(std::int64_t ticks) { return TimeSpan(ticks); }
    static TimeSpan FromMilliseconds(double milliseconds);
    static TimeSpan FromSeconds(double seconds);
    static TimeSpan FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
    static TimeSpan FromHours(double hours) { return FromSeconds(hours * 3600); }
    static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }

    std::int64_t Ticks() const { return _ticks; }
    double TotalMilliseconds() const { return static_cast<double>(_ticks) / 10'000; }
    double TotalSeconds() const { return static_cast<double>(_ticks) / TicksPerSecond; }
    double TotalMinutes() const { return TotalSeconds() / 60; }
    double TotalHours() const { return TotalSeconds() / 3600; }
    double TotalDays() const { return TotalSeconds() / 86400; }

    // The whole units that a clock would show: 26 h 5 min are 1 day, 2 hours, 5 minutes. All have the sign of
    // the span.
    int Days() const { return static_cast<int>(_ticks / (86400 * TicksPerSecond)); }
    int Hours() const { return static_cast<int>(_ticks / (3600 * TicksPerSecond) % 24); }
    int Minutes() const { return static_cast<int>(_ticks / (60 * TicksPerSecond) % 60); }
    int Seconds() const { return static_cast<int>(_ticks / TicksPerSecond % 60); }
    int Milliseconds() const { return static_cast<int>(_ticks / 10'000 % 1000); }

    // "[-][d.]hh:mm:ss[.fffffff]", as in JSON.
    std::string ToText() const;
    // For countdowns: d, h, m, s with as many digits as letters at least, f for decimals (up to seven), texts
    // in '' and any other characters, which may stand behind a backslash. "hh:mm:ss" shows 26.5 hours as "02:30:00".
    std::string ToText(std::string_view format) const;
    // Takes "hh:mm" and a number of days as well.
    static std::optional<TimeSpan> TryParse(std::string_view text);

    friend TimeSpan operator+(TimeSpan a, TimeSpan b);
    friend TimeSpan operator-(TimeSpan a, TimeSpan b);
    friend TimeSpan operator*(TimeSpan a, double factor);
    TimeSpan operator-() const { return TimeSpan() - *this; }
    TimeSpan& operator+=(TimeSpan b) { return *this = *this + b; }
    TimeSpan& operator-=(TimeSpan b) { return *this = *this - b; }
    auto operator<=>(const TimeSpan&) const = default;

private:
    constexpr explicit TimeSpan(std::int64_t ticks) : _ticks(ticks) {}
    std::int64_t _ticks = 0;
};

DESCRIBED_ENUM(DayOfWeek, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)

// A date and time of the Gregorian calendar from year 1 to 9999, in steps of 100 nanoseconds. UTC, unless its
// holder says otherwise. The minimum, which is the default, means "not set". Results out of range stop at the
// ends.
class DateTime {
public:
    constexpr DateTime() = default;
    // Raises an OutOfRangeError when there is no such day or time of day.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);
    static constexpr DateTime FromTicks(std::int64_t ticks) {
        return DateTime(ticks < 0 ? 0 : ticks > MaximumTicks ? MaximumTicks : ticks);
    }
    static DateTime FromUnixSeconds(std::int64_t seconds);
    static DateTime FromUnixMilliseconds(std::int64_t milliseconds);
    // Counted in ticks from the year 1601.
    static DateTime FromFileTime(std::int64_t fileTime);
    static constexpr DateTime Minimum() { return DateTime(); }
    static constexpr DateTime Maximum() { return DateTime(MaximumTicks); }
    static constexpr DateTime UnixEpoch() { return DateTime(621'355'968'000'000'000); }

    bool IsSet() const { return _ticks != 0; }
    std::int64_t Ticks() const { return _ticks; }  // since the start of year 1
    std::int64_t ToUnixSeconds() const;
    std::int64_t ToUnixMilliseconds() const;
    std::int64_t ToFileTime() const;

    int Year() const;
    int Month() const;  // from 1
    int Day() const;    // from 1
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int Millisecond() const { return TimeOfDay().Milliseconds(); }
    ombrik::DayOfWeek DayOfWeek() const;
    DateTime Date() const { return DateTime(_ticks - _ticks % TicksPerDay); }  // its midnight
    TimeSpan TimeOfDay() const { return TimeSpan::FromTicks(_ticks % TicksPerDay); }

    // "2024-05-01T12:30:00Z", with as many decimals as there are, as in JSON.
    std::string ToIso() const;
    // Also takes a blank for the T, a date alone, and an offset from UTC, which it takes away.
    static std::optional<DateTime> TryParseIso(std::string_view text);

    // Formats are made of yyyy MMM MM M ddd dd d HH H mm m ss s f (decimals, up to seven), texts in '' and
    // any other characters, which stand for themselves. Names are English.
    std::string ToText(std::string_view format = "MM/dd/yyyy HH:mm:ss") const;
    // Nothing unless the whole text has exactly this format.
    static std::optional<DateTime> TryParse(std::string_view text, std::string_view format);

    friend DateTime operator+(DateTime a, TimeSpan b) {
        return FromTicks((TimeSpan::FromTicks(a._ticks) + b).Ticks());
    }
    friend DateTime operator-(DateTime a, TimeSpan b) {
        return FromTicks((TimeSpan::FromTicks(a._ticks) - b).Ticks());
    }
    friend TimeSpan operator-(DateTime a, DateTime b) { return TimeSpan::FromTicks(a._ticks - b._ticks); }
    DateTime& operator+=(TimeSpan b) { return *this = *this + b; }
    DateTime& operator-=(TimeSpan b) { return *this = *this - b; }
    auto operator<=>(const DateTime&) const = default;

private:
    static constexpr std::int64_t TicksPerDay = 86400 * TimeSpan::TicksPerSecond;
    static constexpr std::int64_t MaximumTicks = 3'652'059 * TicksPerDay - 1;

    constexpr explicit DateTime(std::int64_t ticks) : _ticks(ticks) {}
    std::int64_t _ticks = 0;
};

template <>
struct JsonForm<TimeSpan> {
    static TimeSpan Read(const Json& json);
    static Json Write(const TimeSpan& value);
};
template <>
struct JsonForm<DateTime> {
    static DateTime Read(const Json& json);
    static Json Write(const DateTime& value);
};

}  // namespace ombrik
