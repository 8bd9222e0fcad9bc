#pragma once

#include <vector>

#include "playtest/RunReport.h"

namespace ombrik {

// Prints how runs went, a row for each level. Coins, rerolls and all that follows are means of a run.
struct LevelTable {
    static void PrintHeader();
    static void PrintRow(int level, const std::vector<RunReport>& runs);
};

}  // namespace ombrik
