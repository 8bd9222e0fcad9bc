#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

namespace ombrik {

// Tables of remote records have an entry for each level, wave or chapter.

// A table that follows straight lines between the given entries, from "0:..." to the last one:
// "0:10 2:20 3:21" gives 10, 15, 20, 21.
template <class Number = int>
std::vector<Number> TableThrough(const std::string& entries);

// The entry at that index, the first or last one for an index outside, 0 in an empty table.
template <class Number>
Number EntryAt(const std::vector<Number>& table, int index) {
    if (table.empty()) return 0;
    return table[std::clamp(index, 0, static_cast<int>(table.size()) - 1)];
}

// The price of a revive after that many deaths; empty when no further one is sold.
inline std::optional<int> RevivePriceOf(const std::vector<int>& prices, int deathCount) {
    if (deathCount < 1 || deathCount > static_cast<int>(prices.size())) return std::nullopt;
    return prices[deathCount - 1];
}

}  // namespace ombrik
