#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Opens the pages and popups of the lobby one after another, in several shapes of the screen and with the longest texts, and names
// what is wrong with them. Returns the program's exit code.
int WalkThroughLobby(const PlaytestOptions& options);

}  // namespace ombrik
