/*
 * Runs the screen after a won run: shows the rewards with or without the offer to double them for
 * an ad, and adds views of newly unlocked features. A completed ad doubles the rewards and then
 * collects them by the same way as the button, which reports them and leaves.
 */
#include "run/hud/WinGameCanvasController.h"

#include <utility>

#include "commerce/ads/RewardedADButtonController.h"
#include "items/views/RewardView.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(WinGameCanvasController, rewardedADParent, notRewardedADParent, _collectX2Button)

namespace {

bool IsDoublingOffered() {
    const auto mode = CurrentMode();
    return mode->TryGetModuleOfType<IRewardModeModule>()->IsCollectX2Activated();
}

}  // namespace

bool RewardMechanicHelpers::RewardsAreActive() {
    return PlayerLevel() >= GameProgressManager::REWARD_LEVEL_AVAILABILITY;
}

void WinGameCanvasController::OnCreated() {
    EndGameCanvasController::OnCreated();
    _collectX2Button->OnRewardedADCompleted->Add(this, &WinGameCanvasController::OnMultiplyCompleted);
}

bool WinGameCanvasController::CanMultiplyRewards() const {
    // The level is tested first, so below it the mode isn't asked for its reward module.
    return RewardMechanicHelpers::RewardsAreActive() && IsDoublingOffered();
}

void WinGameCanvasController::OnOpen() {
    EndGameCanvasController::OnOpen();
    const bool doubles = CanMultiplyRewards(), pays = !PendingRewards().empty();
    // Without pending rewards both parents stay hidden; otherwise exactly one is shown.
    rewardedADParent->SetActive(doubles && pays);
    notRewardedADParent->SetActive(!doubles && pays);
    ShowUnlockedFeatures();
}

void WinGameCanvasController::ShowUnlockedFeatures() {
    const int level = PlayerLevel();
    if (level < 2 || GetData<GameVariables>()->Level == 0) return;
    for (const auto& view : GetFeatureUnlockerService()->GetUnlockedFeatureViewTemplatesAtLevel(level)) {
        // Kept in a list of their own so that OnClose can destroy them.
        _additionalViews.push_back(Instantiate(view, RewardsContainer()));
        _additionalViews.back()->SetSize(RewardSize().X, RewardSize().Y);
    }
}

void WinGameCanvasController::OnClose() {
    EndGameCanvasController::OnClose();
    // Empties the list before destroying, so that another close finds nothing to destroy twice.
    for (const auto& view : std::exchange(_additionalViews, {})) Destroy(view->Owner());
}

void WinGameCanvasController::OnMultiplyCompleted(bool isEarned) {
    // The ad may end after the screen has closed; then nothing is doubled.
    if (!isEarned || !IsOpen()) return;
    // Has to precede OnCollectPressed, which reports the pending rewards.
    DoubleRewards();
    RefreshRewards(true);
    OnCollectPressed();
}

void WinGameCanvasController::OnCollectPressed() {
    // Tells only of an open screen, while Leave runs in either case.
    if (IsOpen()) GetGameplayAnalyticsService()->EndMissionRewardClaimed(PendingRewards());
    Leave();
}

}  // namespace ombrik
