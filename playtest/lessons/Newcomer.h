#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Begins anew and plays by what he sees, runs and lobby in turn, until every lesson has come, and he has tried what no lesson leads
// to. Says how long each has held him, and names what is wrong on the screen meanwhile, in six shapes and several languages.
// `Stops` are lessons that are played alone. Returns the program's exit code.
int PlayNewcomer(const PlaytestOptions& options);

// Plays on, wherever he is, until all that is done. Raises an Error if that never comes.
void LearnEverything(PlayedGame& game, int seed);

}  // namespace ombrik
