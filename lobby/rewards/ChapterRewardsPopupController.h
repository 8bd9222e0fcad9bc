#pragma once

#include <functional>
#include <vector>

#include "framework/popups/Popup.h"
#include "items/rewards/Rewards.h"
#include "items/views/ShownRewards.h"

namespace ombrik {

class Button;

// Shows the rewards of a finished chapter, and what it has unlocked.
class ChapterRewardsPopupController : public Popup {
    DESCRIBED_CLASS(ChapterRewardsPopupController, Popup)

public:
    // `onCollect` is called when the player has pressed the button and the popup has closed.
    void Initialize(const std::vector<RewardData>& rewards, std::function<void()> onCollect);

    void OnCreated() override;

protected:
    void OnClose() override;

private:
    Vec2 _rewardSize{220, 220};
    Ref<SceneObject> _rewardContainer;
    Ref<Button> _collect;
    ShownRewards _rewardViews;
};

}  // namespace ombrik
