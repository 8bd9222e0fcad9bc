/*
 * Ends a message about a wrong name with a hint taken from the known ones. Slips measures how far
 * two names are apart, ignoring case, and FindNearest and FindLonger choose by it. DidYouMean
 * wants a near name, then tries a longer one, then lists up to twenty; OneIs takes the nearest at
 * any distance.
 */
#include "platform/data/Suggestion.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <utility>

namespace ombrik {

namespace {

char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c; }

// How many letters are wrong, missing, too many or swapped with their neighbour.
std::size_t Slips(std::string_view a, std::string_view b) {
    // Three rows of the table are enough. row[j] counts the slips between the first i letters of
    // `a` and the first j of `b`; `last` and `before` are the rows one and two letters earlier.
    std::vector<std::size_t> before, last, row(b.size() + 1);
    for (std::size_t j = 0; j <= b.size(); ++j) row[j] = j;
    for (std::size_t i = 1; i <= a.size(); ++i) {
        before = std::exchange(last, row);
        row[0] = i;
        for (std::size_t j = 1; j <= b.size(); ++j) {
            const bool isSame = Lower(a[i - 1]) == Lower(b[j - 1]);
            row[j] = std::min({last[j] + 1, row[j - 1] + 1, last[j - 1] + !isSame});
            const bool isSwapped =
                i > 1 && j > 1 && Lower(a[i - 1]) == Lower(b[j - 2]) && Lower(a[i - 2]) == Lower(b[j - 1]);
            // "lats" for "last" is one slip this way, not two.
            if (isSwapped) row[j] = std::min(row[j], before[j - 2] + 1);
        }
    }
    return row[b.size()];
}

// With fewer slips than `least`, or null.
const std::string* FindNearest(std::string_view wrong, const std::vector<std::string>& names,
                               std::size_t least) {
    const std::string* nearest = nullptr;
    for (const std::string& name : names) {
        const std::size_t slips = Slips(wrong, name);
        if (slips >= least) continue;
        // Later names have to be strictly better, so the first of equals stays.
        least = slips;
        nearest = &name;
    }
    return nearest;
}

// For a forgotten word: the shortest name that only has more letters, "levelPercentRange" for "levelRange".
const std::string* FindLonger(std::string_view wrong, const std::vector<std::string>& names) {
    const std::string* found = nullptr;
    for (const std::string& name : names) {
        if (name.size() > 2 * wrong.size() || (found && name.size() >= found->size())) continue;
        // True when all of `wrong` appears in order within the name: "levelRange" has 10 letters,
        // "levelPercentRange" 17, and they are 7 slips apart. For a shorter name the subtraction
        // wraps to a huge number that no count of slips reaches.
        if (Slips(wrong, name) == name.size() - wrong.size()) found = &name;
    }
    return found;
}

}  // namespace

std::string DidYouMean(std::string_view wrong, const std::vector<std::string>& names) {
    // Allows a slip for every three letters, but at least one: 1 for "abc", 3 for nine letters.
    // The added 1 is there because FindNearest wants fewer.
    const auto* nearest = FindNearest(wrong, names, std::max<std::size_t>(wrong.size() / 3, 1) + 1);
    if (!nearest && wrong.size() > 4) nearest = FindLonger(wrong, names);
    if (nearest) return "; did you mean \"" + *nearest + "\"?";
    if (names.empty() || names.size() > 20) return {};
    return fmt::format("; there are {}", fmt::join(names, ", "));
}

std::string OneIs(std::string_view wrong, const std::vector<std::string>& names) {
    const auto* nearest = FindNearest(wrong, names, std::string::npos);
    return nearest ? "; \"" + *nearest + "\" is one" : std::string();
}

}  // namespace ombrik
