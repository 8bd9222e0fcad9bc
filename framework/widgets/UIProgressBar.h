#pragma once

#include <functional>
#include <vector>

#include "platform/core/Event.h"
#include "platform/motion/Ease.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Image;
class Material;
class RectTransform;
class Sprite;

// A bar that fills from the left or from below: its fill takes a part of the rectangle that it lies in.
// Behind it there may be a second fill, which shows what the next step will bring.
class UIProgressBar : public Component {
    DESCRIBED_CLASS(UIProgressBar, Component)

public:
    // From 0 to 1; what lies beyond shows as an empty or a full bar.
    void SetProgress(float value);
    float Progress() const { return _progress; }
    void SetBackgroundProgress(float value);

    // An animation that runs already goes on.
    void AnimateFillTo(float from, float to);
    void AnimateFillBackgroundTo(float from, float to);

    // For both fills.
    void SetFillSprite(const Ref<Sprite>& sprite);  // null changes nothing
    void SetFillMaterial(const Ref<Material>& material);

    // The part that is filled, raised at each change. During an animation it follows the movement.
    Event<float> ValueChanged;

    // For views that move their own fill.
    void SetProgressInternal(const Ref<RectTransform>& target, float value);

    void OnCreated() override;

private:
    void Animate(float from, float to, const std::function<void(float)>& show);

    void Draw(RectTransform& fill, float part) const;
    std::vector<Ref<Image>> Images() const;

    Ref<RectTransform> _fill;
    Ref<RectTransform> _fillBackground;  // may be null
    float _fillAnimationDuration = 0.25f;
    Easing _fillAnimationEase = Ease::InOutSine;
    bool _isVertical = false;
    float _progress = 0;
    bool _isDrawn = false;  // true if it was set before OnCreated
};

}  // namespace ombrik
