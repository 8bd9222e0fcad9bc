/*
 * Draws a sprite, or a plain rectangle without one, into the area of its object, with tint, top
 * colour, partial fill and material. An override sprite goes before the normal one, and a material
 * of its own before the shared one.
 */
#include "platform/ui/Image.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

DESCRIBE(Image, (_sprite, Optional), _color, _topColor, _fill, _fillAmount,
         (_preservesAspect, "preserveAspect"), _borderScale, (_material, Optional), _ownMaterial)

Ref<Material> Image::Material() const { return _ownMaterial ? _ownMaterial.get() : _material; }

void Image::SetMaterial(Ref<ombrik::Material> material) {
    _ownMaterial.reset();
    _material = material;
}

Ref<Material> Image::OwnMaterial() {
    // Made at the first request, so that changes to it don't touch the shared material;
    // SetMaterial drops it again.
    if (!_ownMaterial) _ownMaterial = _material ? _material->Copy() : std::make_unique<ombrik::Material>();
    return _ownMaterial.get();
}

void Image::Draw(Painter& painter, const Affine& toScreen, Vec2 size) const {
    Rect area{0, 0, size.X, size.Y};
    const ombrik::Color color = _color * Tint();
    // The top takes over the alpha of the main colour, so fading that one to 0.5 also halves the
    // top.
    const auto topColor = _topColor ? std::optional(*_topColor * Tint().WithAlpha(color.A)) : std::nullopt;
    const Ref<ombrik::Sprite> sprite = _overrideSprite ? _overrideSprite : _sprite;
    if (!sprite) {
        // A width of 200 with an amount of 0.25 leaves 50; other fill shapes have no effect
        // without a sprite.
        if (_fill == FillShape::FromLeft) area.Width *= _fillAmount;
        if (color.A > 0) painter.DrawRect(area, toScreen, color, topColor);
        return;
    }
    if (_preservesAspect) {
        // A sprite of 50 by 50 in an area of 200 by 100 gets the smaller of 4 and 2, so it is
        // drawn 100 by 100 with its corner at (50, 0).
        const float scale = std::min(size.X / sprite->Size().X, size.Y / sprite->Size().Y);
        const Vec2 fitted = sprite->Size() * scale, corner = (size - fitted) / 2;
        area = {corner.X, corner.Y, fitted.X, fitted.Y};
    }
    const Ref<ombrik::Material> material = Material();
    const SpriteLook look{.Tint = color,
                          .TopTint = topColor,
                          .Fill = _fill,
                          .FillAmount = _fillAmount,
                          .Material = material ? &material->Properties : nullptr};
    if (sprite->HasBorder() && !_preservesAspect)
        painter.DrawSliced(*sprite, area, toScreen, look, _borderScale);
    else
        painter.DrawSprite(*sprite, area, toScreen, look);
}

std::optional<AnimatedProperty> Image::FindAnimated(std::string_view property) {
    if (property != "fill") return Graphic::FindAnimated(property);
    return AnimatedProperty{[this] { return TweenValue(_fillAmount); },
                            [this](const TweenValue& value) { _fillAmount = value.As<float>(); }};
}

}  // namespace ombrik
