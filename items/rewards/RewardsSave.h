/*
 * Holds the rewards that wait to be granted as a list in a ServerBaseData record.
 */
#pragma once

#include <vector>

#include "items/rewards/Rewards.h"
#include "persistence/ServerBaseData.h"

namespace ombrik {

class RewardsSave : public ServerBaseData {
    DESCRIBED_CLASS(RewardsSave, ServerBaseData)

public:
    std::vector<ombrik::PendingReward> PendingReward;
};

}  // namespace ombrik
