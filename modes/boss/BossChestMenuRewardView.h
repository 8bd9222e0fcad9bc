#pragma once

#include "items/rewards/Rewards.h"
#include "items/views/ARewardView.h"

namespace ombrik {

// The rewards of a boss's chest in a row. Set them before it is initialised.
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
