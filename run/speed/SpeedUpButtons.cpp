/*
 * Shows, sells and switches the double speed. The button in a fight derives one state from the
 * game phase, the player's level, ownership and the current speed, and both its look and its
 * reaction to a press follow from that state. A press can show the tooltip, open the selling popup
 * or switch the speed. The popup pauses the fight while open, and its purchase button turns the
 * speed on and closes it. Ownership is always asked of DoubleSpeedService, whose Bought event
 * refreshes the button.
 */
#include "run/speed/SpeedUpButtons.h"

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/InfoPopup.h"
#include "items/config/RunSettings.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/Text.h"
#include "progression/locks/InfoPopupController.h"
#include "run/WorldSettingsManager.h"
#include "run/speed/DoubleSpeedService.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(SpeedUpInfoTooltip, _text)
DESCRIBE(SpeedUpButtonActivationController, _activeRoot, _inactiveRoot, (_foreshadowRoot, Optional),
         (_shopMark, Optional), (_price, Optional), (_adRoot, Optional), (_timerRoot, Optional),
         (_anim, Optional), _speedTexts, (_foreshadowTooltip, Optional), OnPressed)
DESCRIBE(ASpeedUpButtonController)
DESCRIBE(ShopSpeedUpButtonController)
DESCRIBE(PopupSpeedUpButtonController)
DESCRIBE(SpeedUpPopupController, _noAdsTags, OnNoThanksPressed)

namespace {

// Opening and closing the popup must pass the same token, so that the pause which is lifted is the
// one that was set.
constexpr const char* Token = "SpeedUpPopup";

// Shared by the tooltip and the button, so that the level in the text is the one at which
// foreshadowing ends.
int MinimumLevel() { return GetRemoteConfiguration<ABTestingDoubleSpeedConfig>()->speedUpMinLevelToShow; }

}  // namespace

// The tooltip

void SpeedUpInfoTooltip::OnEnabled() {
    _text->SetText(InfoPopupController::ComputeLevelString(MinimumLevel()));
    if (const auto phases = GameStateManager::Instance()) {
        // Leaving the fight hides the tooltip at once, without waiting for its timer. The
        // connection is dropped in OnDisabled and made anew at each enabling.
        _phases = phases->OnStateChanged.Add(this, [this](GameState state) {
            if (state != GameState::Combat) Owner()->SetActive(false);
        });
    }
}

void SpeedUpInfoTooltip::Display() {
    if (GamePhase::Current() != GameState::Combat) return;
    constexpr float shownSeconds = 2;
    Owner()->SetActive(true);
    // Another press restarts the time: pressed at 0 and 1.5 seconds, the tooltip closes at 3.5.
    // Without the Kill, the first timer would close it at 2.
    _disableTween.Kill();
    _disableTween = Tween::DelayedCall(shownSeconds, [owner = Owner()] { owner->SetActive(false); });
    // Real time keeps the display at 2 seconds whatever the speed of the game is.
    _disableTween.SetRealTime(true).BindTo(this);
}

// The button in a fight

void SpeedUpButtonActivationController::OnFirstFrame() {
    const int level = PlayerLevel();
    const auto speed = GetRemoteConfiguration<SpeedBoostConfig>();
    // With a minimum level of 10 and a foreshadow level of 5, the button is destroyed below 5,
    // foreshadowed from 5 to 9 and usable from 10. The return keeps a destroyed button from
    // subscribing to anything.
    if (level < std::min(MinimumLevel(), speed->ForeshadowLevelIndex)) {
        Destroy(Owner());
        return;
    }
    // Decided once; ComputeState doesn't look at the level again.
    _isForeshadowed = level < MinimumLevel();
    for (const auto& text : _speedTexts) text->SetText(Format("x{0}", speed->SpeedMultiplier));
    WorldSettingsManager::OnDoubleSpeedActiveStatusChanged().Add(this, [this](bool) { ApplyState(); });
    GetDoubleSpeedService()->Bought.Add(this, &SpeedUpButtonActivationController::ApplyState);
    if (const auto phases = GameStateManager::Instance())
        phases->OnStateChanged.Add(this, [this](GameState) { ApplyState(); });
    // The events only report changes, so the first look has to be set here.
    ApplyState();
}

