#pragma once

#include "framework/popups/Popup.h"
#include "items/views/ShownRewards.h"

namespace ombrik {

// Shows the rewards at the end of the chapter.
class ChestRewardPopup : public Popup {
    DESCRIBED_CLASS(ChestRewardPopup, Popup)

protected:
    void OnOpen() override;
    void OnClose() override { _rewardViewHandles.Release(); }

private:
    void AnimateRewards();
    void AdditionalRewardsDisplay();

    Ref<SceneObject> _container;
    Vec2 _rewardViewSize{220, 220};
    ShownRewards _rewardViewHandles;
};

}  // namespace ombrik
