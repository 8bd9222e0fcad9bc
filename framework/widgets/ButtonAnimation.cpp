#include "framework/widgets/ButtonAnimation.h"

#include <utility>

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Button.h"

namespace ombrik {

DESCRIBE(ButtonAnimation, _button, _scaleSelf, _additionalObjects, _scaleIn, _scaleInDuration,
         _scaleOutDuration, _scaleInEase, _scaleOutEase, PlayAnimation)

void ButtonAnimation::OnPointerDown(const PointerEvent&) {
    if (!_button->IsInteractable()) return;
    _isIn = true;
    ScaleIn();
}

// Also when the button has been switched off meanwhile.
void ButtonAnimation::OnPointerUp(const PointerEvent&) {
    if (std::exchange(_isIn, false)) ScaleOut();
}

void ButtonAnimation::OnDisabled() {
    if (std::exchange(_isIn, false)) ScaleOut().Complete();
}

void ButtonAnimation::PlayAnimation() {
    ScaleIn().OnComplete([this] { ScaleOut(); });
}

TweenSequence ButtonAnimation::Scale(float target, float duration, const Easing& ease) const {
    std::vector<Ref<SceneObject>> objects = _additionalObjects;
    if (_scaleSelf) objects.push_back(Owner());
    const TweenSequence sequence;
    for (const Ref<SceneObject>& object : objects) {
        if (!object) continue;
        Tween::CompleteAll(object);
        sequence.Join(Tween::Scale(object, target, duration).SetEase(ease));
    }
    sequence.SetRealTime();
    return sequence;
}

}  // namespace ombrik
