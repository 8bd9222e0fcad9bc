/*
 * Turns a click into the Clicked event if the control is interactable then.
 */
#include "platform/ui/controls/Button.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(Button, (Clicked, "click"))

void Button::OnPointerClick(const PointerEvent& event) {
    if (IsInteractable()) Clicked.Raise();
}

}  // namespace ombrik
