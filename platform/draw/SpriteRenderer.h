#pragma once

#include <memory>

#include "platform/draw/Material.h"
#include "platform/draw/Renderer.h"

namespace ombrik {

class Sprite;

// Shows a sprite at the place of its object.
//
//     "SpriteRenderer": "units/Knight"
//     "SpriteRenderer": {"sprite": "board/Peg", "color": "#FFFFFF80", "sortingOrder": 3}
class SpriteRenderer : public Renderer, public IAnimated {
    DESCRIBED_CLASS(SpriteRenderer, Renderer)

public:
    Ref<ombrik::Sprite> Sprite() const { return _sprite; }
    void SetSprite(Ref<ombrik::Sprite> sprite) { _sprite = sprite; }
    ombrik::Color Color() const { return _color; }
    void SetColor(ombrik::Color color) { _color = color; }
    float Alpha() const { return _color.A; }
    void SetAlpha(float alpha) { _color.A = alpha; }
    void SetFlip(bool x, bool y);
    bool IsFlippedX() const { return _flipX; }
    bool IsFlippedY() const { return _flipY; }

    // In units of the object: the sprite's own unless another one is set. A sprite with borders keeps them
    // when it is stretched.
    Vec2 Size() const;
    void SetSize(Vec2 size) { _size = size; }

    // The material may be shared; the properties are this renderer's alone and go before those of the
    // material. To change them take a copy, change that and set it, here and at others that shall look the
    // same.
    Ref<ombrik::Material> Material() const;
    void SetMaterial(Ref<ombrik::Material> material);
    Ref<ombrik::Material> OwnMaterial();  // from now on a copy that nobody shares
    const MaterialProperties& Properties() const { return _properties; }
    void SetProperties(MaterialProperties properties) { _properties = std::move(properties); }

    void Draw(Painter& painter, const Affine& toScreen) const override;
    Rect Bounds() const override;
    std::optional<AnimatedProperty> FindAnimated(std::string_view property) override;

private:
    Rect Area() const;

    Ref<ombrik::Sprite> _sprite;
    ombrik::Color _color;
    bool _flipX = false;
    bool _flipY = false;
    Vec2 _size{0, 0};  // none: the sprite's own
    Ref<ombrik::Material> _material;
    std::unique_ptr<ombrik::Material> _ownMaterial;
    MaterialProperties _properties;
};

}  // namespace ombrik
