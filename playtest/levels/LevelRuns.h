#pragma once

#include <map>
#include <vector>

#include "playtest/PlaytestOptions.h"
#include "playtest/levels/RunReport.h"

namespace ombrik {

// Plays each level so many times and prints a table. The first run in which something goes wrong ends it: then it prints what,
// and how to repeat that run. Returns the program's exit code.
int PlayLevels(const PlaytestOptions& options);

// The same runs without a table: what each of them was like. Raises an Error when something goes wrong.
std::map<PlayerSkill, std::vector<RunReport>> PlayRuns(const PlaytestOptions& options);

}  // namespace ombrik
