#pragma once

#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/controls/Selectable.h"

namespace ombrik {

class ToggleGroup;

// A switch. It shows one object while it is on and may show another one while it is off.
//
//     "Toggle": {"isOn": true, "onGraphic": "CheckMark", "changed": "ApplySound"}
class Toggle : public Selectable, public IPointerClickHandler {
    DESCRIBED_CLASS(Toggle, Selectable)

public:
    bool IsOn() const { return _isOn; }
    void SetIsOn(bool isOn);  // of a group, the others go off
    void SetIsOnWithoutNotify(bool isOn);
    AuthoredEvent<bool> ValueChanged;

    void OnPointerClick(const PointerEvent& event) override;
    void OnEnabled() override;

private:
    friend class ToggleGroup;
    void Show() const;

    bool _isOn = false;
    Ref<SceneObject> _onGraphic;
    Ref<SceneObject> _offGraphic;
    Ref<ToggleGroup> _group;
};

// Of the toggles below its object that name it as their group, one is on.
class ToggleGroup : public Component {
    DESCRIBED_CLASS(ToggleGroup, Component)

public:
    std::vector<Ref<Toggle>> Toggles() const;
    bool AllowsNone() const { return _allowNone; }

private:
    bool _allowNone = false;  // a tap on the one that is on switches it off
};

}  // namespace ombrik
