/*
 * Runs the settings menu: it pauses the game, offers links, languages and the restoring of
 * purchases, and leads back to the run's pause popup. OnCreated notes the levels it finds,
 * Activate pauses and fills in the texts, and OnDestroyed compares the levels again to report a
 * change. The sliders and the haptic toggle don't talk to the menu: they write to
 * WorldSettingsManager, from which the menu reads the final values. Pausing and blocking the grid
 * use one token, which Resume passes again to release them.
 */
#include "lobby/settings/UISettingsMenuController.h"

#include <algorithm>
#include <cmath>

#include "common/haptics/HapticService.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/notifications/NotificationService.h"
#include "framework/popups/WarningPopup.h"
#include "framework/views/UIService.h"
#include "items/ContextVariables.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "lobby/settings/CloudSettingsUI.h"
#include "lobby/settings/Freshdesk.h"
#include "lobby/settings/LanguagePopUp.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/Toggle.h"
#include "run/WorldSettingsManager.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/hud/InGamePausePopUp.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(UISettingsMenuController, _inGameEndRun, (_restorePurchasesRoot, Optional),
         (_restorePurchasesAnimator, Optional), _languageButtonText, _cloudSettingsUI, _communityAddress,
         ReturnToPause, OpenGDPR, OpenDiscord, OpenFreshdeskSupport, OnLanguageButtonPressed,
         OnRestorePurchasesPressed, ExitGame)
DESCRIBE(UIAudioSlider, _isSFXSlider, _slider)
DESCRIBE(UIHapticToggle, _toggle, _activeWhenHapticOn, _activeWhenHapticOff)

namespace {

constexpr const char* Token = "UISettingsMenuController";

void SetPause(bool isOn) {
    // Without a manager there is nothing to pause, so the call is dropped.
    if (const auto settings = WorldSettingsManager::Instance()) settings->SetPause(isOn, Token);
}

// Levels are floats, so tiny differences count as no change: 0.5 and 0.5004 are close, 0.5 and
// 0.51 are not.
bool AreClose(float volume, float other) { return std::abs(other - volume) < 0.001f; }

}  // namespace

void UISettingsMenuController::OnCreated() {
    Popup::OnCreated();
    _initialMusicLevel = WorldSettingsManager::MusicLevel();
    _initialSFXLevel = WorldSettingsManager::SFXLevel();
    _initialHapticEnabled = WorldSettingsManager::IsHapticEnabled();
    if (_restorePurchasesRoot) _restorePurchasesRoot->SetActive(false);
}

void UISettingsMenuController::Activate(bool inGame) {
    _isInGame = inGame;
    _inGameEndRun->SetActive(inGame);
    // Done for a run only; Resume tests the same flag, so that it doesn't unblock what was never
    // blocked.
    if (inGame) BaseGameContext::BlockInputOnGrid(Token);
    SetPause(true);
    _languageButtonText->SetText(Localization::GetTranslation("langName"));
    RefreshCloudSettings();
}

void UISettingsMenuController::RefreshCloudSettings() const { _cloudSettingsUI->Init(); }

void UISettingsMenuController::OnClose() { Resume(); }

// Called from both OnClose and OnDestroyed, so that the game also goes on if the menu is destroyed
// without having been closed. It may therefore run twice for one opening.
void UISettingsMenuController::Resume() const {
    if (_isInGame) BaseGameContext::UnblockInputOnGrid(Token);
    SetPause(false);
}

void UISettingsMenuController::OnExitButtonPressed() { Close(); }

void UISettingsMenuController::OnDestroyed() {
    Resume();
    Popup::OnDestroyed();
    Preferences::Flush();  // so that the choice survives a crash
    // Compares the end with the beginning, so a slider that was moved and put back reports
    // nothing.
    const bool isUnchanged = AreClose(_initialMusicLevel, WorldSettingsManager::MusicLevel()) &&
                             AreClose(_initialSFXLevel, WorldSettingsManager::SFXLevel()) &&
                             _initialHapticEnabled == WorldSettingsManager::IsHapticEnabled();
    if (!isUnchanged) GameplayAnalyticsService::SettingsChanged();
}

// Links

void UISettingsMenuController::OpenGDPR() { Grindle::ShowGDPRSettings(); }

