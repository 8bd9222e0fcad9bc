/*
 * Declares the popup that lists the languages and the button that it clones for each of them.
 */
#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class ScrollRect;
class Text;
class UISettingsMenuController;

// One entry of the list. It knows nothing of languages: the popup hands it a label and what to do
// on a click.
class LanguageSelectionButton : public Component {
    DESCRIBED_CLASS(LanguageSelectionButton, Component)

public:
    void Initialize(const std::string& label, std::function<void()> onClick);
    void SetIsInteractable(bool isInteractable) const;

private:
    Ref<Text> _languageText;
    Ref<Button> _button;
};

// Changes the game's language, which restarts it.
class LanguagePopUp : public Popup {
    DESCRIBED_CLASS(LanguagePopUp, Popup)

public:
    void Open(const Ref<UISettingsMenuController>& settingsMenu);

private:
    void Initialize();
    void OnLanguageButtonClicked(const std::string& code);
    void OnConfirmButtonClicked(const std::string& code);

    Ref<SceneObject> _contentRoot;
    Ref<LanguageSelectionButton> _languageSelectionButtonPrefab;
    Ref<ScrollRect> _scrollRect;
    // Handed over by Open; closed together with the popup once a language is confirmed, if it
    // still exists.
    Ref<UISettingsMenuController> _settingsMenu;
    bool _isInitialized = false;
};

}  // namespace ombrik
