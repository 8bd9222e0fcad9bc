#pragma once

#include <map>
#include <vector>

#include "playtest/PlaytestOptions.h"
#include "playtest/levels/RunReport.h"

namespace ombrik {

// Plays each level several times, and prints a table. If something goes wrong in a run, prints what it was and how to
// repeat the run, and ends. Returns the program's exit code.
int PlayLevels(const PlaytestOptions& options);

// Plays the same runs without printing a table, and returns their reports. Raises an Error when something goes wrong.
std::map<PlayerSkill, std::vector<RunReport>> PlayRuns(const PlaytestOptions& options);

}  // namespace ombrik
