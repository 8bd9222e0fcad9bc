#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Begins anew and plays by taps alone, runs and lobby in turn, until he has summoned, equipped and fed a gear and bought a skill.
// Returns the program's exit code.
int PlayNewcomer(const PlaytestOptions& options);

}  // namespace ombrik
