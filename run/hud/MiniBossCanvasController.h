#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "items/rewards/Rewards.h"

namespace ombrik {

class Animator;
class AudioSource;
class Image;
class ParticleSystem;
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
    Routine Open();
    Routine Deal();
    Routine AllowClaimLater();
    void AllowClaim();

    Ref<SceneObject> _rewardSpawnTransform;
    Ref<Image> _headImage;
    Ref<Sprite> _openChest;
    Ref<SceneObject> _burst;
    Ref<ParticleSystem> _sparks;
    Ref<ombrik::Animator> _animator;
    Ref<SceneObject> _claimRoot;
    Ref<AudioSource> _claimAudio, _cardPlayAudio;
    Ref<Text> _titleText;
    Vec2 _rewardSize{140, 140};

    bool _isChest = false;
    std::vector<Ref<RewardView>> _views;
    std::vector<RewardAmountPair> _currentRewards;
};

}  // namespace ombrik
