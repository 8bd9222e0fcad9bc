#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Uses all developers' tools in the lobby and in a run, in several shapes of the screen, and reports what is wrong
// with them. Returns the program's exit code.
int WalkThroughDebugTools(const PlaytestOptions& options);

}  // namespace ombrik
