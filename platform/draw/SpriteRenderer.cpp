/*
 * Shows a sprite in the rectangle that its size and pivot give, with the colour, flip and material
 * look set on the component. Draw and Bounds both go through Area and Plane, so that what is drawn
 * and what is reported agree, and both check for a missing sprite first. The look is put together
 * anew at each draw, so a changed material or property shows in the next one.
 */
#include "platform/draw/SpriteRenderer.h"

#include "platform/data/Describe.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

DESCRIBE(SpriteRenderer, (_sprite, Optional), _color, _flipX, _flipY, _size, (_material, Optional),
         _ownMaterial, _properties)

void SpriteRenderer::SetFlip(bool x, bool y) {
    _flipX = x;
    _flipY = y;
}

Vec2 SpriteRenderer::Size() const {
    return !(_size == Vec2{0, 0}) || !_sprite ? _size : _sprite->Bounds().Size();
}

// Needs a sprite, which the callers check. A pivot of (0.5, 0) and a size of (2, 3) give a
// rectangle from -1 to 1 across and from 0 to 3 up.
Rect SpriteRenderer::Area() const {
    const Vec2 size = Size(), pivot = _sprite->Pivot();
    return {-pivot.X * size.X, -pivot.Y * size.Y, size.X, size.Y};
}

Ref<Material> SpriteRenderer::Material() const { return _ownMaterial ? _ownMaterial.get() : _material; }

void SpriteRenderer::SetMaterial(Ref<ombrik::Material> material) {
    _ownMaterial.reset();
    _material = material;
}

Ref<Material> SpriteRenderer::OwnMaterial() {
    // Only the first call copies; later ones return the same copy until SetMaterial drops it.
    if (!_ownMaterial) _ownMaterial = _material ? _material->Copy() : std::make_unique<ombrik::Material>();
    return _ownMaterial.get();
}

Rect SpriteRenderer::Bounds() const { return _sprite ? BoundsOf(Area(), Plane()) : Rect{}; }

void SpriteRenderer::Draw(Painter& painter, const Affine& toScreen) const {
    if (!_sprite) return;
    const Ref<ombrik::Material> material = Material();
    // Declared out here because look may point to it until the drawing is done.
    MaterialProperties both;
    const MaterialProperties* look = &_properties;
    if (material && !material->Properties.IsEmpty()) {
        look = &material->Properties;
        if (!_properties.IsEmpty()) {
            both = material->Properties;
            both.Apply(_properties);
            look = &both;
        }
    }
    const SpriteLook spriteLook{.Tint = _color, .IsFlippedX = _flipX, .IsFlippedY = _flipY, .Material = look};
    const bool isStretched = !(Size() == _sprite->Bounds().Size());
    if (isStretched && _sprite->HasBorder())
        painter.DrawSliced(*_sprite, Area(), toScreen * Plane(), spriteLook, 1 / _sprite->PixelsPerUnit());
    else
        painter.DrawSprite(*_sprite, Area(), toScreen * Plane(), spriteLook);
}

std::optional<AnimatedProperty> SpriteRenderer::FindAnimated(std::string_view property) {
    if (property == "white" || property == "flash") {
        const char* name = property == "white" ? "_WhiteOverlayAmount" : "_FlashAmount";
        // Both functions hold this, so they must not outlive the renderer.
        return AnimatedProperty{
            [=, this] { return _properties.GetFloat(name); },
            [=, this](const TweenValue& amount) { _properties.SetFloat(name, amount.As<float>()); }};
    }
    return AnimatedColor(_color, property);
}

}  // namespace ombrik
