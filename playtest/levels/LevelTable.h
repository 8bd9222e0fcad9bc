#pragma once

#include <map>
#include <vector>

#include "playtest/levels/LevelFit.h"

namespace ombrik {

// The shares of a level that players of each skill have won and should win, in percent.
struct LevelShares {
    int Level = 1;
    double EnemyPower = 1;
    double Deck = 0;  // the mean power of decks there
    std::map<PlayerSkill, double> Won;
    std::map<PlayerSkill, FairShare> Fair;
};

// Prints the results of runs, a row for each level. Coins, rerolls and all columns behind them are means of a run.
// Hearts are counted at the end of won runs. The gap is the longest time of a fight without an enemy on the field.
struct LevelTable {
    static void PrintHeader();
    static void PrintRow(int level, const FairShare& fair, const std::vector<RunReport>& runs);
    // Prints a line for each fight that has a finale, such as "Wolf 8 plain 34 21 0.7 3 9": the level, the median and the
    // shortest time in seconds, the share of the enemies that had come, and the seconds without any of them, the median and
    // the most. "Wolf 8:5" is a fight before the last one.
    static void PrintFinales(const std::string& level, PlayerSkill skill, const std::vector<RunReport>& runs);
    // Prints a line for each group of levels that should have the same shares: more runs give a more exact result.
    static void PrintShares(const std::vector<LevelShares>& levels);
    // Prints a line for each level, with the enemies' power that would be right, and the power of decks.
    static void PrintFit(const std::vector<LevelShares>& levels);
    // Prints what part of each quest a run completes.
    static void PrintQuests(const std::map<PlayerSkill, std::vector<RunReport>>& runs);
};

}  // namespace ombrik
