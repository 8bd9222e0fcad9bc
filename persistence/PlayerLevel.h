#pragma once

namespace ombrik {

// The levels that the player has reached, over all chapters.
int PlayerLevel();

}  // namespace ombrik
