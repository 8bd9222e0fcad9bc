/*
 * Fills the panel from two numbers, the player's total power and the power a mission requires. It
 * is shown only in the states LockedTimer and Unlocked, and in the others the texts keep their
 * last values.
 */
#include "lobby/chests/PowerPanelView.h"

#include "items/NumberExtension.h"
#include "items/gears/GearService.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(PowerPanelView, _powerText, _lowPowerIcon, _onlyShowTargetPower, _disableWeakFeedbacks,
         _lowPowerColor, _weakThreshold)

void PowerPanelView::Refresh(double targetPower, ScreenUIState state) {
    const bool isShown = state == ScreenUIState::LockedTimer || state == ScreenUIState::Unlocked;
    Owner()->SetActive(isShown);
    if (!isShown) return;
    const double total = GetGearService()->GetTotalPower();
    const std::string own = NumberExtension::Format(total), target = NumberExtension::Format(targetPower);
    // With a threshold of 0.8 and 1000 required, the total is compared with 800.
    const bool isWeak =
        !_disableWeakFeedbacks && NumberExtension::ReadsLess(total, _weakThreshold * targetPower);
    if (!_disableWeakFeedbacks) _lowPowerIcon->SetActive(isWeak);
    _powerText->SetColor(isWeak ? _lowPowerColor : Color{});
    _powerText->Horizontal = _onlyShowTargetPower ? HorizontalAlignment::Center : HorizontalAlignment::Left;
    // The white tag overrides the text's colour from there on, so only the player's own number can
    // take the colour for low power.
    _powerText->SetText(_onlyShowTargetPower ? "<color=white>" + target : own + " <color=white>/ " + target);
}

}  // namespace ombrik
