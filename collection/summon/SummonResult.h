#pragma once

#include <memory>
#include <vector>

#include "items/rewards/Rewards.h"

namespace ombrik {

struct SummonResult {
    std::vector<RewardData> Rewards;              // broken gears too
    std::vector<std::shared_ptr<Item>> NewItems;  // received for the first time
    std::vector<std::shared_ptr<Item>> Broken;    // duplicates that became gear experience
};

}  // namespace ombrik
