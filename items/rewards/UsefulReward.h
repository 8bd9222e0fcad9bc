#pragma once

#include <utility>

#include "items/rewards/Rewards.h"

namespace ombrik {

// Gems take the place of what the player has no use for any more, such as food once all his gears are finished.
PendingReward ToUseful(PendingReward reward);
// The same for what runs and chapters pay: there green coins come by the thousand, and few gems take their place.
std::pair<ItemNames, int> PayOf(ItemNames id, int amount);

}  // namespace ombrik
