#pragma once

#include <map>
#include <vector>

#include "playtest/levels/LevelFit.h"

namespace ombrik {

// What players of each skill won of a level, in percent, and what they should.
struct LevelShares {
    int Level = 1;
    double EnemyPower = 1;
    std::map<PlayerSkill, double> Won;
    std::map<PlayerSkill, FairShare> Fair;
};

// Prints how runs went, a row for each level. Coins, rerolls and all that follows are means of a run;
// hearts are those left after a won one, and the gap is the longest time for which any fight had no enemy to show.
struct LevelTable {
    static void PrintHeader();
    static void PrintRow(int level, const FairShare& fair, const std::vector<RunReport>& runs);
    // A line for all levels whose shares should be the same: over several levels chance evens out.
    static void PrintShares(const std::vector<LevelShares>& levels);
    // A line for each level, with the power of its enemies that this speaks of.
    static void PrintFit(const std::vector<LevelShares>& levels);
    // What part of each quest a run does.
    static void PrintQuests(const std::map<PlayerSkill, std::vector<RunReport>>& runs);
};

}  // namespace ombrik
