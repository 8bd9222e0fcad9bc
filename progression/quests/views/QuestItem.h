#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class AudioSource;
class Button;
class Image;
class Material;
class QuestSO;
class Sprite;
class Text;
class UIProgressBar;

// A row of the quest page: a quest that is active, can be claimed, or has been claimed. All parts are optional.
class QuestItem : public Component {
    DESCRIBED_CLASS(QuestItem, Component)

public:
    void Fill(const Ref<QuestSO>& quest);
    void UpdateQuest() { Fill(_quest); }
    bool CanBeClaimed() const;
    const Ref<QuestSO>& Quest() const { return _quest; }
    const Ref<SceneObject>& ClaimObject() const { return ClaimButton; }  // the button, or an object around it

    void OnClaimClick();  // if there is nothing to claim, opens the quest's page
    void OnGoClick();

    void OnCreated() override;
    void OnEnabled() override;

private:
    void ShowTexts() const;
    void ShowState(bool isClaimed, bool isClaimable) const;
    static Task<> ShowInterstitial();

    Ref<Text> Description, Progression, RewardAmount;
    Ref<Image> RewardImage;  // the XP flies from here
    Ref<UIProgressBar> FillAmount;
    Ref<SceneObject> GoButton, ClaimButton, ClaimedButton;
    Ref<Button> Clickable;
    Ref<SceneObject> _inProgressBackground, _inProgressStar;
    Ref<SceneObject> _claimableBackground, _claimableStar;
    Ref<SceneObject> _claimedBackground, _claimedStar;
    Ref<SceneObject> ClaimedBlocker, ClaimedCheckmark;
    Ref<Sprite> _inProgressFillSprite, _claimableFillSprite;
    Ref<Material> _grayscaleMaterial;
    Ref<ombrik::Animator> Animator;
    Ref<AudioSource> ClaimAudioSource;
    Ref<QuestSO> _quest;
};

}  // namespace ombrik
