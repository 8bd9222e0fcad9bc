#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "items/views/ShownRewards.h"
#include "progression/battlepass/ABattlePass.h"

namespace ombrik {

class PurchaseButton;

// What a claim gave, beside what the premium track would have given as well. Whoever buys it here gets that at once.
class BattlePassRewardPopup : public Popup {
    DESCRIBED_CLASS(BattlePassRewardPopup, Popup)

public:
    // A claim whose counters wait until its rewards have flown there.
    static std::vector<ClaimedRewards> Claim(ABattlePass& pass);
    static void Present(const std::vector<ClaimedRewards>& claimed);  // without what is only a preview

    // `refreshFromPremium`: the premium track was bought, and these are what it gave.
    void Refresh(const Ref<ABattlePass>& pass, const ClaimedRewards& free, const ClaimedRewards& premium,
                 ABattlePass::ClaimAction claimAllAction, bool refreshFromPremium);
    void CollectAll();
    void OnPurchasePremiumPass(bool success);

    void OnCreated() override;

protected:
    void OnClose() override;

private:
    void ShowPurchaseStatus();

    Ref<SceneObject> _normalPopup, _premiumPopup;  // the two columns
    Vec2 _rewardViewSize{200, 200};
    Ref<Button> _collectButton, _collectPremiumButton;
    Ref<PurchaseButton> _buyBattlePassButton;
    std::vector<Ref<SceneObject>> _premiumCosmetics, _freemiumCosmetics;  // before and after it was bought

    Ref<ABattlePass> _battlePass;
    ABattlePass::ClaimAction _claimAllAction;
    std::vector<PendingReward> _allRewards;
    ShownRewards _rewardViews, _premiumViews;
};

class MainBattlePassPopup : public BattlePassRewardPopup {
    DESCRIBED_CLASS(MainBattlePassPopup, BattlePassRewardPopup)
};

class TowerChestRewardPopup : public BattlePassRewardPopup {
    DESCRIBED_CLASS(TowerChestRewardPopup, BattlePassRewardPopup)
};

}  // namespace ombrik
