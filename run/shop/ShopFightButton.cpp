/*
 * Works out which fight button applies each time it is asked, and stores no choice. When the
 * coming fight changes, UpdateFightButtonVariant has to run to swap the buttons on screen.
 */
#include "run/shop/ShopFightButton.h"

#include <utility>

#include "platform/scene/SetShown.h"
#include "platform/ui/controls/Button.h"
#include "run/bookkeeping/GameProgressManager.h"

namespace ombrik {

Ref<Button> ShopFightButton::Active() const {
    return GameProgressManager::Instance()->IsCurrentFightHard() && _hard ? _hard : _usual;
}

void ShopFightButton::UpdateFightButtonVariant() {
    for (const auto& button : {_usual, _hard}) SetShown(button, _isVisible && button == Active());
}

void ShopFightButton::SetVisible(bool isVisible) {
    _isVisible = isVisible;
    UpdateFightButtonVariant();
}

void ShopFightButton::Lock(const Ref<Sprite>& lockedSprite) {
    const auto button = Active();
    if (!button) return;
    // A second Lock must not save the sprite again, or it would keep the lock's own sprite as the
    // usual one.
    if (!_locked) {
        _locked = button;
        _usualDisabledSprite = button->DisabledSprite();
    }
    button->SetInteractable(false);
    button->SetDisabledSprite(lockedSprite);
}

// Clears the stored button as it reads it, so a second Unlock does nothing.
void ShopFightButton::Unlock() {
    const auto button = std::exchange(_locked, nullptr);
    if (!button) return;
    button->SetInteractable(true);
    button->SetDisabledSprite(std::exchange(_usualDisabledSprite, nullptr));
}

}  // namespace ombrik
