/*
 * Ties the button, where there is one, to OpenPopup for as long as the component is enabled.
 */
#include "framework/popups/APopupOpener.h"

#include "platform/data/Describe.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(PopupOpener, (_button, Optional), _poolPopup, OpenPopup)

void PopupOpener::OnEnabled() {
    if (_button) _button->Clicked.Add(this, &PopupOpener::OpenPopup);
}

void PopupOpener::OnDisabled() {
    if (_button) _button->Clicked.Remove(this, &PopupOpener::OpenPopup);
}

}  // namespace ombrik