void UISettingsMenuController::OpenDiscord() {
    // Copies the address, so that the callback doesn't need the menu to be alive.
    const auto open = [address = _communityAddress] { Device::OpenAddress(address); };
    // The callback is handed to the rewards. If they answer false, it is called right here, so
    // that the press still opens the address.
    if (GetContextVariables()->ApplyDiscordRewards(open))
        GetNotificationService()->Notify(ContextVariables::DISCORD_BUTTON_CLICKED);
    else
        open();
}

void UISettingsMenuController::OpenFreshdeskSupport() {
    Freshdesk::OpenLink(UserPurchasedProducts::All().empty() ? "Free" : "Paid");
}

void UISettingsMenuController::OnLanguageButtonPressed() {
    Popup::New<LanguagePopUp>()
        .OnOpen([self = Ref(this)](LanguagePopUp& popup) { popup.Open(self); })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

void UISettingsMenuController::OnRestorePurchasesPressed() {
    if (_restorePurchasesAnimator) _restorePurchasesAnimator->SetBool("Restoring", true);
    // Captures the animator instead of the menu, and RestoreCompleted is static, so the answer can
    // be handled without the menu. The animator is optional and is tested again here.
    Grindle::RestorePurchases([animator = _restorePurchasesAnimator](bool succeeded, const std::string&) {
        RestoreCompleted(succeeded);
        if (!animator) return;
        animator->SetBool("Restoring", false);
        animator->SetTrigger(succeeded ? "Successful" : "Failed");
    });
}

void UISettingsMenuController::RestoreCompleted(bool succeeded) {
    IAPPurchaseHandler::RestorePurchasesFinished().Raise();
    // Consumables don't count. A player who owns nothing else gets "l_nothing_to_restore" and the
    // look of bad news, even though the request succeeded.
    const bool hasAny = std::ranges::any_of(UserPurchasedProducts::All(), [](const auto& product) {
        return product.ProductType != PurchaseProductType::Consumable;
    });
    const char* outcome = !succeeded ? "l_purchase_error" : hasAny ? "l_restored" : "l_nothing_to_restore";
    WarningPopup::Tell(Localization::GetTranslation("l_restore_purchases"),
                       Localization::GetTranslation(outcome),
                       succeeded && hasAny ? WarningPopup::News::Good : WarningPopup::News::Bad);
}

// Back to the run

void UISettingsMenuController::ReturnToPause() {
    if (_isInGame) ShowPause(false).Forget();
}

void UISettingsMenuController::ExitGame() {
    // The settings close first. ShowPause is static, so it carries on without them.
    Close();
    ShowPause(true).Forget();
}

Task<> UISettingsMenuController::ShowPause(bool asksForEnd) {
    const auto pause = co_await GetUIService()->ShowPopUp<InGamePausePopUp>();
    // The popup may be null, and then the question about the end is skipped.
    if (pause && asksForEnd) pause->OnEndRunClicked();
}

// Its controls

void UIAudioSlider::OnCreated() {
    // Set without notifying, so that showing the stored level isn't taken for a change by the
    // player.
    _slider->SetValueWithoutNotify(_isSFXSlider ? WorldSettingsManager::SFXLevel()
                                                : WorldSettingsManager::MusicLevel());
    _slider->ValueChanged.Add([this](float value) {
        const auto settings = WorldSettingsManager::Instance();
        if (_isSFXSlider)
            settings->SetSFXVolumeLevel(value);
        else
            settings->SetMusicVolumeLevel(value);
    });
}

void UIHapticToggle::OnCreated() {
    Owner()->SetActive(false);
    SetObjectsActive(false);
    _toggle->SetIsOnWithoutNotify(WorldSettingsManager::IsHapticEnabled());
    _toggle->ValueChanged.Add([this](bool isOn) {
        WorldSettingsManager::Instance()->SetHapticActivationStatus(isOn);
        SetObjectsActive(isOn);
        if (isOn) HapticService::Play(HapticIntensity::Soft);
    });
}

void UIHapticToggle::SetObjectsActive(bool isOn) const {
    // The two lists are opposites: with haptics on, the first is shown and the second hidden.
    for (const auto& object : _activeWhenHapticOn) object->SetActive(isOn);
    for (const auto& object : _activeWhenHapticOff) object->SetActive(!isOn);
}

}  // namespace ombrik
