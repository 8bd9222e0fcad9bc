/*
 * Draws one milestone and answers taps on it according to its state. The bar calls Initialize for
 * the content and SetState for the look, and supplies the actions for claiming and for closing the
 * other tooltips. Parts marked Optional may be missing, so each is tested before use.
 */
#include "progression/quests/views/MilestoneSlotView.h"

#include "items/currencies/CurrencySO.h"
#include "items/rewards/Chest.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(MilestoneRewardTooltip)
DESCRIBE(MilestoneSlotView, (_button, Optional), (_lockedState, Optional), (_claimableState, Optional),
         (_claimedState, Optional), (_xpThresholdText, Optional), (_rewardTooltip, Optional))

std::vector<std::shared_ptr<ItemDrop>> MilestoneRewardTooltip::GetRewardViews() {
    std::vector<std::shared_ptr<ItemDrop>> drops;
    for (const auto& reward : _milestone.Rewards) {
        const auto drop = std::make_shared<SimpleDrop>();
        // A chest counts as one; only a currency brings its own amount.
        drop->Amount = 1;
        if (reward.IsCurrencyReward() && reward.Currency) {
            drop->Item = reward.Currency;
            drop->Amount = reward.Amount;
        } else if (reward.IsChestReward()) {
            drop->Item = reward.Chest;
        }
        drops.push_back(drop);
    }
    return drops;
}

void MilestoneSlotView::OnCreated() {
    if (_button) {
        _button->Clicked.Add(this, [this] {
            // State and action are read at the tap, so this one handler suits whatever is set
            // later.
            if (_currentState == MilestoneSlotState::Claimable && _onClaimAction) _onClaimAction();
            if (_currentState == MilestoneSlotState::Locked) ShowTooltip();
        });
    }
    HideTooltip();
}

void MilestoneSlotView::Initialize(const ActivityMilestone& milestone) {
    if (_xpThresholdText) _xpThresholdText->SetText(std::to_string(milestone.XPThreshold));
    if (!_rewardTooltip) return;
    // Set before Initialize, because GetRewardViews reads the stored milestone.
    _rewardTooltip->SetMilestone(milestone);
    _rewardTooltip->Initialize();
    HideTooltip();
}

void MilestoneSlotView::SetState(bool isUnlocked, bool isClaimed) {
    // Claimed wins over the XP: a claimed milestone stays claimed even if isUnlocked is false.
    _currentState = isClaimed    ? MilestoneSlotState::Claimed
                    : isUnlocked ? MilestoneSlotState::Claimable
                                 : MilestoneSlotState::Locked;
    // A locked slot stays tappable, because the tap shows its rewards.
    if (_button) _button->SetInteractable(!isClaimed);
    if (_lockedState) _lockedState->SetActive(_currentState == MilestoneSlotState::Locked);
    if (_claimableState) _claimableState->SetActive(_currentState == MilestoneSlotState::Claimable);
    if (_claimedState) _claimedState->SetActive(_currentState == MilestoneSlotState::Claimed);
    HideTooltip();
}

void MilestoneSlotView::ShowTooltip() {
    if (!_rewardTooltip) return;
    // This closes the slot's own tooltip too, so it has to come before the activation.
    if (_hideAllTooltips) _hideAllTooltips();
    _rewardTooltip->Owner()->SetActive(true);
}

void MilestoneSlotView::HideTooltip() {
    if (_rewardTooltip) _rewardTooltip->Owner()->SetActive(false);
}

}  // namespace ombrik
