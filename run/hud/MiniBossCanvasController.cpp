#include "run/hud/MiniBossCanvasController.h"

#include "common/localization/Localization.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "progression/chests/DailyChestService.h"
#include "run/flow/RunRecorder.h"

namespace ombrik {

DESCRIBE(MiniBossCanvasController, _rewardSpawnTransform, _headImage, _openChest, _burst, _sparks, _animator,
         _claimRoot, _claimAudio, _cardPlayAudio, _titleText, _rewardSize, OnClaimPressed)

namespace {

constexpr float DealInterval = 0.25f;
constexpr float LongestDeal = 5;

}  // namespace

void MiniBossCanvasController::Initialize(const Ref<Sprite>& head, bool isChest) {
    _isChest = isChest;
    _claimRoot->SetActive(false);
    _burst->SetActive(false);
    _headImage->SetSprite(head);
    _titleText->SetText(
        Localization::GetTranslation(isChest ? "l_structureDestroyed" : "l_miniBossDefeated"));
}

void MiniBossCanvasController::OnOpen() {
    Popup::OnOpen();
    _currentRewards = GetDataProvider()->Rewards().GetEliteRewards();
    StartRoutine(Deal());
    StartRoutine(AllowClaimLater());
}

// The chest rattles until it bursts open.
Routine MiniBossCanvasController::Open() {
    constexpr float rattles = 0.5f, springs = 0.35f;
    const Ref<SceneObject> prize = _headImage->Owner();
    if (_isChest) {
        Tween::LocalRotate(prize, {0, 0, 9}, rattles).AsShake(14, 0, false);
        co_await wait::Seconds(rattles);
        prize->SetLocalRotation({});
        _headImage->SetSprite(_openChest);
    }
    _burst->SetActive(true);
    _sparks->Play();
    Tween::Scale(prize, {0.25f, 0.25f, 0}, springs).AsPunch(2, 0.5f);
}

Routine MiniBossCanvasController::Deal() {
    co_await Open();
    for (const RewardAmountPair& reward : std::vector(_currentRewards)) {  // they may be claimed meanwhile
        co_await wait::Seconds(DealInterval);
        const auto view = GetItemService()->RewardViewProvider().GetView(reward, _rewardSpawnTransform);
        view->SetSize(_rewardSize.X, _rewardSize.Y);
        Tween::Scale(view->Owner(), 1, DealInterval).SetEase(Ease::OutBack).From(Vec3{0, 0, 1});
        _cardPlayAudio->Play();
        _views.push_back(view);
    }
    AllowClaim();
}

Routine MiniBossCanvasController::AllowClaimLater() {
    co_await wait::Seconds(LongestDeal);
    AllowClaim();
}

void MiniBossCanvasController::AllowClaim() {
    _claimRoot->SetActive(true);
    _animator->SetBool("Claim Active", true);
}

// Items that improve the day's chests are only given at the end of the run.
void MiniBossCanvasController::OnClaimPressed() {
    auto& rewards = GetItemService()->Reward();
    const auto upgradeCurrency = GetDailyChestService()->Settings().UpgradeCurrency;
    for (const RewardAmountPair& reward : std::exchange(_currentRewards, {})) {
        if (reward.Reward == upgradeCurrency)
            rewards.AddPending(reward.Reward, reward.Amount, TransactionLocation::EliteEnemiesRewards);
        else
            rewards.Claim(reward.Reward, reward.Amount, TransactionLocation::EliteEnemiesRewards);
    }
    if (const auto run = RunRecorder::Current()) run->OpenChest();
    _claimAudio->Play();
    _animator->SetBool("Active", false);
    Close();
}

void MiniBossCanvasController::OnClose() {
    for (const auto& view : std::exchange(_views, {})) view->Despawn();
    Popup::OnClose();
}

}  // namespace ombrik
