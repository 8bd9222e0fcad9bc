#pragma once

#include <vector>

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"
#include "platform/ui/PointerEvents.h"

namespace ombrik {

class Button;

// Makes a button give way under the finger.
class ButtonAnimation : public Component, public IPointerDownHandler, public IPointerUpHandler {
    DESCRIBED_CLASS(ButtonAnimation, Component)

public:
    void PlayAnimation();  // as if it were tapped
    TweenSequence Scale(float target, float duration, const Easing& ease) const;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnDisabled() override;

private:
    TweenSequence ScaleIn() const { return Scale(_scaleIn, _scaleInDuration, _scaleInEase); }
    TweenSequence ScaleOut() const { return Scale(1, _scaleOutDuration, _scaleOutEase); }

    Ref<Button> _button;
    bool _scaleSelf = true;
    std::vector<Ref<SceneObject>> _additionalObjects;  // that move with it
    float _scaleIn = 0.93f;
    float _scaleInDuration = 0.06f;
    float _scaleOutDuration = 0.18f;
    Easing _scaleInEase = Ease::OutQuad;
    Easing _scaleOutEase = Ease::OutBack;
    bool _isIn = false;
};

}  // namespace ombrik
