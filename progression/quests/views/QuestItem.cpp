/*
 * Draws one quest as a row and passes the player's taps on to the activity service. Fill keeps the
 * quest and redraws texts and state from it, and later refreshes just repeat Fill with the kept
 * quest, so the quest itself stays the only source of what is shown. A row is in progress,
 * claimable or claimed, and ShowState switches its objects, sprites and materials to match. A
 * claim is checked again at the moment of the tap and doesn't rely on what the row shows.
 */
#include "progression/quests/views/QuestItem.h"

#include "commerce/ads/FullScreenInterstitialService.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/ItemService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/Material.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SetShown.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"

namespace ombrik {

DESCRIBE(QuestItem, (Description, Optional), (Progression, Optional), (RewardAmount, Optional),
         (RewardImage, Optional), (FillAmount, Optional), (GoButton, Optional), (ClaimButton, Optional),
         (ClaimedButton, Optional), (Clickable, Optional), (_inProgressBackground, Optional),
         (_inProgressStar, Optional), (_claimableBackground, Optional), (_claimableStar, Optional),
         (_claimedBackground, Optional), (_claimedStar, Optional), (ClaimedBlocker, Optional),
         (ClaimedCheckmark, Optional), (_inProgressFillSprite, Optional), (_claimableFillSprite, Optional),
         (_grayscaleMaterial, Optional), (Animator, Optional), (ClaimAudioSource, Optional), OnClaimClick,
         OnGoClick)

namespace {

void SetTextIfAssigned(const Ref<Text>& label, const std::string& text) {
    if (label) label->SetText(text);
}

}  // namespace

void QuestItem::OnCreated() {
    if (Animator) Animator->SetKeepsStateWhileInactive(true);
}

void QuestItem::OnEnabled() {
    // The row can be enabled before Fill has given it a quest, and then there is nothing to draw
    // yet.
    if (_quest) UpdateQuest();
}

void QuestItem::Fill(const Ref<QuestSO>& quest) {
    _quest = quest;
    // With null the row keeps its last look, but CanBeClaimed turns false and OnClaimClick does
    // nothing.
    if (!_quest) return;
    ShowTexts();
    ShowState(_quest->HasBeenClaimed(), CanBeClaimed());
}

void QuestItem::ShowTexts() const {
    if (const auto items = GetItemService(); items && RewardImage) {
        if (const auto xp = items->TryGet(ItemNames::ActivityXP)) RewardImage->SetSprite(xp->Icon);
    }
    const int progress = _quest->GetProgression();
    SetTextIfAssigned(RewardAmount, Format("+{0} XP", _quest->XPReward));
    SetTextIfAssigned(Description, _quest->GetQuestFormattedDescription());
    SetTextIfAssigned(Progression, Format("{0}/{1}", progress, _quest->GoalAmount));
    // The bar takes a fraction: 3 of 12 gives 0.25. A goal of 0 can't be divided by and shows an
    // empty bar.
    if (FillAmount)
        FillAmount->SetProgress(_quest->GoalAmount == 0
                                    ? 0
                                    : static_cast<float>(progress) / static_cast<float>(_quest->GoalAmount));
}

// The two flags must not both be true. Fill ensures this, since CanBeClaimed is false for a
// claimed quest. A completed quest counts as in progress while there is no activity service to
// claim it from.
void QuestItem::ShowState(bool isClaimed, bool isClaimable) const {
    const bool isInProgress = !isClaimed && !isClaimable;
    for (const auto& each : {GoButton, _inProgressBackground, _inProgressStar}) SetShown(each, isInProgress);
    for (const auto& each : {ClaimButton, _claimableBackground, _claimableStar}) SetShown(each, isClaimable);
    for (const auto& each :
         {ClaimedButton, ClaimedBlocker, ClaimedCheckmark, _claimedBackground, _claimedStar})
        SetShown(each, isClaimed);
    // Without a separate go button the whole row takes the tap for a quest in progress. A claimed
    // row takes none.
    if (Clickable) Clickable->SetInteractable(isClaimable || (isInProgress && !GoButton));

    // Null takes the material off again, which matters when a row is filled with another quest.
    const auto material = isClaimed ? _grayscaleMaterial : nullptr;
    if (FillAmount) {
        if (!isClaimed) FillAmount->SetFillSprite(isClaimable ? _claimableFillSprite : _inProgressFillSprite);
        FillAmount->SetFillMaterial(material);
    }
    if (RewardImage) RewardImage->SetMaterial(material);
}

bool QuestItem::CanBeClaimed() const {
    return GetActivityService() && _quest && !_quest->HasBeenClaimed() && _quest->IsCompleted();
}

// Also called by RvPlacementQuestItem, right after a video has completed the quest.
void QuestItem::OnClaimClick() {
    const auto service = GetActivityService();
    if (!service || !_quest) return;
    if (!CanBeClaimed()) return OnGoClick();
    service->ClaimQuestRewards(RewardImage ? RewardImage->Owner() : Owner(), _quest);
    if (Animator) Animator->SetTrigger("Claim");
    if (ClaimAudioSource) ClaimAudioSource->Play();
    // Not awaited: the claim is already made and doesn't depend on whether an ad is shown.
    ShowInterstitial().Forget();
}

// Static, so the task uses nothing of the row, which may be gone before the ad is over.
Task<> QuestItem::ShowInterstitial() {
    const auto service = BaseGameContext::TryGet<FullScreenInterstitialService>();
    if (service) co_await service->ShowInterstitialAsync("triggerQuestClaim");
}

void QuestItem::OnGoClick() {
    if (const auto service = GetActivityService()) service->ExecuteCTA(_quest);
}

}  // namespace ombrik
