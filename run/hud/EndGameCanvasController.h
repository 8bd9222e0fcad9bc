#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/popups/Popup.h"
#include "items/rewards/Rewards.h"

namespace ombrik {

class Animator;
class Image;
class ChestProgressBarView;
class RewardView;
class Text;
class UIProgressBar;

// The popup at the end of a run: shows how far the player came and what he has earned. The lobby grants these rewards.
class EndGameCanvasController : public Popup {
    DESCRIBED_CLASS(EndGameCanvasController, Popup)

public:
    void SetProgress(float progress);  // 0 to 1; the bar moves there
    void SetOnContinue(std::function<void()> onContinue) { _onContinue = std::move(onContinue); }
    virtual void OnCollectPressed() { Leave(); }

protected:
    void OnOpen() override;
    void OnClose() override;

    virtual bool CanMultiplyRewards() const { return false; }
    void RefreshRewards(bool isMultipliable);
    void DoubleRewards();
    void Leave();  // further calls do nothing

    const std::vector<PendingReward>& PendingRewards() const { return _pendingRewards; }
    const Ref<SceneObject>& RewardsContainer() const { return _rewardsContainer; }
    Vec2 RewardSize() const { return _rewardSize; }

private:
    void ShowTitle();
    void ShowChestProgress();
    void ReleaseViews();

    Vec2 _rewardSize{200, 200};
    Ref<SceneObject> _rewardsContainer;
    Ref<SceneObject> _noRewardsGraphics;
    Ref<SceneObject> _rewardText;
    std::vector<Ref<SceneObject>> _collectButtons;
    Ref<SceneObject> _continueButton;  // shown if there is nothing to collect
    Ref<UIProgressBar> _slider;
    Ref<Text> _progressText;
    Ref<Animator> _characterMovementAnimator;
    Ref<Text> _missionText;
    Ref<ChestProgressBarView> _chestProgressBar;
    // How far the run went, as what it did for the next chest; only there if it did something.
    Ref<SceneObject> _waveChestProgressBarRoot;
    Ref<Image> _waveChestProgressBarFill;

    std::function<void()> _onContinue;
    std::vector<PendingReward> _pendingRewards;
    std::vector<Ref<RewardView>> _views;
};

}  // namespace ombrik
