/*
 * Keeps whether a control is switched on and pressed, and writes that to its graphic every frame
 * in LateUpdate. Setters therefore only change fields. Derived controls that override the pointer
 * or enabling methods call these versions too, or the look falls behind.
 */
#include "platform/ui/controls/Selectable.h"

#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(Selectable, _interactable, (_targetGraphic, Optional), (_disabledSprite, Optional), _normalColor,
         _pressedColor, _disabledColor)

bool Selectable::IsInteractable() const {
    return _interactable && IsActiveAndEnabled() && CanvasGroup::IsInteractable(*Owner());
}

Ref<Graphic> Selectable::TargetGraphic() const {
    return _targetGraphic ? _targetGraphic : Owner()->GetComponent<Graphic>();
}

bool Selectable::Owns(const SceneObject& element) const { return element.IsBelow(*Owner()); }

void Selectable::OnPointerDown(const PointerEvent& event) { _isPressed = true; }
void Selectable::OnPointerUp(const PointerEvent& event) { _isPressed = false; }

void Selectable::OnEnabled() { ShowState(); }
void Selectable::LateUpdate() { ShowState(); }

void Selectable::OnDisabled() {
    // Otherwise a press under way now would still show after the control is enabled again.
    _isPressed = false;
    if (EventSystem::Focus() == this) EventSystem::SetFocus(nullptr);
}

// Groups above it are off only while something moves: that doesn't turn all their controls grey for a moment.
void Selectable::ShowState() {
    const Ref<Graphic> graphic = TargetGraphic();
    if (!graphic) return;
    // The press is recorded even while the control is off, but shows only when it is on.
    if (_interactable)
        graphic->SetTint(_isPressed ? _normalColor * _pressedColor : _normalColor);
    else
        graphic->SetTint(_disabledSprite ? ombrik::Color() : _disabledColor);
    if (!_disabledSprite) return;
    // Null takes the override away again. Graphics that aren't images keep to the tint.
    if (const auto image = graphic.As<Image>())
        image->SetOverrideSprite(_interactable ? nullptr : _disabledSprite);
}

}  // namespace ombrik
