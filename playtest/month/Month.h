#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Lets players of new accounts visit the game several times a day, for `Days` days. Some of their games are killed, and in
// half of the nights the phone only sleeps. Each start must find what the player owned, a sleep must bring what a start brings,
// errands must be possible again after their time, and no button may be without effect. Prints a table of the days, and
// returns the program's exit code.
int PlayMonth(const PlaytestOptions& options);

}  // namespace ombrik
