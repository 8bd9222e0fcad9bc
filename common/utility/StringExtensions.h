#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ombrik {

class StringExtensions {
public:
    // Numbers out of texts, the same in every language; blanks around them are allowed. Without a default, a text
    // that is no number is logged and raises a FormatError.
    static int ToInt(std::string_view text, std::optional<int> defaultValue = std::nullopt);
    static float ToFloat(std::string_view text, std::optional<float> defaultValue = std::nullopt);
    static double ToDouble(std::string_view text, std::optional<double> defaultValue = std::nullopt);

    static std::vector<std::string> Split(std::string_view text, char separator);  // without the empty parts
};

}  // namespace ombrik
