/*
 * Keeps a saved count of summons under each feature's id and exchanges a full target for a reward.
 * ClaimReward takes the target off the count, lets the subclass give its reward, which is either a
 * summon from another banner or a token shown in a popup, and raises OnClaimed last.
 */
#include "collection/summon/BannerLinkedFeature.h"

#include "collection/reveal/RewardsPopup.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "common/localization/Localization.h"
#include "framework/popups/PopupBuilder.h"
#include "framework/screens/Screen.h"
#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "run/analytics/GameplayAnalyticsService.h"

namespace ombrik {

DESCRIBE(BannerLinkedFeatureMetadata, _titleLocKey)
DESCRIBE(BannerLinkedFeature, _id, _targetAmount, Metadata)
DESCRIBE(AdditionalSummon, _banner, _rewardAmount, (_summonScreen, Optional))
DESCRIBE(BonusSummonToken, _rewardToken, _rewardAmount)

std::string BannerLinkedFeatureMetadata::GetLocalizedTitle() const {
    return _titleLocKey.empty() ? "" : Localization::GetTranslation(_titleLocKey);
}

int BannerLinkedFeature::GetSummonsAmount() const { return GetData<SummonSave>()->GetSummonsFromSave(_id); }

void BannerLinkedFeature::IncrementSummonsAmount(int amount) {
    const auto save = GetData<SummonSave>();
    save->AddSummonsToSave(_id, amount);
    save->Save();
}

// One call pays for one target: a count of 25 with a target of 10 leaves 15, so the feature is
// still completed and can be claimed again.
void BannerLinkedFeature::ClaimReward() {
    if (!IsCompleted()) return;
    // Comes before the reward, because an AdditionalSummon summons again and that can raise
    // counters through BannerSO::OnSummoned.
    IncrementSummonsAmount(-_targetAmount);
    OnClaimReward();
    OnClaimed.Raise();
}

void AdditionalSummon::OnClaimReward() {
    if (_banner->Token())
        GetGameplayAnalyticsService()->FakeItemTransaction(_banner->Token(), 1, "LegendarySummon");
    OnRewardsClaimed.Raise(SummonManager::Instance()->Summon(*_banner, _rewardAmount));
}

void BonusSummonToken::OnClaimReward() {
    const auto rewards =
        GetItemService()->Reward().Claim(_rewardToken, _rewardAmount, TransactionLocation::Summon);
    Popup::New<RewardsPopup>()
        .OnOpen([rewards](RewardsPopup& popup) { popup.Initialize(rewards); })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
