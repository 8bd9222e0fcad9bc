#pragma once

#include "items/rewards/Rewards.h"
#include "persistence/PlayerLevel.h"

namespace ombrik {

// Gems take the place of what the player can't use, such as food once all his gears are finished: as many as the shop asks for
// that many coins.
PendingReward ToUseful(PendingReward reward, int level = PlayerLevel());

}  // namespace ombrik
