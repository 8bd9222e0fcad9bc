#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

class PlayedGame;

// Opens the pages and popups of the lobby one after another, in several shapes of the screen and with the longest texts, and names
// what is wrong with them. Returns the program's exit code.
int WalkThroughLobby(const PlaytestOptions& options);

// Opens the same ones for a moment each, and looks at nothing: whatever breaks is in the log.
void HurryThroughLobby(PlayedGame& game);

}  // namespace ombrik
