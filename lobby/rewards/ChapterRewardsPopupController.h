#pragma once

#include <functional>
#include <vector>

#include "framework/popups/Popup.h"
#include "items/rewards/Rewards.h"
#include "items/views/ShownRewards.h"

namespace ombrik {

class AudioSource;
class Button;
class Prize;
class Sprite;

// The chest of a finished chapter opens: the player sees his rewards one after the other, and what the chapter has unlocked.
class ChapterRewardsPopupController : public Popup {
    DESCRIBED_CLASS(ChapterRewardsPopupController, Popup)

public:
    // `onCollect` is called when the player has pressed the button and the popup has closed. That comes after all rewards.
    void Initialize(const std::vector<RewardData>& rewards, std::function<void()> onCollect);

    void OnCreated() override;

protected:
    void OnClose() override;

private:
    Routine Deal();

    Vec2 _rewardSize{180, 180};
    Ref<SceneObject> _rewardContainer;
    Ref<Button> _collect;
    Ref<Sprite> _chest;
    Ref<Prize> _prize;
    Ref<AudioSource> _opens, _pops;
    ShownRewards _rewardViews;
    std::vector<Ref<SceneObject>> _toDeal;
};

}  // namespace ombrik
