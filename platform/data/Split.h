#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace ombrik {

// The parts between the separators, the empty ones too.
inline std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (std::size_t at = 0; at <= text.size();) {
        const std::size_t end = std::min(text.find(separator, at), text.size());
        parts.emplace_back(text.substr(at, end - at));
        at = end + 1;
    }
    return parts;
}

// Without the blanks at both ends.
inline std::string Trim(std::string text) {
    constexpr const char* blanks = " \t\r";
    text.erase(0, std::min(text.find_first_not_of(blanks), text.size()));
    text.erase(text.find_last_not_of(blanks) + 1);
    return text;
}

}  // namespace ombrik
