#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Summons from each banner, and compares the results with the chances that the game displays. Returns the program's
// exit code.
int PlayPulls(const PlaytestOptions& options);

}  // namespace ombrik
