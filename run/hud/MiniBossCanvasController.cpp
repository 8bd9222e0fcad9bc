/*
 * Builds the popup for a beaten mini-boss or structure and pays its rewards when the claim button
 * is pressed. OnOpen puts the rewards into _currentRewards and starts two routines: Deal shows
 * them as cards one by one, and AllowClaimLater limits how long the player waits for the button.
 * Both end in AllowClaim. OnClaimPressed pays from _currentRewards, while OnClose returns the card
 * views that Deal collected in _views.
 */
#include "run/hud/MiniBossCanvasController.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/Prize.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/Text.h"
#include "progression/chests/DailyChestService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/RunRecorder.h"
#include "run/rules/GameplayService.h"
#include "run/rules/IMode.h"

namespace ombrik {

DESCRIBE(MiniBossCanvasController, _rewardSpawnTransform, _prize, _animator, _claimRoot, _claimAudio,
         _cardPlayAudio, _titleText, _ifWonText, _rewardSize, OnClaimPressed)

namespace {

constexpr float DealInterval = 0.25f;
constexpr float LongestDeal = 5;

}  // namespace

void MiniBossCanvasController::Initialize(const Ref<Sprite>& head, bool isChest) {
    _claimRoot->SetActive(false);
    _prize->Initialize(head, isChest);
    _titleText->SetText(
        Localization::GetTranslation(isChest ? "l_structureDestroyed" : "l_miniBossDefeated"));
}

void MiniBossCanvasController::OnOpen() {
    Popup::OnOpen();
    _currentRewards = GetDataProvider()->Rewards().GetEliteRewards();
    // Only the campaign takes back the items for the day's chests if the level is lost. Then the popup says so.
    const auto currency = GetDailyChestService()->Settings().UpgradeCurrency;
    const auto progress = GameProgressManager::Instance();  // null in the developers' gallery
    // Without a progress manager the level counts as not won, so the hint can still appear there.
    const bool isAtStake =
        CurrentMode() && CurrentMode()->Kind() == GameplayMode::Default && !(progress && progress->IsWon()) &&
        std::ranges::find(_currentRewards, currency, &RewardAmountPair::Reward) != _currentRewards.end();
    _ifWonText->Owner()->SetActive(isAtStake);
    _ifWonText->SetText(Format(Localization::GetTranslation("l_if_level_won"),
                               Format("<sprite={0}>", currency->SpriteIndex)));
    StartRoutine(Deal());
    StartRoutine(AllowClaimLater());
}

Routine MiniBossCanvasController::Deal() {
    co_await _prize->Open();
    for (const RewardAmountPair& reward : std::vector(_currentRewards)) {  // they may be claimed meanwhile
        // The growth of a card isn't awaited, only this pause is. Four cards are thus all out one
        // second after the prize has opened.
        co_await wait::Seconds(DealInterval);
        const auto view = GetItemService()->RewardViewProvider().GetView(reward, _rewardSpawnTransform);
        view->SetSize(_rewardSize.X, _rewardSize.Y);
        Tween::Scale(view->Owner(), 1, DealInterval).SetEase(Ease::OutBack).From(Vec3{0, 0, 1});
        _cardPlayAudio->Play();
        _views.push_back(view);
    }
    AllowClaim();
}

// Runs beside Deal and doesn't depend on it: after five seconds the button appears even if the
// prize is still opening or cards are still to come. When Deal finishes as well, AllowClaim merely
// sets the same two values again.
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
    // The list is emptied before anything is paid, so a second press finds no rewards to pay. Deal
    // isn't disturbed, as it walks over its own copy.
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
    // _views is empty before the first view is despawned, so no reference to a returned card stays
    // behind for the next opening.
    for (const auto& view : std::exchange(_views, {})) view->Despawn();
    Popup::OnClose();
}

}  // namespace ombrik
