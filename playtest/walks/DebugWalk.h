#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Opens all of the developers' tools with the mouse, in the lobby and in a run, in several shapes of the screen, and names what is
// wrong with them. Returns the program's exit code.
int WalkThroughDebugTools(const PlaytestOptions& options);

}  // namespace ombrik
