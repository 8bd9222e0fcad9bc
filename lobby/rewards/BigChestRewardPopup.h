#pragma once

#include "framework/popups/Popup.h"
#include "items/rewards/Rewards.h"
#include "items/views/ShownRewards.h"

namespace ombrik {

// Shows the contents of a big chest before it is opened.
class BigChestRewardPopup : public Popup {
    DESCRIBED_CLASS(BigChestRewardPopup, Popup)

public:
    void AnimateRewards(const std::vector<IReward>& rewards, bool isLocked);
    void ReleaseRewardViews() { _rewardViewHandles.Release(); }

protected:
    void OnClose() override { ReleaseRewardViews(); }

private:
    Ref<SceneObject> _container;
    Vec2 _rewardViewSize{220, 220};
    ShownRewards _rewardViewHandles;
};

}  // namespace ombrik
