#include "run/hud/InGamePausePopUp.h"

#include "battlefield/stage/GameStateManager.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "framework/BaseGameContext.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/views/DefaultSceneTransition.h"
#include "framework/views/UIService.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Text.h"
#include "run/WorldSettingsManager.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/Gameplay.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(InGamePausePopUp, _pausePanel, _confirmationPanel, _question, OnOkClicked, OnSettingsClicked,
         OnEndRunClicked, OnEndRunCancelled, OnEndRunConfirmed)
DESCRIBE(PauseButton, Pause)

namespace {

constexpr const char* Token = "InGamePausePopUp";

void SetPause(bool isOn, const char* who = Token) {
    if (const auto settings = WorldSettingsManager::Instance()) settings->SetPause(isOn, who);
}

}  // namespace

void InGamePausePopUp::Show(std::shared_ptr<IViewData> data, const Action& onShowStarted,
                            const Action& onShowCompleted) {
    BaseGameContext::BlockInputOnGrid(Token);
    SetPause(true);
    OnEndRunCancelled();
    BasePopUp::Show(data, onShowStarted, onShowCompleted);
}

void InGamePausePopUp::Hide(const Action& onHideStarted, const Action& onHideCompleted) {
    BaseGameContext::UnblockInputOnGrid(Token);
    SetPause(false);
    BasePopUp::Hide(onHideStarted);
    // Goes slowly at first, while the shade of the settings comes: else the screen would flash between them.
    const auto group = Owner()->GetComponent<CanvasGroup>();
    group->SetAlpha(1);
    Tween::Fade(group, 0, 0.15f).SetEase(Ease::InQuad).SetRealTime().OnComplete(onHideCompleted);
}

void InGamePausePopUp::OnOkClicked() { GetUIService()->HidePopUp(Id()); }

void InGamePausePopUp::OnSettingsClicked() {
    if (!IsVisible()) return;
    GetUIService()->HidePopUp(Id());
    GameplayScreen::Current()->OnSettingsButtonClicked();
}

void InGamePausePopUp::OnEndRunClicked() {
    // The run may have ended while the pause opened, and nobody gives up one that is won.
    if (GameProgressManager::Instance()->IsWon() ||
        GameStateManager::IsLevelEnd(GameStateManager::Instance()->CurrentGameState()))
        return OnOkClicked();
    _pausePanel->SetActive(false);
    _confirmationPanel->SetActive(true);
    _question->SetText(Gameplay::QuestionBeforeLeaving(*CurrentMode()));
}

void InGamePausePopUp::OnEndRunCancelled() {
    _pausePanel->SetActive(true);
    _confirmationPanel->SetActive(false);
}

void InGamePausePopUp::OnEndRunConfirmed() {
    if (!IsVisible()) return;
    GetUIService()->HidePopUp(Id());
    EndRun().Forget();
}

// The run is paused during the advertisement, so that nobody can win a run that he has given up.
Task<> InGamePausePopUp::EndRun() {
    SetPause(true, "EndRun");
    const auto leave = [](bool) {
        GetNotificationService()->Notify(NotificationGameplay::GameQuit);
        SetPause(false, "EndRun");
        BaseGameContext::Instance()->RestartAsync(std::make_shared<DefaultSceneTransition>()).Forget();
    };
    try {
        co_await BaseGameContext::Get<FullScreenInterstitialService>()->ShowInterstitialAsync(
            "triggerExitGame", leave);
    } catch (...) {
        Log::Exception(std::current_exception(), "the advertisement after a run that was given up");
        leave(false);
    }
}

// After the end of a run there is the end screen instead. The settings may have opened the pause, too.
void PauseButton::Pause() {
    if (_isOpening || Scenes::FindFirst<InGamePausePopUp>() ||
        GameStateManager::IsLevelEnd(GameStateManager::Instance()->CurrentGameState()))
        return;
    _isOpening = true;
    Open(this).Forget();
}

Task<> PauseButton::Open(Ref<PauseButton> self) {
    co_await GetUIService()->ShowPopUp<InGamePausePopUp>();
    if (self) self->_isOpening = false;
}

}  // namespace ombrik
