#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "items/rewards/Rewards.h"
#include "platform/motion/Ease.h"

namespace ombrik {

class AudioSource;
class RewardView;

// Shows what the player has just received, one after the other, the rarest last. When it closes, everything flies to its
// counters.
//
//     RewardPopup::Present(GetItemService()->Reward().Claim(item, amount, location));
class RewardPopup : public Popup {
    DESCRIBED_CLASS(RewardPopup, Popup)

public:
    // Opens in the next frame. Equal items are added up.
    static PopupBuilder<RewardPopup> Present(const std::vector<RewardData>& rewards);
    // For what comes by itself, such as a late answer of the store. A fight goes on behind popups, so this waits until
    // the player is in the lobby.
    static void PresentInLobby(std::vector<RewardData> rewards);
    static bool IsInLobby();

    // Lets currencies that were shown fly to their counters, which have waited for them (see Wallet::PrepareAnimate).
    static void LetFly(const std::vector<IReward>& rewards, bool flyingWithAttractor = true);

    // Without `flyingWithAttractor` the rewards fly to the side inventory.
    void Initialize(const std::vector<RewardData>& rewards, bool flyingWithAttractor);
    void Initialize(std::vector<IReward> rewards, bool flyingWithAttractor);

    void OnCreated() override;

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    Routine Show();
    Routine OfferClose();
    void PopIn(RewardView& view, bool isBest) const;

    float _closeBtnActivateDelay = 1;
    Ref<Button> _closeBtn;
    Ref<SceneObject> _rewardContainer;
    Ref<SceneObject> _bestContainer;  // for the last reward
    Ref<SceneObject> _rays;
    float _rewardApparitionDelay = 0.2f;
    float _rewardAnimDuration = 0.25f;
    float _rewardAnimScaleFrom = 0;
    Easing _rewardAnimScaleEase = Ease::OutBack;
    Ref<AudioSource> _pops, _best;

    std::vector<Ref<RewardView>> _rewardViews;
    std::vector<IReward> _iRewards;
    bool _flyingWithAttractor = true;
    RoutineHandle _show;
};

// For offers, which have a look of their own.
class CustomizableOfferRewardPopup : public RewardPopup {
    DESCRIBED_CLASS(CustomizableOfferRewardPopup, RewardPopup)
};

}  // namespace ombrik
