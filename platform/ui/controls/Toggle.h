#pragma once

#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/controls/Selectable.h"

namespace ombrik {

// A switch. It shows one object while it is on and may show another one while it is off.
//
//     "Toggle": {"isOn": true, "onGraphic": "CheckMark", "changed": "ApplySound"}
class Toggle : public Selectable, public IPointerClickHandler {
    DESCRIBED_CLASS(Toggle, Selectable)

public:
    bool IsOn() const { return _isOn; }
    void SetIsOn(bool isOn);
    void SetIsOnWithoutNotify(bool isOn);
    AuthoredEvent<bool> ValueChanged;

    void OnPointerClick(const PointerEvent& event) override;
    void OnEnabled() override;

private:
    void Show() const;

    bool _isOn = false;
    Ref<SceneObject> _onGraphic;
    Ref<SceneObject> _offGraphic;
};

}  // namespace ombrik
