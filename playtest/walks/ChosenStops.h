#pragma once

#include <fmt/ranges.h>

#include <algorithm>
#include <string>
#include <vector>

#include "platform/core/Error.h"
#include "platform/data/Suggestion.h"

namespace ombrik {

// Raises an Error for a name that isn't among the known ones.
inline void RequireKnown(const std::vector<std::string>& names, const std::vector<std::string>& known) {
    for (const std::string& name : names) {
        if (std::ranges::find(known, name) != known.end()) continue;
        const std::string nearest = DidYouMean(name, known);
        throw Error(
            fmt::format("There is no stop \"{}\"{}", name,
                        nearest.empty() ? fmt::format("; there are {}", fmt::join(known, ", ")) : nearest));
    }
}

// Removes all stops that aren't named. Without names all stay.
template <class Stop>
void KeepChosen(std::vector<Stop>& stops, const std::vector<std::string>& names) {
    if (names.empty()) return;
    std::vector<std::string> known;
    for (const Stop& stop : stops) known.emplace_back(stop.Name);
    RequireKnown(names, known);
    std::erase_if(stops,
                  [&](const Stop& stop) { return std::ranges::find(names, stop.Name) == names.end(); });
}

}  // namespace ombrik
