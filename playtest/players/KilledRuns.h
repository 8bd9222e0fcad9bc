#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Kills games at random moments of a run, most often on its end screens, and starts them again. Returns the program's
// exit code.
int PlayKilledRuns(const PlaytestOptions& options);

}  // namespace ombrik
