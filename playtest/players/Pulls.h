#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Summons from each banner, and compares what comes with the chances that players are shown. Returns the program's exit code.
int PlayPulls(const PlaytestOptions& options);

}  // namespace ombrik
