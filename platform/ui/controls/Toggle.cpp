#include "platform/ui/controls/Toggle.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Toggle, _isOn, (_onGraphic, Optional), (_offGraphic, Optional), (_group, Optional),
         (ValueChanged, "changed"), SetIsOn)
DESCRIBE(ToggleGroup, _allowNone)

void Toggle::SetIsOn(bool isOn) {
    if (isOn == _isOn) return;
    SetIsOnWithoutNotify(isOn);
    ValueChanged.Raise(isOn);
}

void Toggle::SetIsOnWithoutNotify(bool isOn) {
    _isOn = isOn;
    Show();
    if (!isOn || !_group) return;
    for (const Ref<Toggle>& other : _group->Toggles()) {
        if (other && other != this) other->SetIsOn(false);
    }
}

void Toggle::OnPointerClick(const PointerEvent& event) {
    if (!IsInteractable()) return;
    const bool staysOn = _isOn && _group && !_group->AllowsNone();
    if (!staysOn) SetIsOn(!_isOn);
}

void Toggle::OnEnabled() {
    Selectable::OnEnabled();
    Show();
}

void Toggle::Show() const {
    if (_onGraphic) _onGraphic->SetActive(_isOn);
    if (_offGraphic) _offGraphic->SetActive(!_isOn);
}

std::vector<Ref<Toggle>> ToggleGroup::Toggles() const {
    std::vector<Ref<Toggle>> toggles = Owner()->GetComponentsInChildren<Toggle>(true);
    std::erase_if(toggles, [this](const Ref<Toggle>& toggle) { return toggle->_group != this; });
    return toggles;
}

}  // namespace ombrik
