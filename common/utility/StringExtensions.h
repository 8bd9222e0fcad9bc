#pragma once

#include <optional>
#include <string_view>

namespace ombrik {

// Numbers out of texts, the same in every language; blanks around them are allowed. Without a default, a text
// that is no number is logged and raises a FormatError.
class StringExtensions {
public:
    static int ToInt(std::string_view text, std::optional<int> defaultValue = std::nullopt);
    static float ToFloat(std::string_view text, std::optional<float> defaultValue = std::nullopt);
    static double ToDouble(std::string_view text, std::optional<double> defaultValue = std::nullopt);
};

}  // namespace ombrik
