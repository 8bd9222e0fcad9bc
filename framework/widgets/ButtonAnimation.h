#pragma once

#include <vector>

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"
#include "platform/ui/PointerEvents.h"

namespace ombrik {

class Button;

// Makes a button give way under the finger. It changes how large things are drawn, not their scale: so it goes
// together with any other animation of the same objects.
class ButtonAnimation : public Component, public IPointerDownHandler, public IPointerUpHandler {
    DESCRIBED_CLASS(ButtonAnimation, Component)

public:
    void PlayAnimation();  // as if it were tapped
    Tween Scale(float target, float duration, const Easing& ease);

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnDisabled() override;

private:
    Tween ScaleIn() { return Scale(_scaleIn, _scaleInDuration, _scaleInEase); }
    Tween ScaleOut() { return Scale(1, _scaleOutDuration, _scaleOutEase); }
    void SetZoom(float zoom);

    Ref<Button> _button;
    bool _scaleSelf = true;
    std::vector<Ref<SceneObject>> _additionalObjects;  // that move with it
    float _scaleIn = 0.93f;
    float _scaleInDuration = 0.06f;
    float _scaleOutDuration = 0.18f;
    Easing _scaleInEase = Ease::OutQuad;
    Easing _scaleOutEase = Ease::OutBack;
    bool _isIn = false;
    float _zoom = 1;
};

}  // namespace ombrik
