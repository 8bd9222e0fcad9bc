#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Damages the records of a rich account, one after another, by replacing all numbers by an extreme value.
// The game must still start, show its pages and begin a run. Prints the records for which it doesn't. Returns the
// program's exit code.
int PlayEdges(const PlaytestOptions& options);

}  // namespace ombrik
