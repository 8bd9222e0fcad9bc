/*
 * Converts ticks of 100 nanoseconds to and from calendar fields, Unix and file times, formatted
 * texts and JSON. Calendar work goes through std::chrono days counted from 1 January of year 1,
 * while the time of day is plain arithmetic on ticks. The Take helpers share one way of reading:
 * they cut what they recognise off the front of a view, so a parser calls them in the order of the
 * text and then looks at what is left. TakePart splits formats for both writing and reading, so
 * the two agree on letters, quotes and backslashes.
 */
#include "platform/data/DateTime.h"

#include <fmt/format.h>

#include <array>
#include <chrono>
#include <cmath>

#include "platform/core/Error.h"
#include "platform/data/Json.h"
#include "platform/data/Numbers.h"

namespace ombrik {

namespace {

using std::chrono::days;
using std::chrono::sys_days;
using std::chrono::year_month_day;

constexpr std::int64_t TicksPerSecond = TimeSpan::TicksPerSecond;
constexpr std::int64_t TicksPerDay = 86400 * TicksPerSecond;
constexpr std::int64_t FileTimeEpoch = 504'911'232'000'000'000;  // the year 1601
constexpr sys_days FirstDay{std::chrono::year{1} / 1 / 1};

constexpr std::array<std::string_view, 12> Months = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                                     "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

// A sum can only overflow when both numbers have the same sign, so the sign of `a` tells which end
// was passed.
std::int64_t SaturatingAdd(std::int64_t a, std::int64_t b) {
    std::int64_t sum;
    if (!__builtin_add_overflow(a, b, &sum)) return sum;
    return a < 0 ? std::numeric_limits<std::int64_t>::min() : std::numeric_limits<std::int64_t>::max();
}

// Rounds down where plain division rounds towards zero, for a positive `b`: -15,000 / 10,000 gives
// -1, and the negative remainder makes it -2.
std::int64_t FloorDivide(std::int64_t a, std::int64_t b) { return a / b - (a % b < 0); }

year_month_day Calendar(DateTime time) { return FirstDay + days(time.Ticks() / TicksPerDay); }

std::string_view ShortName(DayOfWeek day) {
    return std::string_view(EnumerationOf(day).Members()[static_cast<int>(day)].Name).substr(0, 3);
}

// The next part of a format: a run of one of its letters, a text in quotes or behind a backslash, or another
// character.
struct Part {
    char Letter = 0;  // 0: `Text` stands for itself
    int Count = 0;
    std::string_view Text;
};

// `format` must not be empty. A backslash at the very end stands for itself, and a quote without a
// partner reaches to the end of the format.
Part TakePart(std::string_view& format, std::string_view letters = "yMdHmsf") {
    Part part;
    if (format[0] == '\\' && format.size() > 1) {
        part.Text = format.substr(1, 1);
        format.remove_prefix(2);
        return part;
    }
    if (format[0] == '\'') {
        const std::size_t end = std::min(format.find('\'', 1), format.size());
        part.Text = format.substr(1, end - 1);
        format.remove_prefix(std::min(end + 1, format.size()));
        return part;
    }
    const std::size_t run = std::min(format.find_first_not_of(format[0]), format.size());
    if (letters.find(format[0]) != std::string_view::npos) {
        part.Letter = format[0];
        part.Count = static_cast<int>(run);
    }
    // Set for letters as well, so that a caller can still write out a run it has no use for.
    part.Text = format.substr(0, run);
    format.remove_prefix(run);
    return part;
}

// Takes a number of `least` to `most` digits from the start of a text; -1 when there is none.
int TakeNumber(std::string_view& text, int least, int most) {
    int value = 0, count = 0;
    for (; count < most && count < std::ssize(text) && text[count] >= '0' && text[count] <= '9'; ++count) {
        value = value * 10 + (text[count] - '0');
    }
    // Too few digits leave the text as it was.
    if (count < least) return -1;
    text.remove_prefix(count);
    return value;
}

// Takes one of some names; its index, or -1.
int TakeName(std::string_view& text, const auto& names) {
    for (int i = 0; i < std::ssize(names); ++i) {
        if (!text.starts_with(names[i])) continue;
        text.remove_prefix(names[i].size());
        return i;
    }
    return -1;
}

// Takes "Mon" to "Sun", as the day's number from Sunday on; -1 when there is none.
int TakeWeekday(std::string_view& text) {
    std::array<std::string_view, 7> names;
    for (int i = 0; i < 7; ++i) names[i] = ShortName(static_cast<DayOfWeek>(i));
    return TakeName(text, names);
}

// Up to seven decimals of a second, as ticks.
std::int64_t TakeDecimals(std::string_view& text) {
    std::int64_t ticks = 0;
    std::int64_t worth = TicksPerSecond;
    while (!text.empty() && text[0] >= '0' && text[0] <= '9') {
        // "25" gives 2 * 1,000,000 + 5 * 100,000 = 2,500,000 ticks. From the eighth digit on
        // `worth` is 0, so further digits are taken but add nothing.
        ticks += (text[0] - '0') * (worth /= 10);
        text.remove_prefix(1);
    }
    return ticks;
}

bool Take(std::string_view& text, char c) {
    if (!text.starts_with(c)) return false;
    text.remove_prefix(1);
    return true;
}

// "12:30", "12:30:05" or "12:30:05.25" as ticks; -1 when the text begins otherwise.
std::int64_t TakeClock(std::string_view& text) {
    // Missing minutes become -1 and fail below, while missing seconds count as 0. After a failure
    // the text may be partly taken, so callers give up on it.
    const int hours = TakeNumber(text, 1, 2);
    const int minutes = Take(text, ':') ? TakeNumber(text, 2, 2) : -1;
    const int seconds = Take(text, ':') ? TakeNumber(text, 2, 2) : 0;
    const std::int64_t decimals = Take(text, '.') ? TakeDecimals(text) : 0;
    if (hours < 0 || hours > 23 || minutes < 0 || minutes > 59 || seconds < 0 || seconds > 59) return -1;
    return ((hours * 60 + minutes) * 60 + seconds) * TicksPerSecond + decimals;
}

std::string NumberText(int value, const Part& part) {
    // The count is a least width, not a limit: the year 2024 stays "2024" even for "yy". The sign
    // is dropped.
    return fmt::format("{:0{}}", std::abs(value), part.Count);
}

std::string ClockText(TimeSpan time, const Part& part) {
    switch (part.Letter) {
        case 'h':
        case 'H':
            return NumberText(time.Hours(), part);
        case 'm':
            return NumberText(time.Minutes(), part);
        case 's':
            return NumberText(time.Seconds(), part);
        case 'f':
            // Padded to seven digits before the cut, so 500,000 ticks are "05" for "ff". Further
            // decimals are cut off, not rounded.
            return fmt::format("{:07}", std::abs(time.Ticks() % TicksPerSecond)).substr(0, part.Count);
        default:
            return std::string(part.Text);
    }
}

// ".25" for a quarter of a second, nothing for none.
std::string Decimals(std::int64_t ticks) {
    // Without this, erasing the zeros below would leave a lone ".".
    if (ticks == 0) return {};
    std::string text = fmt::format(".{:07}", ticks);
    text.erase(text.find_last_not_of('0') + 1);
    return text;
}

}  // namespace

TimeSpan TimeSpan::FromMilliseconds(double milliseconds) {
    constexpr std::int64_t ticksEach = TicksPerSecond / 1000;
    return TimeSpan(ToInt64(Round(milliseconds * ticksEach)));
}
TimeSpan TimeSpan::FromSeconds(double seconds) { return TimeSpan(ToInt64(Round(seconds * TicksPerSecond))); }

TimeSpan operator+(TimeSpan a, TimeSpan b) { return TimeSpan(SaturatingAdd(a._ticks, b._ticks)); }
TimeSpan operator-(TimeSpan a, TimeSpan b) {
    std::int64_t difference;
    if (!__builtin_sub_overflow(a._ticks, b._ticks, &difference)) return TimeSpan(difference);
    // A difference can only overflow when the signs differ, so `a` tells the end. Zero counts as
    // positive here, which turns the negated minimum into the maximum.
    return TimeSpan(a._ticks < 0 ? std::numeric_limits<std::int64_t>::min()
                                 : std::numeric_limits<std::int64_t>::max());
}
TimeSpan operator*(TimeSpan a, double factor) {
    // A double holds whole numbers exactly up to 2^53, so spans beyond about 28 years may lose
    // single ticks, even with a factor of 1.
    return TimeSpan(ToInt64(Round(static_cast<double>(a._ticks) * factor)));
}

std::string TimeSpan::ToText() const {
    // All units carry the sign of the span, so it is written once in front: -26.5 hours give
    // "-1.02:30:00". It is taken from the ticks because Days() is 0 for, say, -30 minutes.
    const std::string days = Days() != 0 ? fmt::format("{}.", std::abs(Days())) : "";
    return fmt::format("{}{}{:02}:{:02}:{:02}{}", _ticks < 0 ? "-" : "", days, std::abs(Hours()),
                       std::abs(Minutes()), std::abs(Seconds()), Decimals(std::abs(_ticks % TicksPerSecond)));
}

std::string TimeSpan::ToText(std::string_view format) const {
    std::string text;
    while (!format.empty()) {
        const Part part = TakePart(format, "dhmsf");
        text += part.Letter == 'd' ? NumberText(Days(), part) : ClockText(*this, part);
    }
    return text;
}

std::optional<TimeSpan> TimeSpan::TryParse(std::string_view text) {
    const bool isNegative = Take(text, '-');
    std::int64_t days = 0, clock = 0;
    bool hasClock = true;
    // The first mark decides. A "." or none means that days come first, as in "1.12:30:00" or "5";
    // a ":" means a clock alone, where a later "." begins the decimals.
    const std::size_t mark = text.find_first_of(".:");
    if (mark == std::string_view::npos || text[mark] == '.') {
        days = TakeNumber(text, 1, 8);
        hasClock = Take(text, '.');
    }
    if (hasClock) clock = TakeClock(text);
    // 10,675,199 whole days are the most that fit into 64 bits of ticks, so the product below
    // cannot overflow. Adding the clock can, and then stops at the end.
    if (days < 0 || days > 10'675'199 || clock < 0 || !text.empty()) return std::nullopt;
    const std::int64_t sign = isNegative ? -1 : 1;
    return TimeSpan(SaturatingAdd(sign * days * TicksPerDay, sign * clock));
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond) {
    const year_month_day date{std::chrono::year{year}, std::chrono::month(month), std::chrono::day(day)};
    // The plain numbers are checked as well as the date, because chrono's month and day hold only
    // small values and need not keep a large one. ok() then rules out days such as 30 February.
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > 31 || !date.ok() || hour < 0 ||
        hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59 || millisecond < 0 ||
        millisecond > 999) {
        throw OutOfRangeError(fmt::format("There is no {}-{}-{} {}:{}:{}.{}.", year, month, day, hour, minute,
                                          second, millisecond));
    }
    _ticks = (sys_days(date) - FirstDay).count() * TicksPerDay +
             ((hour * 60 + minute) * 60 + second) * TicksPerSecond + millisecond * 10'000;
}

