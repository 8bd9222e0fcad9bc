#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Lets players touch everything with two hasty fingers, in all phases, some minutes each. Whatever they bring about has to go well:
// no error, one fight at a time, and no coin from nowhere. Returns the program's exit code.
int PlayFingers(const PlaytestOptions& options);

}  // namespace ombrik
