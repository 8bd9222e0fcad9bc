#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "framework/screens/ISettingsMenu.h"

namespace ombrik {

class Animator;
class CloudSettingsUI;
class Slider;
class Text;
class Toggle;

// The settings menu of the lobby and of the run. The game is paused while it is open.
class UISettingsMenuController : public Popup, public ISettingsMenu {
    DESCRIBED_CLASS(UISettingsMenuController, Popup)

public:
    void Activate(bool inGame) override;
    void RefreshCloudSettings() const;

    void OnExitButtonPressed();
    void ReturnToPause();  // that of the run, if there is one
    void OpenGDPR();
    void OpenDiscord();
    void OpenFreshdeskSupport();
    void OnLanguageButtonPressed();
    void OnRestorePurchasesPressed();
    void ExitGame();  // asks whether the run shall end

    void OnCreated() override;
    void OnDestroyed() override;

protected:
    void OnClose() override;

private:
    static Task<> ShowPause(bool asksForEnd);
    void Resume() const;
    static void RestoreCompleted(bool succeeded);  // the menu may be closed by then

    Ref<SceneObject> _inGameEndRun;
    Ref<SceneObject> _restorePurchasesRoot;  // these two may be null
    Ref<Animator> _restorePurchasesAnimator;
    Ref<Text> _languageButtonText;
    Ref<CloudSettingsUI> _cloudSettingsUI;
    std::string _communityAddress;
    bool _isInGame = false;
    float _initialMusicLevel = 0, _initialSFXLevel = 0;
    bool _initialHapticEnabled = false;
};

class UIAudioSlider : public Component {
    DESCRIBED_CLASS(UIAudioSlider, Component)

public:
    void OnCreated() override;

private:
    bool _isSFXSlider = false;  // true: sets the sounds; false: the music
    Ref<Slider> _slider;
};

// Keeps itself hidden: players aren't offered this.
class UIHapticToggle : public Component {
    DESCRIBED_CLASS(UIHapticToggle, Component)

public:
    void OnCreated() override;

private:
    void SetObjectsActive(bool isOn) const;

    Ref<Toggle> _toggle;
    std::vector<Ref<SceneObject>> _activeWhenHapticOn, _activeWhenHapticOff;
};

}  // namespace ombrik
