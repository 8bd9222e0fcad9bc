/*
 * Claims what is open on a pass and presents it. ClaimAndShow claims first and then picks the
 * popup: a plain one if there is nothing to buy, else the upsell, which shows the premium rewards
 * locked beside the free ones. After a purchase the stored action claims again, and the premium
 * side is rebuilt unlocked. Granted rewards gather in _claimed on the way and fly when the popup
 * closes, so the collect buttons only have to close it.
 */
#include "progression/battlepass/views/BattlePassRewardPopup.h"

#include "commerce/prices/PurchaseButton.h"
#include "items/currencies/CurrencyService.h"
#include "items/views/RewardPopup.h"
#include "items/views/RewardView.h"
#include "platform/data/Describe.h"
#include "platform/ui/controls/Button.h"
#include "progression/battlepass/BattlePassService.h"

namespace ombrik {

DESCRIBE(BattlePassRewardPopup, _normalPopup, _premiumPopup, _rewardViewSize, _collectButton,
         _collectPremiumButton, _buyBattlePassButton, _premiumCosmetics, _freemiumCosmetics)
DESCRIBE(MainBattlePassPopup)
DESCRIBE(TowerChestRewardPopup)

namespace {

std::vector<IReward> MergedRewards(const std::vector<PendingReward>& rewards) {
    const auto merged = Merge(rewards);
    return {merged.begin(), merged.end()};
}

}  // namespace

void BattlePassRewardPopup::ClaimAndShow(const Ref<ABattlePass>& pass) {
    if (!pass || !pass->HasUnclaimedRewards()) return;
    const auto claimed = Claim(*pass);
    // With no transaction there is nothing to sell, so the plain popup will do.
    if (!pass->GetIAPTransaction()) return Present(claimed);
    // The distance from the first track is the index of the premium one: 1 if it is second.
    // PremiumTrack must point into Tracks, and the claimed list must follow its order, with the
    // free track first.
    const std::size_t place = pass->PremiumTrack() - pass->Config().Tracks.data();
    pass->OpenPremiumUpsellPopup(claimed[0], claimed[place],
                                 [pass] { return pass ? Claim(*pass) : std::vector<ClaimedRewards>(); });
}

// The wallet has to be prepared before the claim changes its amounts. The rewards are peeked at
// for this, since after the claim they no longer count as unclaimed.
std::vector<ClaimedRewards> BattlePassRewardPopup::Claim(ABattlePass& pass) {
    for (const auto& track : pass.PeekUnclaimedRewards()) {
        for (const PendingReward& reward : track.Rewards) {
            if (GetItemService()->Get(reward.Id)->Type() == Types::CURRENCY)
                GetWallet()->PrepareAnimate(reward.Id);
        }
    }
    return pass.ClaimAllAvailableRewards();
}

void BattlePassRewardPopup::Present(const std::vector<ClaimedRewards>& claimed) {
    std::vector<PendingReward> all;
    for (const auto& track : claimed) {
        // A preview shows what a track would give and was not granted, so it must not be presented
        // as received.
        if (!track.IsPreview) all.insert(all.end(), track.Rewards.begin(), track.Rewards.end());
    }
    // If nothing was granted, no popup opens.
    if (const auto merged = MergedRewards(all); !merged.empty())
        Popup::New<RewardPopup>().OnOpen([merged](RewardPopup& popup) { popup.Initialize(merged, true); });
}

void BattlePassRewardPopup::OnCreated() {
    Popup::OnCreated();
    // Both buttons do the same, as the rewards were already claimed before the popup opened.
    _collectButton->Clicked.Add(this, &BattlePassRewardPopup::CollectAll);
    _collectPremiumButton->Clicked.Add(this, &BattlePassRewardPopup::CollectAll);
}

void BattlePassRewardPopup::Initialize(const Ref<ABattlePass>& pass, const ClaimedRewards& free,
                                       const ClaimedRewards& premium, ABattlePass::ClaimAction claimAll) {
    _battlePass = pass;
    _claimAll = std::move(claimAll);
    // Noted before it is shown, so that the free rewards fly on closing even if nothing is bought.
    NoteClaimed(free);
    for (const IReward reward : Merge(free.Rewards)) _rewardViews.Add(reward, _normalPopup, _rewardViewSize);
    for (const IReward reward : Merge(premium.Rewards))
        _premiumViews.Add(reward, _premiumPopup, _rewardViewSize)->SetLocked(true);
    GetBattlePassService()->OnPhaseChanged.Add(this, &BattlePassRewardPopup::ShowPurchaseStatus);
    ShowPurchaseStatus();
}

void BattlePassRewardPopup::NoteClaimed(const ClaimedRewards& track) {
    if (!track.IsPreview) _claimed.insert(_claimed.end(), track.Rewards.begin(), track.Rewards.end());
}

void BattlePassRewardPopup::ShowPurchaseStatus() {
    // A pass that is gone counts as not bought and has no price, so both the buy button and the
    // premium collect button are hidden.
    const bool isBought = _battlePass && _battlePass->IsPremiumBought();
    const auto price = _battlePass ? _battlePass->GetIAPTransaction() : nullptr;
    if (price) {
        _buyBattlePassButton->Initialize(price, [self = Ref(this)](bool paid) {
            if (self) self->OnPurchasePremiumPass(paid);
        });
    }
    _buyBattlePassButton->Owner()->SetActive(price != nullptr);
    _collectPremiumButton->Owner()->SetActive(isBought);
    // The two sets take each other's place: the first shows until the track is bought, the second
    // from then on.
    for (const auto& each : _premiumCosmetics) each->SetActive(!isBought);
    for (const auto& each : _freemiumCosmetics) each->SetActive(isBought);
}

// The purchase was noted by BattlePassService.
void BattlePassRewardPopup::OnPurchasePremiumPass(bool success) {
    // The flag alone is not enough, because Update passes true without knowing of a purchase. The
    // pass itself must confirm it.
    if (!success || !_battlePass || !_battlePass->IsPremiumBought()) return;
    _premiumViews.Release();  // in place of a random gear it now shows the one that was drawn
    // If the pass is gone the action returns an empty list, and the premium side stays empty.
    for (const ClaimedRewards& track : _claimAll()) {
        NoteClaimed(track);
        for (const IReward reward : Merge(track.Rewards))
            _premiumViews.Add(reward, _premiumPopup, _rewardViewSize)->SetLocked(false);
    }
    // Hides the buy button once there is no transaction, and with it ends the polling in Update.
    ShowPurchaseStatus();
}

// The store may answer to a press in an earlier window.
void BattlePassRewardPopup::Update() {
    // Asks in each frame while the buy button shows; until the pass is bought, the call returns
    // without effect.
    if (IsOpen() && _buyBattlePassButton->Owner()->IsActive()) OnPurchasePremiumPass(true);
}

void BattlePassRewardPopup::CollectAll() {
    // Disabled first, so that a second press can't collect again while the popup closes.
    _collectButton->SetInteractable(false);
    _collectPremiumButton->SetInteractable(false);
    Close();
}

void BattlePassRewardPopup::OnClose() {
    GetBattlePassService()->OnPhaseChanged.Remove(this, &BattlePassRewardPopup::ShowPurchaseStatus);
    // The exchange empties _claimed, so the same rewards can't fly twice.
    RewardPopup::LetFly(MergedRewards(std::exchange(_claimed, {})));
    _rewardViews.Release();
    _premiumViews.Release();
    Popup::OnClose();
}

}  // namespace ombrik
