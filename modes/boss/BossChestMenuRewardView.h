#pragma once

#include "items/rewards/Rewards.h"
#include "items/views/ARewardView.h"

namespace ombrik {

// The row of rewards of a boss's chest. Whoever initialises it says first which.
class BossChestMenuRewardView : public ARewardView {
    DESCRIBED_CLASS(BossChestMenuRewardView, ARewardView)

public:
    void SetRewards(const std::vector<IReward>& rewards) { _rewards = rewards; }

protected:
    std::vector<std::shared_ptr<ItemDrop>> GetRewardViews() override;

private:
    std::vector<IReward> _rewards;
};

}  // namespace ombrik
