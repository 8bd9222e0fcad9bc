/*
 * Draws a unit in the interface from a puppet whose own renderers are switched off. Show makes the
 * puppet, collects its sprites and measures their outline; Draw and Top take their scale from that
 * outline, so without one Draw paints nothing and Top is 0. The puppet is active only while this
 * component is, and is destroyed with it.
 */
#include "battlefield/units/UnitFigure.h"

#include <algorithm>

#include "battlefield/units/Puppet.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Around.h"
#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(UnitFigure, _color)

bool UnitFigure::Show(const Ref<ScriptableTroop>& troop) {
    // Asking for the same unit again keeps the puppet, so its movement goes on undisturbed.
    if (_puppet && troop == _troop) return !_parts.empty();
    _troop = troop;
    if (_puppet) Destroy(std::exchange(_puppet, nullptr));
    _parts.clear();
    _outline = {};
    if (!troop) return false;
    _puppet = MakePuppet(*troop);
    for (const auto& renderer : _puppet->GetComponentsInChildren<Renderer>()) {
        renderer->SetEnabled(false);  // only this figure draws it, and nobody the earth that a worm throws up
        const auto part = renderer.As<SpriteRenderer>();
        if (!part || !part->Sprite()) continue;
        _parts.push_back(part);
        // The shadow is drawn, but mustn't make the figure smaller by widening the outline.
        if (part->Owner()->Name() == "Shadow") continue;
        _outline = _outline.Width > 0 ? Around(_outline, part->Bounds()) : part->Bounds();
    }
    // A flyer's shadow would fall on what stands below the figure.
    std::erase_if(_parts, [&](const auto& part) { return part->Bounds().Max().Y < _outline.Y; });
    // Stable, so that parts of equal order stay in the order in which they were found.
    std::ranges::stable_sort(_parts, {}, [](const auto& part) { return part->SortingOrder(); });
    // A silhouette's colour passes on to the next unit, while the default colour leaves the parts
    // their own.
    if (!(_color == ombrik::Color())) SetColor(_color);
    _puppet->SetActive(IsActiveAndEnabled());
    return !_parts.empty();  // a mini-boss is hidden until his entrance
}

void UnitFigure::SetColor(ombrik::Color color) {
    _color = color;
    for (const auto& part : _parts) {
        if (part) part->SetColor(color);
    }
}

float UnitFigure::ScaleIn(Vec2 size) const {
    if (!_puppet || _outline.Width <= 0 || _outline.Height <= 0) return 0;
    // The tighter side decides: an outline of 2 by 2 in a rectangle of 200 by 300 gets min(100,
    // 150) = 100.
    return std::min(size.X / _outline.Width, size.Y / _outline.Height);
}

float UnitFigure::Top() const { return ScaleIn(RectTransform::Of(*Owner())->Size()) * _outline.Height; }

void UnitFigure::Draw(Painter& painter, const Affine& toScreen, Vec2 size) const {
    const float scale = ScaleIn(size);
    if (scale <= 0) return;
    // Read from right to left: the middle of the outline's lower edge goes to the origin, is
    // scaled, and lands on the middle of the rectangle's lower edge.
    const Affine toPlace = toScreen * Affine::Moved({size.X / 2, 0}) * Affine::Scaled(scale, scale) *
                           Affine::Moved({-_outline.X - _outline.Width / 2, -_outline.Y});
    for (const auto& part : _parts) {
        if (part && part->Owner()->IsActiveInHierarchy()) part->Draw(painter, toPlace);
    }
}

void UnitFigure::OnEnabled() {
    if (_puppet) _puppet->SetActive(true);
}
void UnitFigure::OnDisabled() {
    if (_puppet) _puppet->SetActive(false);
}
void UnitFigure::OnDestroyed() {
    if (_puppet) Destroy(_puppet);
}

}  // namespace ombrik
