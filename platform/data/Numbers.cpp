/*
 * Turns numbers into text and back through std::to_chars and std::from_chars, which ignore the
 * locale, and rounds to decimals. Both NumberToText overloads share ToText and differ in the size
 * at which an exponent appears. The parsers share Parse, which strips the text with Bare and then
 * wants all of it used up.
 */
#include "platform/data/Numbers.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace ombrik {

namespace {

// `usualDigits`: with how many digits a number may be written out that needs fewer.
std::string ToText(auto value, int usualDigits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    // Catches negative zero too, which would otherwise keep its sign.
    if (value == 0) return "0";
    std::array<char, 32> buffer;
    const auto end = std::to_chars(buffer.begin(), buffer.end(), value, std::chars_format::scientific).ptr;
    const std::string_view text(buffer.data(), end - buffer.data());  // "-1.25e+03"
    const std::size_t e = text.find('e');
    int exponent = 0;
    // std::from_chars takes a minus but no plus, so a plus is stepped over: "e+03" is read from
    // "03", "e-06" from "-06".
    std::from_chars(text.data() + e + (text[e + 1] == '+' ? 2 : 1), end, exponent);
    const std::string_view mantissa = text.substr(0, e);
    const auto digits =
        static_cast<int>(std::ranges::count_if(mantissa, [](char c) { return c >= '0' && c <= '9'; }));
    // With 15 usual digits, 1e14 is written out and 1e15 becomes "1E+15"; 0.0001 is written out
    // and 0.00001 becomes "1E-05". A number with 17 digits may be written out up to exponent 16.
    if (exponent < -4 || exponent >= std::max(digits, usualDigits)) {
        const std::string power = std::to_string(std::abs(exponent));
        return std::string(mantissa) + (exponent < 0 ? "E-" : "E+") + (power.size() < 2 ? "0" : "") + power;
    }
    std::array<char, 64> plain;
    return {plain.data(), std::to_chars(plain.begin(), plain.end(), value, std::chars_format::fixed).ptr};
}

// Without the blanks around it and a leading plus.
std::string_view Bare(std::string_view text) {
    const auto isBlank = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    // "+-5" keeps its plus, so that std::from_chars refuses it instead of reading -5.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    return text;
}

template <class T>
std::optional<T> Parse(std::string_view text) {
    text = Bare(text);
    T value{};
    const auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    // An empty text and one out of range set an error; "12x" sets none but stops before the end.
    if (result.ec != std::errc() || result.ptr != text.data() + text.size()) return std::nullopt;
    return value;
}

}  // namespace

double Round(double value, int decimals) {
    static constexpr double Powers[] = {1e0, 1e1, 1e2,  1e3,  1e4,  1e5,  1e6,  1e7,
                                        1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
    // Written with a negation so that not-a-number returns here as well.
    if (!(std::abs(value) < 1e16)) return value;  // no decimals there
    const double power = Powers[std::clamp(decimals, 0, 15)];
    // 0.125 to two decimals becomes 12.5, then 12, then 0.12.
    return Round(value * power) / power;
}

std::string NumberToText(double value) { return ToText(value, 15); }
std::string NumberToText(float value) { return ToText(value, 7); }

std::optional<int> ParseInt(std::string_view text) { return Parse<int>(text); }
std::optional<std::int64_t> ParseInt64(std::string_view text) { return Parse<std::int64_t>(text); }
std::optional<double> ParseDouble(std::string_view text) {
    const auto value = Parse<double>(text);
    return value && std::isfinite(*value) ? value : std::nullopt;  // "inf" and "nan" are no numbers
}

}  // namespace ombrik
