#pragma once

#include "run/hud/EndGameCanvasController.h"

namespace ombrik {

class RewardedADButtonController;

// Victory. From some level on a video doubles what was earned.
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

    Ref<SceneObject> rewardedADParent, notRewardedADParent;  // two groups of buttons
    Ref<RewardedADButtonController> _collectX2Button;
    std::vector<Ref<RewardView>> _additionalViews;  // of features that are open now
};

// Whether the player has come far enough to have his rewards multiplied.
struct RewardMechanicHelpers {
    static bool RewardsAreActive();
};

}  // namespace ombrik
