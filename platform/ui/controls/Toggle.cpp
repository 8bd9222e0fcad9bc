/*
 * Keeps an on or off value and shows one of two optional objects to match it; a click goes through
 * SetIsOn, which does nothing unless the value differs.
 */
#include "platform/ui/controls/Toggle.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Toggle, _isOn, (_onGraphic, Optional), (_offGraphic, Optional), (ValueChanged, "changed"), SetIsOn)

void Toggle::SetIsOn(bool isOn) {
    if (isOn == _isOn) return;
    SetIsOnWithoutNotify(isOn);
    // Raised last, so that handlers find the new value and objects in place.
    ValueChanged.Raise(isOn);
}

void Toggle::SetIsOnWithoutNotify(bool isOn) {
    _isOn = isOn;
    Show();
}

void Toggle::OnPointerClick(const PointerEvent& event) {
    if (IsInteractable()) SetIsOn(!_isOn);
}

void Toggle::OnEnabled() {
    Selectable::OnEnabled();
    Show();
}

void Toggle::Show() const {
    if (_onGraphic) _onGraphic->SetActive(_isOn);
    if (_offGraphic) _offGraphic->SetActive(!_isOn);
}

}  // namespace ombrik
