#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Plays each level so many times and prints a table. The first run in which something goes wrong ends it: then it prints what,
// and how to repeat that run. Returns the program's exit code.
int PlayLevels(const PlaytestOptions& options);

}  // namespace ombrik
