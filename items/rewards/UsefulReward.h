#pragma once

#include "items/rewards/Rewards.h"

namespace ombrik {

// Gems take the place of what the player has no use for any more, such as food once all his gears are finished.
PendingReward ToUseful(PendingReward reward);

}  // namespace ombrik