DateTime DateTime::FromUnixSeconds(std::int64_t seconds) {
    // Clamped before multiplying, which could overflow otherwise. The limit is longer than the way
    // from 1970 to either end of the calendar, so times out of range still arrive at the proper
    // end.
    constexpr std::int64_t most = MaximumTicks / TicksPerSecond;
    return UnixEpoch() + TimeSpan::FromTicks(Clamp(seconds, -most, most) * TicksPerSecond);
}
DateTime DateTime::FromUnixMilliseconds(std::int64_t milliseconds) {
    constexpr std::int64_t most = MaximumTicks / 10'000;
    return UnixEpoch() + TimeSpan::FromTicks(Clamp(milliseconds, -most, most) * 10'000);
}
DateTime DateTime::FromFileTime(std::int64_t fileTime) {
    return FromTicks(SaturatingAdd(FileTimeEpoch, fileTime));
}

std::int64_t DateTime::ToUnixSeconds() const {
    // Rounded down, so half a second before 1970 is -1 and not 0.
    return FloorDivide(_ticks - UnixEpoch()._ticks, TicksPerSecond);
}
std::int64_t DateTime::ToUnixMilliseconds() const { return FloorDivide(_ticks - UnixEpoch()._ticks, 10'000); }
std::int64_t DateTime::ToFileTime() const { return _ticks - FileTimeEpoch; }

int DateTime::Year() const { return static_cast<int>(Calendar(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(Calendar(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(Calendar(*this).day())); }
ombrik::DayOfWeek DateTime::DayOfWeek() const {
    return static_cast<ombrik::DayOfWeek>((_ticks / TicksPerDay + 1) % 7);  // 1 January of year 1: Monday
}

std::string DateTime::ToIso() const {
    return fmt::format("{}{}Z", ToText("yyyy-MM-ddTHH:mm:ss"), Decimals(_ticks % TicksPerSecond));
}

std::optional<DateTime> DateTime::TryParseIso(std::string_view text) {
    // Only a text of ten characters fits this format, so a date found here also proves that ten
    // can be removed below.
    const auto date = TryParse(text.substr(0, 10), "yyyy-MM-dd");
    if (!date) return std::nullopt;
    text.remove_prefix(10);
    if (text.empty()) return date;
    if (!Take(text, 'T') && !Take(text, ' ')) return std::nullopt;
    const std::int64_t clock = TakeClock(text);
    if (clock < 0) return std::nullopt;
    const DateTime time = *date + TimeSpan::FromTicks(clock);
    // A clock without an offset counts as UTC.
    if (text.empty() || text == "Z") return time;
    const bool isEast = Take(text, '+');
    if (!isEast && !Take(text, '-')) return std::nullopt;
    const std::int64_t offset = TakeClock(text);
    if (offset < 0 || !text.empty()) return std::nullopt;
    // Clocks to the east are ahead: 12:30+02:00 becomes 10:30 UTC.
    return isEast ? time - TimeSpan::FromTicks(offset) : time + TimeSpan::FromTicks(offset);
}

std::string DateTime::ToText(std::string_view format) const {
    std::string text;
    while (!format.empty()) {
        // A small h is not among the default letters, so in dates it stands for itself, unlike in
        // a TimeSpan.
        const Part part = TakePart(format);
        const bool isName = part.Count == 3;
        if (part.Letter == 'y')
            text += NumberText(Year(), part);
        else if (part.Letter == 'M')
            text += isName ? std::string(Months[Month() - 1]) : NumberText(Month(), part);
        else if (part.Letter == 'd')
            text += isName ? std::string(ShortName(DayOfWeek())) : NumberText(Day(), part);
        else
            text += ClockText(TimeOfDay(), part);
    }
    return text;
}

std::optional<DateTime> DateTime::TryParse(std::string_view text, std::string_view format) {
    // Fields that the format leaves out keep these values: "HH:mm" gives a time on 1 January of
    // year 1. A weekday of -1 means that none was read.
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, weekday = -1;
    std::int64_t decimals = 0;
    while (!format.empty()) {
        const Part part = TakePart(format);
        // "d" takes one or two digits, "yyyy" exactly four. A missing number becomes -1, which the
        // constructor refuses at the end.
        const auto number = [&] { return TakeNumber(text, part.Count, std::max(part.Count, 2)); };
        switch (part.Letter) {
            case 'y':
                year = number();
                break;
            case 'M':
                // An unknown name gives -1 + 1 = 0, which is no month and is refused likewise.
                month = part.Count == 3 ? TakeName(text, Months) + 1 : number();
                break;
            case 'd':
                if (part.Count != 3)
                    day = number();
                else if ((weekday = TakeWeekday(text)) < 0)
                    return std::nullopt;
                break;
            case 'H':
                hour = number();
                break;
            case 'm':
                minute = number();
                break;
            case 's':
                second = number();
                break;
            case 'f': {
                // Cut to the count first, so that digits beyond it stay for the next part of the
                // format. Anything left in `digits` was not a digit.
                std::string_view digits = text.substr(0, part.Count);
                decimals = TakeDecimals(digits);
                if (!digits.empty() || std::ssize(text) < part.Count) return std::nullopt;
                text.remove_prefix(part.Count);
                break;
            }
            default:
                if (!text.starts_with(part.Text)) return std::nullopt;
                text.remove_prefix(part.Text.size());
        }
    }
    if (!text.empty()) return std::nullopt;
    try {
        const DateTime time =
            DateTime(year, month, day, hour, minute, second) + TimeSpan::FromTicks(decimals);
        // The weekday does not help to find the date, but a wrong one rejects the text.
        if (weekday >= 0 && weekday != static_cast<int>(time.DayOfWeek())) return std::nullopt;
        return time;
    } catch (const OutOfRangeError&) {
        return std::nullopt;
    }
}

TimeSpan JsonForm<TimeSpan>::Read(const Json& json) {
    if (const auto span = TimeSpan::TryParse(json.AsString())) return *span;
    throw JsonError(fmt::format("\"{}\" is no length of time like 1.12:30:00", json.AsString()));
}
Json JsonForm<TimeSpan>::Write(const TimeSpan& value) { return value.ToText(); }

DateTime JsonForm<DateTime>::Read(const Json& json) {
    // What ToIso writes comes back tick for tick, since all seven decimals are written and read.
    if (const auto time = DateTime::TryParseIso(json.AsString())) return *time;
    throw JsonError(fmt::format("\"{}\" is no date like 2024-05-01T12:30:00Z", json.AsString()));
}
Json JsonForm<DateTime>::Write(const DateTime& value) { return value.ToIso(); }

}  // namespace ombrik
