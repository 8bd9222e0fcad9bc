#include "platform/data/Base64.h"

#include <array>
#include <cstdint>

#include "platform/core/Error.h"

namespace ombrik {
namespace {

constexpr std::string_view Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

constexpr std::array<std::int8_t, 256> Values = [] {
    std::array<std::int8_t, 256> result{};
    result.fill(-1);
    for (std::size_t i = 0; i < Alphabet.size(); ++i) result[std::uint8_t(Alphabet[i])] = std::int8_t(i);
    result['-'] = 62;
    result['_'] = 63;
    return result;
}();

}  // namespace

std::string EncodeBase64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const std::string_view group = bytes.substr(i, 3);
        std::uint32_t bits = 0;
        for (std::size_t k = 0; k < 3; ++k)
            bits = bits << 8 | (k < group.size() ? std::uint8_t(group[k]) : 0);
        for (std::size_t k = 0; k < 4; ++k) {
            text += k <= group.size() ? Alphabet[bits >> (18 - 6 * k) & 63] : '=';
        }
    }
    return text;
}

std::string DecodeBase64(std::string_view text) {
    while (text.ends_with('=')) text.remove_suffix(1);
    std::string bytes;
    bytes.reserve(text.size() * 3 / 4);
    std::uint32_t bits = 0;
    int count = 0;  // of the bits that no byte has taken yet
    for (const char c : text) {
        const int value = Values[std::uint8_t(c)];
        if (value < 0) throw FormatError("This text is not Base64.");
        bits = bits << 6 | std::uint32_t(value);
        count += 6;
        if (count >= 8) {
            count -= 8;
            bytes += char(bits >> count);
        }
    }
    if (count == 6) throw FormatError("This Base64 text is cut off.");
    return bytes;
}

}  // namespace ombrik
