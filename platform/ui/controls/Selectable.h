#pragma once

#include "platform/ui/Graphic.h"
#include "platform/ui/PointerEvents.h"

namespace ombrik {

class Sprite;

// Base of the controls: they can be switched off, and show whether they are off or pressed.
class Selectable : public Component, public IPointerDownHandler, public IPointerUpHandler {
    DESCRIBED_CLASS(Selectable, Component)

public:
    using Requires = RectTransform;

    // Of the control itself.
    void SetInteractable(bool isInteractable) { _interactable = isInteractable; }
    bool Interactable() const { return _interactable; }
    // With the canvas groups above it, and only while it is active: this is what counts.
    bool IsInteractable() const;
    bool IsPressed() const { return _isPressed; }

    // Colours that go over that of the target graphic.
    void SetNormalColor(ombrik::Color color) { _normalColor = color; }
    ombrik::Color NormalColor() const { return _normalColor; }

    Ref<Sprite> DisabledSprite() const { return _disabledSprite; }  // may be null
    void SetDisabledSprite(Ref<Sprite> sprite) { _disabledSprite = sprite; }
    Ref<Graphic> TargetGraphic() const;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    // The control gets or loses the keys. It keeps them while the player presses what belongs to it.
    virtual void OnFocusChanged(bool hasFocus) {}
    virtual bool Owns(const SceneObject& element) const;

    void OnEnabled() override;
    void LateUpdate() override;
    void OnDisabled() override;

private:
    void ShowState();

    bool _interactable = true;
    Ref<Graphic> _targetGraphic;  // by default the one of its object
    Ref<Sprite> _disabledSprite;  // by default only the colour changes
    ombrik::Color _normalColor;
    ombrik::Color _pressedColor{0.82f, 0.82f, 0.82f, 1};
    ombrik::Color _disabledColor{0.7f, 0.7f, 0.7f, 1};
    bool _isPressed = false;
};

}  // namespace ombrik
