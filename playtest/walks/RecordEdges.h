#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Damages a rich account, one record after another: all its numbers stand at one of their edges. Then the game has to start, to
// show its pages and to begin a run. Names the records that break it. Returns the program's exit code.
int PlayEdges(const PlaytestOptions& options);

}  // namespace ombrik