SpeedButtonState SpeedUpButtonActivationController::ComputeState() const {
    // The order of the checks is a ranking. Outside combat the button is hidden whatever else
    // holds, and foreshadowing comes before ownership, so an owner below the minimum level still
    // gets the foreshadowed button.
    if (GamePhase::Current() != GameState::Combat) return SpeedButtonState::HIDDEN;
    if (_isForeshadowed) return SpeedButtonState::FORESHADOWED;
    if (!GetDoubleSpeedService()->IsOwned()) return SpeedButtonState::PURCHASABLE;
    return WorldSettingsManager::DoubleSpeedActive() ? SpeedButtonState::OWNED_ACTIVE
                                                     : SpeedButtonState::OWNED_INACTIVE;
}

void SpeedUpButtonActivationController::ApplyState() {
    const SpeedButtonState state = ComputeState();
    if (_anim) _anim->SetBool("Active", state != SpeedButtonState::HIDDEN);
    SetShown(_foreshadowRoot, state == SpeedButtonState::FORESHADOWED);
    SetShown(_activeRoot, state == SpeedButtonState::OWNED_ACTIVE);
    SetShown(_inactiveRoot,
             state == SpeedButtonState::PURCHASABLE || state == SpeedButtonState::OWNED_INACTIVE);
    SetShown(_shopMark, state == SpeedButtonState::PURCHASABLE);
    if (_price) _price->SetText(Grindle::GetLocalizedProductPrice(DoubleSpeedService::PRODUCT));
    SetShown(_adRoot, false);
    SetShown(_timerRoot, false);
}

void SpeedUpButtonActivationController::OnPressed() {
    // The state is computed afresh, so a press acts on the present situation even if the look
    // hasn't been refreshed yet.
    switch (ComputeState()) {
        case SpeedButtonState::HIDDEN:
            break;
        case SpeedButtonState::FORESHADOWED:
            if (_foreshadowTooltip) _foreshadowTooltip->Display();
            break;
        case SpeedButtonState::PURCHASABLE:
            Popup::New<SpeedUpPopupController>().SetBackdrop(BackdropUsage::TriggerEvent);
            break;
        // Both owned states end here, so the same press serves to switch the speed on and off.
        default:
            WorldSettingsManager::Instance()->TriggerDoubleTimescale();
    }
}

// The buttons that sell the double speed

std::string ASpeedUpButtonController::IAPProductKey() const { return DoubleSpeedService::PRODUCT; }
bool ASpeedUpButtonController::CanBePurchased() const { return !GetDoubleSpeedService()->IsOwned(); }

void ShopSpeedUpButtonController::OnFirstFrame() {
    ASpeedUpButtonController::OnFirstFrame();
    // Covers players who owned the speed before the shop was opened; PurchaseCompleted covers
    // those who buy it here.
    if (!CanBePurchased()) Owner()->SetActive(false);
}

void ShopSpeedUpButtonController::PurchaseCompleted() {
    Owner()->SetActive(false);
    // Nothing flies to a counter, so words have to say that it is there.
    Popup::New<InfoPopup>()
        .OnOpen([](InfoPopup& popup) {
            popup.SetTexts(Localization::GetTranslation("l_double_speed"),
                           Localization::GetTranslation("l_double_speed_info"));
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

void PopupSpeedUpButtonController::InitializationCompleted(bool works) {
    ASpeedUpButtonController::InitializationCompleted(works);
    // Closes the popup if the speed turns out to be owned already, whether or not the
    // initialization worked. The button has to sit below a SpeedUpPopupController, because the
    // result of the search isn't checked.
    if (!CanBePurchased()) Owner()->GetComponentInParent<SpeedUpPopupController>()->Close();
}

void PopupSpeedUpButtonController::PurchaseCompleted() {
    WorldSettingsManager::Instance()->SetTimescaleStatus(true);
    Owner()->GetComponentInParent<SpeedUpPopupController>()->Close();
}

void SpeedUpPopupController::OnOpen() { WorldSettingsManager::Instance()->SetPause(true, Token); }
void SpeedUpPopupController::OnClose() { WorldSettingsManager::Instance()->SetPause(false, Token); }

void SpeedUpPopupController::OnEnabled() {
    Popup::OnEnabled();
    SetShown(_noAdsTags, GetFullScreenInterstitialService()->ShouldActivateNoAdsSign());
}

}  // namespace ombrik
