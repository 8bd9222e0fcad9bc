#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace ombrik {

// Compares names of code and files: only the letters A to Z have two cases.
inline bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [&](char x, char y) { return lower(x) == lower(y); });
}

// The letters of English alone: for keys and names.
inline std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) {
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    }
    return lower;
}

// Of a text for players, in all languages that we write in Latin letters. Its tags stay as they are.
inline std::string ToUpper(std::string text) {
    bool isTag = false;
    for (size_t i = 0; i < text.size(); ++i) {
        isTag = text[i] == '<' || (isTag && text[i] != '>');
        if (isTag) continue;
        auto& letter = reinterpret_cast<unsigned char&>(text[i]);
        const bool isAccented = i > 0 && text[i - 1] == '\xC3' &&  // à to þ, without ÷
                                letter >= 0xA0 && letter <= 0xBE && letter != 0xB7;
        if ((letter >= 'a' && letter <= 'z') || isAccented) letter -= 0x20;
    }
    return text;
}

}  // namespace ombrik
