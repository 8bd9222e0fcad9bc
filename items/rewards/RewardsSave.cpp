#include "items/rewards/RewardsSave.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PendingReward, Id, (Amount, "A"), (Location, "L"))
DESCRIBE(RewardsSave, PendingReward)

}  // namespace ombrik
