#pragma once

#include "run/hud/EndGameCanvasController.h"

namespace ombrik {

class RewardedADButtonController;

// The popup for a won run. From a certain level on a video doubles the rewards.
class WinGameCanvasController : public EndGameCanvasController {
    DESCRIBED_CLASS(WinGameCanvasController, EndGameCanvasController)

public:
    void OnCollectPressed() override;

    void OnCreated() override;

protected:
    void OnOpen() override;
    void OnClose() override;
    bool CanMultiplyRewards() const override;

private:
    void OnMultiplyCompleted(bool isEarned);
    void ShowUnlockedFeatures();

    Ref<SceneObject> rewardedADParent, notRewardedADParent;  // two groups of buttons, of which one is shown
    Ref<RewardedADButtonController> _collectX2Button;
    std::vector<Ref<RewardView>> _additionalViews;  // show features that the victory has unlocked
};

// Whether the player has reached the level from which rewards can be doubled.
struct RewardMechanicHelpers {
    static bool RewardsAreActive();
};

}  // namespace ombrik
