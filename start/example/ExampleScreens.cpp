/*
 * Runs the example's screens, from connecting to changing saved values. ExampleMainCanvas starts
 * with the connection screen alone; a click there starts the server, and once that has finished
 * the canvas swaps in the connected screen. That one redraws its texts from the save system every
 * frame, so its buttons only change the data and never touch the texts. GenericPopup and
 * LogoutButton are separate helpers that ask for an answer before they act.
 */
#include "start/example/ExampleScreens.h"

#include <algorithm>
#include <utility>

#include "lobby/settings/CloudSettingsUI.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/TextInput.h"
#include "start/example/ExampleSaveSystem.h"

namespace ombrik {

using NakamaExample::ExampleSaveSystem;

DESCRIBE(NotConnectedScreen, _loadingText, OnLoadClicked)
DESCRIBE(ConnectedScreen, _levelText, _softText, _loginText, _settingsUI, OnSoftPlus, OnSoftMinus,
         OnLevelPlus, OnLevelMinus, OnLeaderboardClicked)
DESCRIBE(LeaderboardExampleUI, _scoreText, _playerName, _leaderboardText, Hide, OnScorePlus, OnScoreMinus,
         OnNameChanged, PushToServer, LoadFromServer)
DESCRIBE(GenericPopup, title, message, cancelButton, confirmButton)
DESCRIBE(LogoutButton, onConfirmed, popupContainer, ShowPopup, HidePopup, OnConfirmClicked)
DESCRIBE(ExampleMainCanvas, NotConnectedScreen, ConnectedScreen, LeaderboardUI, GenericPopup)

void NotConnectedScreen::Show() {
    loading = false;
    Owner()->SetActive(true);
    _loadingText->SetActive(false);
}

void NotConnectedScreen::Hide() {
    Owner()->SetActive(false);
    loading = false;
    _loadingText->SetActive(true);
}

void NotConnectedScreen::OnLoadClicked() {
    // `exchange` returns the former value, so only the first click starts a load and further ones
    // are ignored while it runs.
    if (!std::exchange(loading, true)) Load().Forget();
}

Task<> NotConnectedScreen::Load() {
    _loadingText->SetActive(true);
    // The connected screen appears only after this await, so the records it reads have been
    // through the start of the server.
    co_await NakamaManager::Instance()->StartServerAsync(
        std::make_shared<NakamaExample::ExampleDataConfigurator>());
    OnNakamaComplete();
}

void NotConnectedScreen::OnNakamaComplete() {
    loading = false;
    ExampleMainCanvas::Instance()->ShowConnectedScreen();
}

void ConnectedScreen::Show() {
    Owner()->SetActive(true);
    _settingsUI->Init();
}

void ConnectedScreen::Hide() { Owner()->SetActive(false); }

void ConnectedScreen::Update() {
    // While the account is being replaced nothing is read from it. The flag makes the first frame
    // after the reload set up the settings panel again, once.
    if (NakamaManager::ReloadingGame()) {
        _isStale = true;
        return;
    }
    if (std::exchange(_isStale, false)) _settingsUI->Init();
    _loginText->SetText(NakamaManager::Instance()->IsLoggedIn() ? "Logged in" : "Not logged in");
    _levelText->SetText(Format("Level {0}", ExampleSaveSystem::GetCurrentLevel()));
    _softText->SetText(Format("Soft {0}", ExampleSaveSystem::GetCurrentSoft()));
}

void ConnectedScreen::OnSoftPlus() {
    ExampleSaveSystem::SetCurrentSoft(ExampleSaveSystem::GetCurrentSoft() + 1);
}
void ConnectedScreen::OnSoftMinus() {
    // Stops at zero: from 0 the result is max(-1, 0) = 0.
    ExampleSaveSystem::SetCurrentSoft(std::max(ExampleSaveSystem::GetCurrentSoft() - 1, 0));
}
void ConnectedScreen::OnLevelPlus() {
    ExampleSaveSystem::SetCurrentLevel(ExampleSaveSystem::GetCurrentLevel() + 1);
}
void ConnectedScreen::OnLevelMinus() {
    ExampleSaveSystem::SetCurrentLevel(std::max(ExampleSaveSystem::GetCurrentLevel() - 1, 0));
}
// The connected screen stays active while the leaderboard is shown.
void ConnectedScreen::OnLeaderboardClicked() { ExampleMainCanvas::Instance()->LeaderboardUI->Show(); }

void LeaderboardExampleUI::Show() { Owner()->SetActive(true); }
void LeaderboardExampleUI::Hide() { Owner()->SetActive(false); }

void GenericPopup::OnFirstFrame() {
    // The handlers are added once and look up the callback at the click, so each Show can bring
    // its own configuration without adding them again.
    cancelButton->Clicked.Add(this, [this] { Answer(&GenericPopupConfig::cancelCallback); });
    confirmButton->Clicked.Add(this, [this] { Answer(&GenericPopupConfig::confirmCallback); });
}

void GenericPopup::Answer(std::function<void()> GenericPopupConfig::*callback) {
    // Works on a copy, so the running function survives a callback that replaces `_config`. A null
    // callback just closes the popup.
    if (const auto action = _config.*callback) action();
    Hide();
}

void GenericPopup::Show(GenericPopupConfig config) {
    Owner()->SetActive(true);
    title->SetText(config.title);
    message->SetText(config.message);
    // The move comes last because the texts above are still read from `config`.
    _config = std::move(config);
}

void GenericPopup::Hide() { Owner()->SetActive(false); }

// A confirmation left open doesn't reappear when the button is enabled again.
void LogoutButton::OnEnabled() { HidePopup(); }

void LogoutButton::ShowPopup() {
    Owner()->SetAsLastSibling();
    popupContainer->SetActive(true);
}

void LogoutButton::HidePopup() { popupContainer->SetActive(false); }

void LogoutButton::OnConfirmClicked() {
    onConfirmed.Raise();
    HidePopup();
}

Ref<ExampleMainCanvas> ExampleMainCanvas::Instance() {
    static Ref<ExampleMainCanvas> instance;
    // The scene is searched only while no canvas is remembered; later calls reuse the result.
    if (!instance) instance = Scenes::FindFirst<ExampleMainCanvas>();
    return instance;
}

void ExampleMainCanvas::OnCreated() {
    NotConnectedScreen->Show();
    ConnectedScreen->Hide();
    GenericPopup->Hide();
    LeaderboardUI->Hide();
}

void ExampleMainCanvas::ShowConnectedScreen() {
    NotConnectedScreen->Hide();
    ConnectedScreen->Show();
}

}  // namespace ombrik
