#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "items/rewards/Rewards.h"

namespace ombrik {

class Animator;
class AudioSource;
class Prize;
class RewardView;
class Sprite;
class Text;

// Gives the rewards for a beaten mini-boss or structure, one after the other, out of the chest that fell from it. The player
// owns each once he has claimed it.
class MiniBossCanvasController : public Popup {
    DESCRIBED_CLASS(MiniBossCanvasController, Popup)

public:
    void Initialize(const Ref<Sprite>& head, bool isChest);
    void OnClaimPressed();

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    Routine Deal();
    Routine AllowClaimLater();
    void AllowClaim();

    Ref<SceneObject> _rewardSpawnTransform;
    Ref<Prize> _prize;
    Ref<ombrik::Animator> _animator;
    Ref<SceneObject> _claimRoot;
    Ref<AudioSource> _claimAudio, _cardPlayAudio;
    Ref<Text> _titleText, _ifWonText;
    Vec2 _rewardSize{140, 140};

    std::vector<Ref<RewardView>> _views;
    std::vector<RewardAmountPair> _currentRewards;
};

}  // namespace ombrik
