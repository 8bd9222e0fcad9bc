#pragma once

#include <map>
#include <vector>

#include "playtest/levels/LevelFit.h"

namespace ombrik {

// Prints how runs went, a row for each level. Coins, rerolls and all that follows are means of a run;
// hearts are those left after a won one, and the gap is the longest time for which any fight had no enemy to show.
struct LevelTable {
    static void PrintHeader();
    static void PrintRow(int level, const FairShare& fair, const std::vector<RunReport>& runs);
    // What part of each quest a run does.
    static void PrintQuests(const std::map<PlayerSkill, std::vector<RunReport>>& runs);
};

}  // namespace ombrik
