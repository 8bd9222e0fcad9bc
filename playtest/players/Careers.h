#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Plays whole careers from new accounts. Players win, lose and spend their pay until they have won 80 levels, the
// campaign's boards three times. Prints how many tries each level took. Returns the program's exit code.
int PlayCareers(const PlaytestOptions& options);

}  // namespace ombrik
