/*
 * Escapes byte by byte, so a character of several UTF-8 bytes gives several escapes: "é" becomes
 * "%C3%A9". The cast keeps bytes from 0x80 up from being formatted as negative numbers.
 */
#include "platform/system/Url.h"

#include <fmt/format.h>

#include <cstdint>

namespace ombrik {

std::string EscapeUrl(std::string_view text) {
    std::string result;
    for (const char c : text) {
        const bool isPlain = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
                             c == '-' || c == '.' || c == '_' || c == '~';
        if (isPlain)
            result += c;
        else
            result += fmt::format("%{:02X}", std::uint8_t(c));
    }
    return result;
}

}  // namespace ombrik
