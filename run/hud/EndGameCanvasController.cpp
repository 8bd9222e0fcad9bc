/*
 * Fills the popup at the end of a run with the pending rewards, the chest progress, a title and a
 * climbing percentage. OnOpen reads the first three from the services, while SetProgress runs
 * apart from it and animates the bar. The service keeps the pending rewards; this class shows a
 * filtered list of them, which RefreshRewards rebuilds whenever it is called. Control goes back to
 * the run through Leave, which uses up the callback from SetOnContinue.
 */
#include "run/hud/EndGameCanvasController.h"

#include <algorithm>
#include <utility>

#include "common/localization/Localization.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/ItemSO.h"
#include "items/ItemService.h"
#include "items/rewards/IKeptAtTimes.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "progression/chests/ChestProgressBarView.h"
#include "progression/chests/DailyChestService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

// Fields marked Optional are tested before use in this class; the others must be set, since they
// are used without a test.
DESCRIBE(EndGameCanvasController, _rewardSize, _rewardsContainer, (_noRewardsGraphics, Optional), _rewardText,
         _collectButtons, (_continueButton, Optional), _slider, _progressText, _characterMovementAnimator,
         _missionText, _chestProgressBar, (_waveChestProgressBarRoot, Optional),
         (_waveChestProgressBarFill, Optional), OnCollectPressed)

namespace {

constexpr float ProgressPerSecond = 0.4f;
constexpr float ProgressDelay = 1.5f;

}  // namespace

void EndGameCanvasController::OnOpen() {
    Popup::OnOpen();
    RefreshRewards(CanMultiplyRewards());
    ShowChestProgress();
    ShowTitle();
}

void EndGameCanvasController::OnClose() {
    ReleaseViews();
    Popup::OnClose();
}

void EndGameCanvasController::ReleaseViews() {
    // The exchange empties _views before the loop, so a repeated call, say a refresh followed by
    // closing, despawns no view twice.
    for (const auto& view : std::exchange(_views, {})) view->Despawn();
}

void EndGameCanvasController::RefreshRewards(bool isMultipliable) {
    ReleaseViews();
    _pendingRewards = Merge(GetItemService()->Reward().GetPendingRewards());
    // Items that only a later version of the game knows stay pending, as does the experience of a season that isn't there.
    std::erase_if(_pendingRewards, [](const auto& reward) {
        const auto item = GetItemService()->TryGet(reward.Id);
        return !item || !CanBeGiven(*item);
    });
    const bool isEmpty = _pendingRewards.empty();
    _rewardText->SetActive(!isEmpty);
    if (_noRewardsGraphics) _noRewardsGraphics->SetActive(isEmpty);
    if (isEmpty) {
        for (const auto& button : _collectButtons) button->SetActive(false);
        if (_continueButton) _continueButton->SetActive(true);
    }
    for (const PendingReward& reward : _pendingRewards) {
        const auto view = GetItemService()->RewardViewProvider().GetView(reward, _rewardsContainer);
        view->SetSize(_rewardSize.X, _rewardSize.Y);
        view->SetMultiplayableActive(isMultipliable && GetItemSo(reward)->Multiplayable);
        _views.push_back(view);
    }
}

void EndGameCanvasController::ShowChestProgress() {
    const auto chests = GetDailyChestService();
    // Without checkpoints the last result is not asked for, and a default one goes to the bar
    // instead.
    const auto result = chests->HasCheckpoints() ? chests->LastProgressResult() : ChestProgressResult();
    _chestProgressBar->Show(result);
    if (_waveChestProgressBarRoot) _waveChestProgressBarRoot->SetActive(result.EarnedProgress > 0);
}

// The title names the level or mode whose progress the bar below shows.
void EndGameCanvasController::ShowTitle() {
    // A mode with a title module names itself; otherwise the level is shown counted from one, so a
    // Level() of 4 reads as 5.
    const auto mode = CurrentMode();
    const auto title = mode->TryGetModuleOfType<IEndgameTitleModeModule>();
    const std::string way = title ? Localization::GetTranslation(title->GetLocalizationKeyOverride())
                                  : Format("{0} {1}", Localization::GetTranslation("l_level"),
                                           GameProgressManager::Instance()->Level() + 1);
    _missionText->SetText("<uppercase>" + way + "</uppercase>");
}

void EndGameCanvasController::SetProgress(float progress) {
    // Draws one value in three places, so slider, fill and text can't drift apart: 0.256 reads as
    // 26%.
    const auto show = [this](float part) {
        _slider->SetProgress(part);
        if (_waveChestProgressBarFill) _waveChestProgressBarFill->SetFillAmount(part);
        _progressText->SetText(Format("{0}%", RoundToInt(part * 100)));
    };
    // The tween waits out its delay first, so zero is drawn now to keep old values from standing
    // there.
    show(0);
    // Speed based, so the time follows from the distance: 0.6 at 0.4 per second takes 1.5 seconds
    // after the delay of 1.5. Values outside 0 to 1 are clamped. The tween is bound to the popup
    // because its callbacks hold a plain this.
    Tween::Value(0.0f, std::clamp(progress, 0.0f, 1.0f), ProgressPerSecond, show)
        .SetSpeedBased()
        .SetDelay(ProgressDelay)
        .SetEase(Ease::Linear)
        .BindTo(this)
        .OnComplete([this] { _characterMovementAnimator->SetBool("Alive", false); });
}

void EndGameCanvasController::DoubleRewards() {
    // Changes the amounts in the service alone; the popup's list and views follow at the next
    // RefreshRewards.
    GetItemService()->Reward().MultiplyPendingRewards(1, TransactionLocation::RVMultiplyEarnings);
}

void EndGameCanvasController::Leave() {
    // Taken out before Close, so the callback outlives the popup's own state and a second call
    // finds nothing.
    const auto onContinue = std::exchange(_onContinue, nullptr);
    if (!onContinue) return;
    Close();
    onContinue();
}

}  // namespace ombrik
