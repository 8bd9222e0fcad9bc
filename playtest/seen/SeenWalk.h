#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Writes down in playtest/seen what players see and get, in their words. The same game writes the same texts, so git tells
// what a change of the code has changed for them. Returns the program's exit code.
int WriteWhatIsSeen(const PlaytestOptions& options);

}  // namespace ombrik
