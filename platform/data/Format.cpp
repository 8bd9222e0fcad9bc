/*
 * Fills the numbered places of a composite format with text, and writes numbers after patterns of
 * zeros and number signs. FormatWith finds the braces and hands each argument what follows its
 * colon. Numbers go on as decimal text to AppendNumber, which expands short forms such as F2,
 * picks a section of the pattern and rounds to its decimals, before AppendSection writes the
 * digits place by place. All of this works on decimal digits rather than on binary fractions, so
 * rounding follows what a reader sees.
 */
#include "platform/data/Format.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "platform/core/Error.h"
#include "platform/data/Numbers.h"

namespace ombrik {

namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// A number as it is read: 0.<Digits> times ten to the power of Scale.
struct Decimal {
    bool IsNegative = false;
    std::string Digits;
    int Scale = 0;

    explicit Decimal(std::string_view scientific) {  // "-1.25e+03", or an integer
        // For "2.5e-01" the digits are 25 and the point stands after one of them, so Scale is 1 -
        // 1 = 0: 0.25. The integer 120 becomes the digits 12 with Scale 3.
        IsNegative = scientific.starts_with('-');
        const std::size_t e = std::min(scientific.find('e'), scientific.size());
        const std::string_view mantissa = scientific.substr(IsNegative, e - IsNegative);
        std::copy_if(mantissa.begin(), mantissa.end(), std::back_inserter(Digits), IsDigit);
        Scale = static_cast<int>(std::min(mantissa.find('.'), mantissa.size()));
        if (e < scientific.size()) Scale += ParseInt(scientific.substr(e + 1)).value_or(0);
        Trim();
    }

    void RoundTo(int decimals) {
        // The number of leading digits that survive. 0.45 to one decimal has the digits 45 and
        // Scale 0, so one is kept and the 5 after it rounds it up to 0.5.
        const int kept = Scale + decimals;
        if (kept >= std::ssize(Digits)) return;
        // A negative count means that even the first digit lies below the deciding place, as in
        // 0.06 to no decimals: the result is zero.
        const bool isUp = kept >= 0 && Digits[kept] >= '5';
        Digits.resize(std::max(kept, 0));
        if (isUp) {
            auto digit = Digits.rbegin();
            // Nines turn to zeros and pass the one on. When it runs out of digits a new one goes
            // in front: 9.96 to one decimal keeps 99, which becomes 100 with Scale 2, so 10.
            for (; digit != Digits.rend() && *digit == '9'; ++digit) *digit = '0';
            if (digit != Digits.rend()) {
                ++*digit;
            } else {
                Digits.insert(Digits.begin(), '1');
                ++Scale;
            }
        }
        Trim();
    }

    // The digit before the power of ten `position`: 0 for the ones, -1 for the first decimal.
    char At(int position) const {
        const int index = Scale - 1 - position;
        return index >= 0 && index < std::ssize(Digits) ? Digits[index] : '0';
    }

private:
    // Keeps one form for each value: no zeros at either end, and for zero no digits at all.
    // AppendNumber tells zero by the empty Digits, and AppendSection takes the count of decimals
    // from their length.
    void Trim() {
        while (!Digits.empty() && Digits.back() == '0') Digits.pop_back();
        const std::size_t zeros = std::min(Digits.find_first_not_of('0'), Digits.size());
        Digits.erase(0, zeros);
        Scale = Digits.empty() ? 0 : Scale - static_cast<int>(zeros);
    }
};

// Calls `visit(character, isLiteral)` for all that stands in a pattern.
void Walk(std::string_view pattern, auto visit) {
    // The quote that is open, or 0. Within it the other kind of quote and the backslash are plain
    // text; the quotes themselves are not visited.
    char quote = 0;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        const char c = pattern[i];
        if (quote != 0) {
            if (c == quote)
                quote = 0;
            else
                visit(c, true);
        } else if (c == '\'' || c == '"') {
            quote = c;
        } else if (c == '\\' && i + 1 < pattern.size()) {
            visit(pattern[++i], true);
        } else {
            visit(c, false);
        }
    }
}

