#include "framework/widgets/UIProgressBar.h"

#include <cmath>

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Tween.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(UIProgressBar, _fill, _fillImage, _fillBackground, _fillBackgroundImage, _fillAnimationDuration,
         _fillAnimationEase, _isVertical, (_progress, "progress"))

void UIProgressBar::OnEnabled() { SetProgressInternal(_fill, _progress); }

void UIProgressBar::SetProgress(float value) {
    _progress = value;
    SetProgressInternal(_fill, value);
}

void UIProgressBar::SetBackgroundProgress(float value) { SetProgressInternal(_fillBackground, value); }

void UIProgressBar::SetProgressInternal(const Ref<RectTransform>& target, float value) {
    if (!_fill) return;
    const float part = std::isnan(value) ? 0 : Clamp01(value);
    const Vec2 end = target->AnchorMax();
    target->SetAnchors({0, 0}, _isVertical ? Vec2{end.X, part} : Vec2{part, end.Y});
    ValueChanged.Raise(part);
}

void UIProgressBar::AnimateFillTo(float from, float to) {
    SetProgress(Clamp01(from));
    Animate(from, to, [this](float value) { SetProgress(value); });
}

void UIProgressBar::AnimateFillBackgroundTo(float from, float to) {
    SetBackgroundProgress(from);
    Animate(from, to, [this](float value) { SetBackgroundProgress(value); });
}

void UIProgressBar::Animate(float from, float to, const std::function<void(float)>& show) {
    const auto step = [this, show](float value) {
        show(value);
        ValueChanged.Raise(_progress);
    };
    Tween::Value(Clamp01(from), Clamp01(to), _fillAnimationDuration, step)
        .SetEase(_fillAnimationEase)
        .BindTo(this);
}

void UIProgressBar::SetFillSprite(const Ref<Sprite>& sprite) {
    if (!sprite) return;
    if (_fillImage) _fillImage->SetSprite(sprite);
    if (_fillBackgroundImage) _fillBackgroundImage->SetSprite(sprite);
}

void UIProgressBar::SetFillMaterial(const Ref<Material>& material) {
    if (_fillImage) _fillImage->SetMaterial(material);
    if (_fillBackgroundImage) _fillBackgroundImage->SetMaterial(material);
}

}  // namespace ombrik
