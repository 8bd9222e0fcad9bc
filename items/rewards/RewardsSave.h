#pragma once

#include <vector>

#include "items/ItemNames.h"
#include "persistence/ServerBaseData.h"

namespace ombrik {

// A reward that was earned and waits to be granted.
struct PendingReward {
    DESCRIBED_RECORD(PendingReward)
    ItemNames Id{};
    double Amount = 0;
    int Location = 0;  // a TransactionLocation

    bool operator==(const PendingReward&) const = default;
};

class RewardsSave : public ServerBaseData {
    DESCRIBED_CLASS(RewardsSave, ServerBaseData)

public:
    std::vector<ombrik::PendingReward> PendingReward;
};

}  // namespace ombrik
