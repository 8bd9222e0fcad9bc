#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

namespace ombrik {

// Amounts of all that a player has, by name. The times for which they hold are left out.
using Belongings = std::map<std::string, double>;
Belongings ReadBelongings();
std::vector<std::string> Differences(const Belongings& before, Belongings now);  // "Diamonds +20"

// What a killed game would forget, because nobody has saved that record since.
std::set<std::string> ReadUnsaved();

}  // namespace ombrik
