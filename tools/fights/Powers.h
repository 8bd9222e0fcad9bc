#pragma once

#include <string>

namespace ombrik {

// Measures the perks and abilities whose names begin with `name` (all, if it is empty), by duels with `seeds` different
// seeds and on boards. Prints the results, and returns how many of them aren't fair.
int JudgePowers(const std::string& name, int seeds, int firstSeed);

}  // namespace ombrik
