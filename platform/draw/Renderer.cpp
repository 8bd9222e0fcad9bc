/*
 * Flattens an object's place in the world into a plane, finds upright bounds in it, and gives
 * animators access to a renderer's colour.
 */
#include "platform/draw/Renderer.h"

#include "platform/data/Around.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Renderer, _sortingOrder)
DESCRIBE(SortingGroup, _sortingOrder, (IsApart, "apart"))

Affine Renderer::PlaneOf(const SceneObject& object) {
    // Taking away the origin leaves the axes as mere directions, free of the object's position.
    const Vec3 origin = object.ToWorld({0, 0, 0});
    return {Vec2::Of(object.ToWorld({1, 0, 0}) - origin), Vec2::Of(object.ToWorld({0, 1, 0}) - origin),
            Vec2::Of(origin)};
}

Rect Renderer::BoundsOf(const Rect& area, const Affine& plane) {
    // All four corners are needed, since after a turn any of them may be the outermost.
    const Vec2 corners[] = {plane.Apply(area.Min()), plane.Apply({area.X + area.Width, area.Y}),
                            plane.Apply(area.Max()), plane.Apply({area.X, area.Y + area.Height})};
    return Around(corners);
}

// The returned functions hold a reference, so the colour has to outlive them. Other names give
// nothing.
std::optional<AnimatedProperty> Renderer::AnimatedColor(Color& color, std::string_view property) {
    if (property == "color") {
        return AnimatedProperty{[&color] { return TweenValue(color); },
                                [&color](const TweenValue& value) { color = value.As<Color>(); }};
    }
    if (property == "alpha") {
        return AnimatedProperty{[&color] { return TweenValue(color.A); },
                                [&color](const TweenValue& value) { color.A = value.As<float>(); }};
    }
    return {};
}

}  // namespace ombrik
