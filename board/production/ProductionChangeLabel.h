#pragma once

#include "platform/data/Geometry.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class WorldText;

// Shows for a moment by how much the production has changed.
class ProductionChangeLabel : public Component {
    DESCRIBED_CLASS(ProductionChangeLabel, Component)

public:
    void Show(float change);
    void Keep(float change);  // until it is hidden
    void Hide();

    void OnCreated() override;

private:
    Ref<WorldText> _text;
    Color _increaseColor{0, 1, 0, 1};
    Color _decreaseColor{1, 0, 0, 1};
    float _popDelay = 0.25f;
    float _popDuration = 0.3f;
    Easing _popEase = Ease::OutBack;
    float _fadeDelay = 0.5f;
    float _fadeDuration = 0.4f;
    Tween _sequence;
    Vec3 _restScale{1, 1, 1};
};

}  // namespace ombrik
