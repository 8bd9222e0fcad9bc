/*
 * Pages through the boss missions by an index, which is either set from a mission before opening
 * or moved by the arrows. Show hands the mission at that index to the display and the environment
 * and decides which arrows are visible. A turn blocks input, starts the animation and calls Show
 * after a short delay.
 */
#include "lobby/bosses/BossBattleCanvasController.h"

#include <algorithm>

#include "framework/RemoteConfigService.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/config/RunSettings.h"
#include "lobby/bosses/BossBattleDisplayController.h"
#include "lobby/bosses/BossModeChapterSelectionScreen.h"
#include "lobby/bosses/BossPreGameEnvironmentUpdater.h"
#include "modes/boss/BossModeService.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"

namespace ombrik {

DESCRIBE(BossBattleCanvasController, _bossBattleDisplay, _rightArrowRoot, _leftArrowRoot, _leaderboardButton,
         _canvasGroup, _animator, _bossPreGameEnvironmentUpdater, OnRightPressed, OnLeftPressed,
         OnReturnButtonPressedCallback)

void BossBattleCanvasController::SetBossMission(const BossMissionSO& mission) {
    _displayOn = GetBossModeService()->ProgressionSubService().GetBossLevelIndex(mission);
}

void BossBattleCanvasController::SetOnBossBattleStartedCallback(std::function<void()> callback) {
    _bossBattleDisplay->SetOnBossBattleStartedCallback(std::move(callback));
}

void BossBattleCanvasController::OnOpen() {
    _leaderboardButton->SetActive(GetRemoteConfiguration<ABLeaderboard>()->Activate);
    // Closing during a page change kills the call that would have ended the block, so each opening
    // lifts it.
    _canvasGroup->SetInteractable(true);
    GetMainMenuScreen()->TabsController()->FadeOut(true);
    Show();
}

void BossBattleCanvasController::OnClose() {
    // Without this, a pending change could still call Show and update the environment after it was
    // told that the canvas has closed.
    _change.Kill();
    // Shows the tabs again, however the player leaves this screen.
    if (const auto menu = GetMainMenuScreen()) menu->TabsController()->FadeIn(true);
    _bossPreGameEnvironmentUpdater->OnBossCanvasClosed();
}

void BossBattleCanvasController::Show() {
    const auto& missions = GetBossModeService()->GetBossMissions();
    const auto& mission = missions.at(_displayOn);
    _bossBattleDisplay->SetDisplay(mission);
    // With three missions, index 2 gives 3 < 3, so the last page has no right arrow.
    _rightArrowRoot->SetActive(_displayOn + 1 < std::ssize(missions));
    _leftArrowRoot->SetActive(_displayOn > 0);
    _bossPreGameEnvironmentUpdater->UpdateEnvironment(*mission);
}

void BossBattleCanvasController::Turn(int by) {
    const int last = static_cast<int>(GetBossModeService()->GetBossMissions().size()) - 1;
    // A step beyond either end stays on the end page: index 0 with a step of -1 gives 0 again.
    _displayOn = std::clamp(_displayOn + by, 0, last);
    // A second turn within the delay replaces the first, so Show runs once, for the newest index.
    _change.Kill();
    _canvasGroup->SetInteractable(false);
    _animator->SetTrigger("ChangeDisplay");
    _change = Tween::DelayedCall(0.2f, [this] {
                  Show();
                  _canvasGroup->SetInteractable(true);
              }).BindTo(this);
}

void BossBattleCanvasController::OnReturnButtonPressedCallback() {
    GetMainMenuScreen()->ScreenSystem()->Open<BossModeChapterSelectionScreen>();
}

}  // namespace ombrik
