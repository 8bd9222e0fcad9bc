#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "items/rewards/Rewards.h"

namespace ombrik {

// Lists what was granted: an icon and an amount each.
class RewardsPopup : public Popup {
    DESCRIBED_CLASS(RewardsPopup, Popup)

public:
    void Initialize(const RewardData& reward) { Add(reward.Item->Icon(), reward.Amount); }
    void Initialize(const std::vector<RewardData>& rewards);
    void Initialize(const std::vector<RewardAmountPair>& rewards);
    void Initialize(const std::vector<PendingReward>& rewards);
    void Initialize(const std::vector<IReward>& rewards);

private:
    void Add(const Ref<Sprite>& icon, double amount);

    Ref<SceneObject> _gridRoot;
    Ref<SceneObject> _itemViewPrefab;  // has an Image and a Text
};

}  // namespace ombrik
