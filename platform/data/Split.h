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

// Adds a part to a text that lists several.
inline void AddToList(std::string& list, std::string_view part, std::string_view separator = ",") {
    if (!list.empty()) list += separator;
    list += part;
}

// Without the blanks at both ends. The view points into the text.
inline std::string_view TrimView(std::string_view text) {
    constexpr const char* blanks = " \t\r\n";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}
inline std::string Trim(const std::string& text) { return std::string(TrimView(text)); }

}  // namespace ombrik
