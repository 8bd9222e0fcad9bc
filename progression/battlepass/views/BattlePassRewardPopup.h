#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "items/views/ShownRewards.h"
#include "progression/battlepass/ABattlePass.h"

namespace ombrik {

class PurchaseButton;

// Shows the claimed rewards, and those that the premium track would have given: who buys it here gets them at once. When it
// closes, they fly to their counters.
class BattlePassRewardPopup : public Popup {
    DESCRIBED_CLASS(BattlePassRewardPopup, Popup)

public:
    // Claims all that is open, and shows it: here, or in a window of rewards if the premium track is bought.
    static void ClaimAndShow(const Ref<ABattlePass>& pass);
    // Claims the rewards. The counters keep their numbers until the rewards have flown there.
    static std::vector<ClaimedRewards> Claim(ABattlePass& pass);
    static void Present(const std::vector<ClaimedRewards>& claimed);  // leaves out previews

    // `free` has been claimed. `claimAll` runs if the player buys the premium track here, and gives him `premium`.
    void Initialize(const Ref<ABattlePass>& pass, const ClaimedRewards& free, const ClaimedRewards& premium,
                    ABattlePass::ClaimAction claimAll);
    void CollectAll();
    void OnPurchasePremiumPass(bool success);

    void OnCreated() override;
    void Update() override;

protected:
    void OnClose() override;

private:
    void NoteClaimed(const ClaimedRewards& track);
    void ShowPurchaseStatus();

    Ref<SceneObject> _normalPopup, _premiumPopup;  // the two columns
    Vec2 _rewardViewSize{200, 200};
    Ref<Button> _collectButton, _collectPremiumButton;
    Ref<PurchaseButton> _buyBattlePassButton;
    // Shown until the purchase, and after it.
    std::vector<Ref<SceneObject>> _premiumCosmetics, _freemiumCosmetics;

    Ref<ABattlePass> _battlePass;
    ABattlePass::ClaimAction _claimAll;
    std::vector<PendingReward> _claimed;  // they fly to their counters in the end
    ShownRewards _rewardViews, _premiumViews;
};

class MainBattlePassPopup : public BattlePassRewardPopup {
    DESCRIBED_CLASS(MainBattlePassPopup, BattlePassRewardPopup)
};

class TowerChestRewardPopup : public BattlePassRewardPopup {
    DESCRIBED_CLASS(TowerChestRewardPopup, BattlePassRewardPopup)
};

}  // namespace ombrik
