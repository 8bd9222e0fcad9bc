/*
 * Lays a text out at a hundred layout units to each world unit, then scales it down and centres it
 * on the object's plane. Drawing and bounds share the same layout and matrix, so they agree on
 * where the text is.
 */
#include "platform/draw/WorldText.h"

#include "platform/data/Describe.h"
#include "platform/draw/Material.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

DESCRIBE(WorldText, TEXT_LABEL_MEMBERS, _area)

namespace {
constexpr float SizePerUnit = 100;
}

const TextLayout& WorldText::Layout() const {
    const auto side = [](float length) { return length > 0 ? length * SizePerUnit : TextLayout::Unlimited; };
    return LayoutIn({side(_area.X), side(_area.Y)});
}

// From the layout's area, whose middle is the place of the object.
Affine WorldText::ToWorld() const {
    const Vec2 size = Layout().Size();
    // An area 2 wide without a height, with a layout 30 high, gives 200 by 30 and a shift of
    // (-100, -15).
    const Vec2 area{_area.X > 0 ? _area.X * SizePerUnit : size.X,
                    _area.Y > 0 ? _area.Y * SizePerUnit : size.Y};
    return Plane() * Affine::Scaled(1 / SizePerUnit, 1 / SizePerUnit) * Affine::Moved(area * -0.5f);
}

void WorldText::Draw(Painter& painter, const Affine& toScreen) const {
    Layout().Draw(painter, toScreen * ToWorld(), Color());
}

Rect WorldText::Bounds() const {
    const Vec2 size = Layout().Size();
    const Vec2 area{std::max(_area.X * SizePerUnit, size.X), std::max(_area.Y * SizePerUnit, size.Y)};
    return BoundsOf({0, 0, area.X, area.Y}, ToWorld());
}

}  // namespace ombrik
