/*
 * Turns text into numbers and lists. The three conversions differ only in the parser and the
 * result type; Choose then decides between the parsed number, the default and an error.
 */
#include "common/utility/StringExtensions.h"

#include <ranges>

#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"

namespace ombrik {
namespace {

// A parsed number wins over the default, and a default keeps a failure silent: "abc" with default
// 0 gives 0 and no log entry. Parsed may be wider than Number, as for floats, which are parsed as
// double and then narrowed.
template <class Number, class Parsed>
Number Choose(std::string_view text, std::optional<Parsed> parsed, std::optional<Number> defaultValue,
              std::string_view typeName) {
    if (parsed) return static_cast<Number>(*parsed);
    if (defaultValue) return *defaultValue;
    const std::string message = Format("Cannot convert {0} to {1}", text, typeName);
    Log::Error(message);
    throw FormatError(message);
}

}  // namespace

int StringExtensions::ToInt(std::string_view text, std::optional<int> defaultValue) {
    return Choose(text, ParseInt(text), defaultValue, "int");
}

float StringExtensions::ToFloat(std::string_view text, std::optional<float> defaultValue) {
    return Choose(text, ParseDouble(text), defaultValue, "float");
}

double StringExtensions::ToDouble(std::string_view text, std::optional<double> defaultValue) {
    return Choose(text, ParseDouble(text), defaultValue, "double");
}

std::vector<std::string> StringExtensions::Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (const auto part : std::views::split(text, separator)) {
        // Separators at the ends or side by side leave empty parts: "a,,b," gives "a" and "b", and
        // an empty text gives an empty list.
        if (!part.empty()) parts.emplace_back(part.begin(), part.end());
    }
    return parts;
}

}  // namespace ombrik
