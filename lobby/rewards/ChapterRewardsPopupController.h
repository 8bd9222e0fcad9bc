#pragma once

#include <functional>
#include <vector>

#include "framework/popups/Popup.h"
#include "items/rewards/Rewards.h"
#include "items/views/ShownRewards.h"

namespace ombrik {

class Button;

// What a finished chapter has given, and what is open now.
class ChapterRewardsPopupController : public Popup {
    DESCRIBED_CLASS(ChapterRewardsPopupController, Popup)

public:
    // `onCollect` follows the press on the button, which closes the popup first.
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