// Cuts a pattern at the semicolons outside quotes. The quotes stay in, since Walk still has to see
// them, and there is at least one section even for an empty pattern.
std::vector<std::string> Sections(std::string_view pattern) {
    std::vector<std::string> sections(1);
    char quote = 0;
    for (const char c : pattern) {
        if (c == '\'' || c == '"') quote = quote == 0 ? c : quote == c ? 0 : quote;
        if (c == ';' && quote == 0)
            sections.emplace_back();
        else
            sections.back() += c;
    }
    return sections;
}

// What the zeros and number signs of a section ask for.
struct Layout {
    int Whole = 0, LeastWhole = 0;  // places before the point
    int Decimals = 0, LeastDecimals = 0;
    bool HasThousands = false;

    explicit Layout(std::string_view section) {
        bool isAfterPoint = false;
        Walk(section, [&](char c, bool isLiteral) {
            if (isLiteral) return;
            if (c == '.') {
                isAfterPoint = true;
            } else if (c == ',' && Whole > 0 && !isAfterPoint) {
                HasThousands = true;
            } else if (c == '0' || c == '#') {
                if (isAfterPoint) {
                    ++Decimals;
                    // Number signs before a zero count as well: "0.#0" asks for at least two
                    // decimals, "0.0#" for one.
                    if (c == '0') LeastDecimals = Decimals;
                } else {
                    ++Whole;
                    // From the first zero on every place is required: "#,##0" has four places, of
                    // which one has to be filled.
                    if (c == '0' || LeastWhole > 0) ++LeastWhole;
                }
            }
        });
    }
};

// Expects a number already rounded to the decimals of the layout. 1234.5 in "#,##0.00" has four
// whole digits and two decimals, one of them a filled-up zero, and gives "1,234.50".
void AppendSection(std::string& text, const Decimal& number, std::string_view section, const Layout& layout) {
    const int wholeDigits = std::max(number.Scale, layout.LeastWhole);
    const int decimals =
        std::max(static_cast<int>(number.Digits.size()) - number.Scale, layout.LeastDecimals);
    int place = layout.Whole;
    bool hasPoint = false;
    Walk(section, [&](char c, bool isLiteral) {
        if (isLiteral || (c != '0' && c != '#' && c != '.' && c != ',')) {
            text += c;
        } else if (c == '.') {
            // The point goes when no decimals follow: 3 in "0.##" is "3". The places after it are
            // still counted as decimals.
            if (!hasPoint && decimals > 0) text += '.';
            hasPoint = true;
            place = 0;
        } else if (c == ',') {
            return;
        } else if (hasPoint) {
            // Decimals run from -1 downwards. Number signs beyond the last digit that is needed
            // write nothing.
            if (--place >= -decimals) text += number.At(place);
        } else {
            // The first place takes all digits that have none of their own.
            const int first = place == layout.Whole ? std::max(wholeDigits, place) : place;
            // Each place writes the positions down to its own. For 12345 in "#,##0" the first of
            // four places writes 1 and 2, the others one digit each.
            --place;
            for (int position = first - 1; position >= place; --position) {
                // Places above the highest digit stay empty, and so does their comma: 7 in "#,##0"
                // is "7".
                if (position >= wholeDigits) continue;
                text += number.At(position);
                if (layout.HasThousands && position > 0 && position % 3 == 0) text += ',';
            }
        }
    });
}

void AppendNumber(std::string& text, Decimal number, std::string_view pattern) {
    const std::vector<std::string> sections = Sections(pattern);
    const bool hasOwnNegative = number.IsNegative && sections.size() > 1 && !sections[1].empty();
    std::size_t chosen = hasOwnNegative ? 1 : 0;
    // Rounding comes before the choice for zero, because it can make a zero: -0.04 in
    // "+0.0;-0.0;0" loses its only digit and takes the third section.
    number.RoundTo(Layout(sections[chosen]).Decimals);
    if (number.Digits.empty()) chosen = sections.size() > 2 && !sections[2].empty() ? 2 : 0;
    // A negative section brings its own sign, so -5 in "0;(0)" is "(5)". A number rounded to zero
    // has no minus.
    if (number.IsNegative && !number.Digits.empty() && !hasOwnNegative) text += '-';
    AppendSection(text, number, sections[chosen], Layout(sections[chosen]));
}

