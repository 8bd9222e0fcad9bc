#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Kills a run of the campaign, of a boss and of the tower in the workshop and in the fight, takes it up again by touches,
// and names whatever isn't as it was. Returns the program's exit code.
int WalkThroughInterruptedRuns(const PlaytestOptions& options);

}  // namespace ombrik
