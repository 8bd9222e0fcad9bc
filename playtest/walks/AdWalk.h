#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Asks for a video or meets an ad wherever the game has one, and names the places that show none, pay nothing, or don't give the
// game back. With a network that never answers nothing may be paid. Returns the program's exit code.
int WalkThroughAds(const PlaytestOptions& options);

}  // namespace ombrik