void AppendNumber(std::string& text, std::string_view scientific, std::string_view format, bool isInteger) {
    // A letter with a number of digits is short for a pattern.
    if (std::isalpha(static_cast<unsigned char>(format[0])) && format.size() <= 3 &&
        std::all_of(format.begin() + 1, format.end(), IsDigit)) {
        // Needs a format that is not empty, which AppendTo sees to. Where no digits can be read, D
        // falls back to one and F and N to two.
        const std::optional<int> digits = ParseInt(format.substr(1));
        // Clears the bit in which small and capital ASCII letters differ, so "f2" means "F2".
        const char kind = format[0] & ~('a' ^ 'A');
        if (kind == 'D' && isInteger) {
            // The minus is not counted among the digits: -5 as D2 is "-05".
            return AppendNumber(text, Decimal(scientific), std::string(std::max(digits.value_or(1), 1), '0'));
        }
        if (kind == 'F' || kind == 'N') {
            return AppendNumber(text, Decimal(scientific),
                                (kind == 'F' ? "0." : "#,##0.") + std::string(digits.value_or(2), '0'));
        }
        // Any other single letter ends here too, rather than being copied as the text of a
        // pattern.
        throw FormatError(fmt::format("The number {} cannot be written as \"{}\".", scientific, format));
    }
    AppendNumber(text, Decimal(scientific), format);
}

}  // namespace

void FormatArgument::AppendTo(std::string& text, std::string_view format) const {
    std::visit(
        [&]<class T>(const T& value) {
            if constexpr (std::is_same_v<T, std::string_view>) {
                text += value;
            } else if constexpr (std::is_same_v<T, Other>) {
                text += value.ToText(value.Value, format);
            } else if constexpr (std::is_floating_point_v<T>) {
                // Infinity and NaN have no digits for a pattern to place.
                if (format.empty() || !std::isfinite(value))
                    text += NumberToText(value);
                else {
                    std::array<char, 32> digits;  // as few as tell the number
                    // The shortest digits depend on the type: a float of 0.45 gives 4.5e-01, while
                    // widened to double it would show 0.44999998 and round down to 0.4. That is
                    // why floats are kept apart.
                    const auto end =
                        std::to_chars(digits.begin(), digits.end(), value, std::chars_format::scientific).ptr;
                    AppendNumber(text, {digits.data(), end}, format, false);
                }
            } else {
                if (format.empty())
                    text += std::to_string(value);
                else
                    AppendNumber(text, std::to_string(value), format, true);
            }
        },
        _value);
}

std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments) {
    std::string text;
    const auto fail = [&](std::string_view reason) {
        throw FormatError(fmt::format("The format \"{}\" {}.", format, reason));
    };
    for (std::size_t at = 0; at < format.size();) {
        const std::size_t brace = std::min(format.find_first_of("{}", at), format.size());
        text += format.substr(at, brace - at);
        if (brace == format.size()) break;
        // A doubled brace is text: "{{0}}" comes out as "{0}".
        if (brace + 1 < format.size() && format[brace + 1] == format[brace]) {
            text += format[brace];
            at = brace + 2;
            continue;
        }
        const std::size_t end = format.find('}', brace);
        // For a closing brace `end` is the brace itself, so the length below would wrap around if
        // this did not throw first.
        if (format[brace] == '}' || end == std::string_view::npos) fail("has a brace without its other half");
        const std::string_view item = format.substr(brace + 1, end - brace - 1);
        const std::size_t colon = std::min(item.find(':'), item.size());
        const std::optional<int> index = ParseInt(item.substr(0, colon));
        if (!index || *index < 0) fail("has no number of an argument in its braces");
        if (*index >= std::ssize(arguments))
            fail(fmt::format("asks for argument {}, which is missing", *index));
        // "1:00" passes "00" to the second argument. Without a colon the start is held at the end
        // of the item, which leaves an empty format.
        arguments[*index].AppendTo(text, item.substr(std::min(colon + 1, item.size())));
        at = end + 1;
    }
    return text;
}

}  // namespace ombrik
