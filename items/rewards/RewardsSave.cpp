/*
 * Describes the one field of the save, its pending rewards.
 */
#include "items/rewards/RewardsSave.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(RewardsSave, PendingReward)

}  // namespace ombrik
