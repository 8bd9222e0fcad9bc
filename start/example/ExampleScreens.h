#pragma once

#include <functional>
#include <string>

#include "platform/core/Task.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class CloudSettingsUI;
class Text;
class TextInput;

// The screens of `ombrik --scene SaveExample`: a level and an amount of coins that are kept, an account that
// can be linked, and a way out of it.

// Starts the connection, and is shown until there is one.
class NotConnectedScreen : public Component {
    DESCRIBED_CLASS(NotConnectedScreen, Component)

public:
    void Show();
    void Hide();
    void OnLoadClicked();
    void OnNakamaComplete();

private:
    Task<> Load();

    Ref<SceneObject> _loadingText;
    bool loading = false;
};

// Shows and changes what is kept in the account.
class ConnectedScreen : public Component {
    DESCRIBED_CLASS(ConnectedScreen, Component)

public:
    void Show();
    void Hide();

    void OnSoftPlus();
    void OnSoftMinus();
    void OnLevelPlus();
    void OnLevelMinus();
    void OnLeaderboardClicked();

    void Update() override;

private:
    Ref<Text> _levelText;
    Ref<Text> _softText;
    Ref<Text> _loginText;
    Ref<CloudSettingsUI> _settingsUI;
    bool _isStale = false;  // the account is being replaced
};

// A panel to build a leaderboard in.
class LeaderboardExampleUI : public Component {
    DESCRIBED_CLASS(LeaderboardExampleUI, Component)

public:
    void Show();
    void Hide();
    void OnScorePlus() {}
    void OnScoreMinus() {}
    void OnNameChanged() {}
    void PushToServer() {}
    void LoadFromServer() {}

private:
    Ref<Text> _scoreText;
    Ref<TextInput> _playerName;
    Ref<Text> _leaderboardText;
};

struct GenericPopupConfig {
    std::string title;
    std::string message;
    std::function<void()> cancelCallback;  // both callbacks may be null
    std::function<void()> confirmCallback;
};

// A popup that belongs to the scene and doesn't need the popup system.
class GenericPopup : public Component {
    DESCRIBED_CLASS(GenericPopup, Component)

public:
    void Show(GenericPopupConfig config);
    void Hide();

    void OnFirstFrame() override;

private:
    void Answer(std::function<void()> GenericPopupConfig::*callback);

    Ref<Text> title;
    Ref<Text> message;
    Ref<Button> cancelButton;
    Ref<Button> confirmButton;
    GenericPopupConfig _config;
};

// Asks for a confirmation before it runs the operations that content has bound to it.
class LogoutButton : public Component {
    DESCRIBED_CLASS(LogoutButton, Component)

public:
    AuthoredEvent<> onConfirmed;

    void ShowPopup();
    void HidePopup();
    void OnConfirmClicked();

    void OnEnabled() override;

private:
    Ref<SceneObject> popupContainer;
};

class ExampleMainCanvas : public Component {
    DESCRIBED_CLASS(ExampleMainCanvas, Component)

public:
    static Ref<ExampleMainCanvas> Instance();
    void ShowConnectedScreen();

    void OnCreated() override;

    Ref<ombrik::NotConnectedScreen> NotConnectedScreen;
    Ref<ombrik::ConnectedScreen> ConnectedScreen;
    Ref<LeaderboardExampleUI> LeaderboardUI;
    Ref<ombrik::GenericPopup> GenericPopup;
};

}  // namespace ombrik
