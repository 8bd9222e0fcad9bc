/*
 * Decides whether a name is refused. The name is folded for case and its digits are read as
 * letters; then one list is searched in it with the underscores removed, so that "b_a_d" is found
 * as "bad", and the other is compared with the parts between underscores. A name that looks like a
 * web address is refused too.
 */
#include "lobby/profile/ProfanityFilter.h"

#include <unicode/unistr.h>

#include <algorithm>
#include <map>

#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Split.h"

namespace ombrik {

DESCRIBE(ProfanityFilter, _words, _wholeWords)

namespace {

// Digits stand for letters only beside one: "sh1t", but not "455".
std::string Plain(const std::string& text) {
    static const std::map<char, char> letters{{'0', 'o'}, {'1', 'i'}, {'3', 'e'},
                                              {'4', 'a'}, {'5', 's'}, {'7', 't'}};
    std::string plain;
    icu::UnicodeString::fromUTF8(text).foldCase().toUTF8String(plain);
    const auto read = [](auto sign, auto end) {
        // Anything but a digit or an underscore counts as a letter here, and so does a digit once
        // replaced: "l337" becomes "leet" in one pass. The pass from the end reaches digits in
        // front of a letter, as in "1dea".
        for (bool isBesideLetter = false; sign != end; ++sign) {
            if (const auto found = letters.find(*sign); isBesideLetter && found != letters.end())
                *sign = found->second;
            isBesideLetter = *sign != '_' && (*sign < '0' || *sign > '9');
        }
    };
    read(plain.begin(), plain.end());
    read(plain.rbegin(), plain.rend());
    return plain;
}

bool HasAddress(const std::string& text) {
    const std::size_t dot = text.find('.');
    // The first dot needs a character before it and two after it: "a.io" counts, "J.R" doesn't.
    return dot != std::string::npos && dot > 0 && dot + 2 < text.size();
}

}  // namespace

bool ProfanityFilter::IsBad(const std::string& text) {
    const auto filter = Assets::Load<ProfanityFilter>("profile/BadWords");
    const std::string plain = Plain(text);
    std::string joined = plain;
    std::erase(joined, '_');
    const auto isIn = [&](const std::string& word) { return joined.find(word) != std::string::npos; };
    const auto parts = Split(plain, '_');
    const auto standsAlone = [&](const std::string& word) {
        return std::ranges::find(parts, word) != parts.end();
    };
    return HasAddress(text) || std::ranges::any_of(filter->_words, isIn) ||
           std::ranges::any_of(filter->_wholeWords, standsAlone);
}

}  // namespace ombrik
