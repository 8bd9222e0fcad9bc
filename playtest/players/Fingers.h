#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Lets players touch random places with two fast fingers, in all phases of the game, for some minutes each. There must
// be no errors, only one fight at a time, and no coins without a reason. Returns the program's exit code.
int PlayFingers(const PlaytestOptions& options);

}  // namespace ombrik
