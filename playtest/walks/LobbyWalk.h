#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

class PlayedGame;

// Opens the pages and popups of the lobby, in several shapes of the screen and with the longest texts, and reports
// what is wrong with them. Returns the program's exit code.
int WalkThroughLobby(const PlaytestOptions& options);

// Opens them for a moment each, to find errors that appear in the log.
void HurryThroughLobby(PlayedGame& game);

}  // namespace ombrik
