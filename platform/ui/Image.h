#pragma once

#include <memory>

#include "platform/draw/Material.h"
#include "platform/draw/Painter.h"
#include "platform/ui/Graphic.h"

namespace ombrik {

class Sprite;

// A picture. One with borders keeps them when it is stretched; without a picture it is a plain area of its
// colour.
//
//     "Image": "icons/Coin"
//     "Image": {"sprite": "ui/ProgressFill", "fill": "FromLeft", "fillAmount": 0.5}
class Image : public Graphic {
    DESCRIBED_CLASS(Image, Graphic)

public:
    Ref<ombrik::Sprite> Sprite() const { return _sprite; }
    void SetSprite(Ref<ombrik::Sprite> sprite) { _sprite = sprite; }
    ombrik::Color Color() const override { return _color; }
    void SetColor(ombrik::Color color) override { _color = color; }
    // Makes the colour run up to this one at the top. The alpha of the colour holds for both.
    void SetTopColor(std::optional<ombrik::Color> color) { _topColor = color; }

    // The part that shows, from 0 to 1, and from where it grows.
    float FillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount) { _fillAmount = amount; }
    FillShape Fill() const { return _fill; }
    void SetFill(FillShape fill) { _fill = fill; }

    // The material may be shared; null brings the plain look back.
    Ref<ombrik::Material> Material() const;
    void SetMaterial(Ref<ombrik::Material> material);
    Ref<ombrik::Material> OwnMaterial();  // from now on a copy that nobody shares

    // For the control that it shows the state of: goes before its own picture while it is set.
    void SetOverrideSprite(Ref<ombrik::Sprite> sprite) { _overrideSprite = sprite; }

    void Draw(Painter& painter, const Affine& toScreen, Vec2 size) const override;
    std::optional<AnimatedProperty> FindAnimated(std::string_view property) override;

private:
    Ref<ombrik::Sprite> _sprite;
    ombrik::Color _color;
    std::optional<ombrik::Color> _topColor;
    FillShape _fill = FillShape::Whole;
    float _fillAmount = 1;
    bool _preservesAspect = false;  // fits the picture into the rectangle instead of stretching it
    float _borderScale = 1;         // of the picture's borders
    Ref<ombrik::Material> _material;
    std::unique_ptr<ombrik::Material> _ownMaterial;
    Ref<ombrik::Sprite> _overrideSprite;
};

}  // namespace ombrik
