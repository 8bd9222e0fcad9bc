#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Kills the game at any moment of a run, most of all on its end screens, and starts it again. Returns the program's exit code.
int PlayKilledRuns(const PlaytestOptions& options);

}  // namespace ombrik
