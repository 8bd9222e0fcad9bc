#pragma once

#include "playtest/PlaytestOptions.h"

namespace ombrik {

// Watches a video or an ad at every place of the game that has one. Reports places without one, without a reward, and
// those that don't return to the game. If the ad network never answers, no reward may be paid. Returns the program's
// exit code.
int WalkThroughAds(const PlaytestOptions& options);

}  // namespace ombrik
