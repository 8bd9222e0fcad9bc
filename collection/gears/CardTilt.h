#pragma once

#include "platform/ui/PointerEvents.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

// A card that leans towards the finger that presses it.
class CardTilt : public Component,
                 public IPointerDownHandler,
                 public IPointerUpHandler,
                 public IPointerMoveHandler {
    DESCRIBED_CLASS(CardTilt, Component)

public:
    using Requires = RectTransform;

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerMove(const PointerEvent& event) override;
    void OnCreated() override;
    void Update() override;

private:
    Ref<RectTransform> _tiltTarget;  // by default the card itself
    float _maxTiltAngle = 30;        // in degrees, at the edge
    float _tiltSmoothness = 50;      // how fast it follows, and how fast it comes back
    float _resetSpeed = 10;
    bool _invertX = true, _invertY = true;

    Ref<RectTransform> _rect;
    Quaternion _targetRotation;
    bool _hovered = false;
};

}  // namespace ombrik
