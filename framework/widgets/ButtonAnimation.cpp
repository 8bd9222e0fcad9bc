/*
 * Shrinks a button while it is pressed and lets it spring back on release, by a tween of _zoom
 * that SetZoom passes on to the objects. _isIn remembers an accepted press, so that only such a
 * press is followed by scaling out.
 */
#include "framework/widgets/ButtonAnimation.h"

#include <utility>

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(ButtonAnimation, _button, _scaleSelf, _additionalObjects, _scaleIn, _scaleInDuration,
         _scaleOutDuration, _scaleInEase, _scaleOutEase, PlayAnimation)

void ButtonAnimation::OnPointerDown(const PointerEvent&) {
    if (!_button->IsInteractable()) return;
    _isIn = true;
    ScaleIn();
}

// Runs even if the button has been disabled meanwhile.
void ButtonAnimation::OnPointerUp(const PointerEvent&) {
    if (std::exchange(_isIn, false)) ScaleOut();
}

void ButtonAnimation::OnDisabled() {
    // Completes the tween at once, so the objects are back at zoom 1 when the button is enabled
    // again.
    if (std::exchange(_isIn, false)) ScaleOut().Complete();
}

void ButtonAnimation::PlayAnimation() {
    ScaleIn().OnComplete([this] { ScaleOut(); });
}

Tween ButtonAnimation::Scale(float target, float duration, const Easing& ease) {
    // Two tweens would fight over _zoom; the new one starts from the value the old one reached.
    Tween::KillAll(this);
    const auto get = [](const ButtonAnimation& animation) { return animation._zoom; };
    return Tween::To(Ref(this), get, &ButtonAnimation::SetZoom, target, duration).SetEase(ease).SetRealTime();
}

void ButtonAnimation::SetZoom(float zoom) {
    _zoom = zoom;
    // A copy, so that the owner isn't added to the field at each step.
    std::vector<Ref<SceneObject>> objects = _additionalObjects;
    if (_scaleSelf) objects.push_back(Owner());
    for (const Ref<SceneObject>& object : objects) {
        const auto rectangle = object ? RectTransform::Of(*object) : nullptr;
        if (rectangle) rectangle->SetZoom(zoom);
    }
}

}  // namespace ombrik
