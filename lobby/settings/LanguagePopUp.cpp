/*
 * Fills a popup with one button for each language code, and carries a choice through to a restart
 * of the game. A press only opens a confirmation; its confirm button stores the code, forces the
 * language, closes this popup and the settings menu, and restarts. The confirmation holds a
 * reference to this popup and tests it, since the answer comes later.
 */
#include "lobby/settings/LanguagePopUp.h"

#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/views/DefaultSceneTransition.h"
#include "lobby/settings/UISettingsMenuController.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Preferences.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

DESCRIBE(LanguageSelectionButton, _languageText, _button)
DESCRIBE(LanguagePopUp, _contentRoot, _languageSelectionButtonPrefab, _scrollRect)

void LanguageSelectionButton::Initialize(const std::string& label, std::function<void()> onClick) {
    _languageText->SetText(label);
    _button->Clicked.Add(std::move(onClick));
    SetIsInteractable(true);
}

void LanguageSelectionButton::SetIsInteractable(bool isInteractable) const {
    _button->SetInteractable(isInteractable);
}

void LanguagePopUp::Open(const Ref<UISettingsMenuController>& settingsMenu) {
    _settingsMenu = settingsMenu;
    Initialize();
    // Back to the top at each opening, because the list itself is built only once and would keep
    // its last position.
    _scrollRect->SetVerticalNormalizedPosition(1);
}

void LanguagePopUp::Initialize() {
    // std::exchange returns the old flag while setting it, so a second opening doesn't add the
    // buttons again.
    if (std::exchange(_isInitialized, true)) return;
    for (const std::string& code : Localization::LanguageCodes()) {
        const auto button = Instantiate(_languageSelectionButtonPrefab, _contentRoot);
        button->Initialize(Localization::GetTranslation("langName", code),
                           [this, code] { OnLanguageButtonClicked(code); });
        // The current language can't be picked. This must follow Initialize, which makes the
        // button interactable.
        button->SetIsInteractable(code != Localization::LanguageCode());
    }
}

void LanguagePopUp::OnLanguageButtonClicked(const std::string& code) {
    Popup::New<ConfirmationPopup>().OnOpen([self = Ref(this), code](ConfirmationPopup& popup) {
        const auto confirm = [self, code, opened = Ref(&popup)] {
            if (self) self->OnConfirmButtonClicked(code);
            opened->Close();
        };
        popup.Init(Localization::GetTranslation("changeDesc"),
                   {Localization::GetTranslation("l_confirm"), confirm},
                   {Localization::GetTranslation("l_cancel"), nullptr});
    });
}

void LanguagePopUp::OnConfirmButtonClicked(const std::string& code) {
    // The choice is written and forced before the restart.
    Preferences::SetText("Language", code);
    Localization::ForceLanguage(code);
    Close();
    if (_settingsMenu) _settingsMenu->OnExitButtonPressed();
    BaseGameContext::Instance()->RestartAsync(std::make_shared<DefaultSceneTransition>()).Forget();
}

}  // namespace ombrik
