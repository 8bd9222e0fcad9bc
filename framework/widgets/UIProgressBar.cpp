/*
 * Draws progress by moving the upper anchor of a fill within its parent. SetProgress and
 * SetBackgroundProgress both go through SetProgressInternal, which limits the value, draws it and
 * raises ValueChanged. The animations call these same setters at each step of a tween, so
 * _progress follows the main fill while it moves.
 */
#include "framework/widgets/UIProgressBar.h"

#include <cmath>

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(UIProgressBar, (_fill, Optional), (_fillBackground, Optional), _fillAnimationDuration,
         _fillAnimationEase, _isVertical, _progress)

void UIProgressBar::OnCreated() {
    // Draws the described value without raising ValueChanged, and leaves a fill alone that was
    // already set.
    if (_fill && !_isDrawn) Draw(*_fill, Clamp01(_progress));
}

void UIProgressBar::SetProgress(float value) {
    // Keeps the value as it was given, even beyond 0 to 1; only the drawn part is limited. NaN
    // becomes 0.
    _progress = std::isnan(value) ? 0 : value;
    SetProgressInternal(_fill, value);
}

void UIProgressBar::SetBackgroundProgress(float value) { SetProgressInternal(_fillBackground, value); }

void UIProgressBar::SetProgressInternal(const Ref<RectTransform>& target, float value) {
    if (!_fill || !target) return;
    const float part = std::isnan(value) ? 0 : Clamp01(value);
    if (target == _fill) _isDrawn = true;
    Draw(*target, part);
    ValueChanged.Raise(part);
}

void UIProgressBar::Draw(RectTransform& fill, float part) const {
    const Vec2 end = fill.AnchorMax();
    // Only the anchor along the bar changes: a part of 0.25 ends a horizontal fill at a quarter of
    // the width and keeps its upper edge.
    fill.SetAnchors({0, 0}, _isVertical ? Vec2{end.X, part} : Vec2{part, end.Y});
}

void UIProgressBar::AnimateFillTo(float from, float to) {
    // Shows the beginning at once rather than waiting for the tween.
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
    // Both ends are limited first, so a movement from 0.5 to 1.4 spends its whole duration between
    // 0.5 and 1.
    Tween::Value(Clamp01(from), Clamp01(to), _fillAnimationDuration, step)
        .SetEase(_fillAnimationEase)
        .BindTo(this);
}

std::vector<Ref<Image>> UIProgressBar::Images() const {
    std::vector<Ref<Image>> images;
    for (const Ref<RectTransform>& fill : {_fill, _fillBackground}) {
        const Ref<Image> image = fill ? fill->Owner()->GetComponent<Image>() : nullptr;
        if (image) images.push_back(image);
    }
    return images;
}

void UIProgressBar::SetFillSprite(const Ref<Sprite>& sprite) {
    if (!sprite) return;
    for (const Ref<Image>& image : Images()) image->SetSprite(sprite);
}

void UIProgressBar::SetFillMaterial(const Ref<Material>& material) {
    for (const Ref<Image>& image : Images()) image->SetMaterial(material);
}

}  // namespace ombrik
