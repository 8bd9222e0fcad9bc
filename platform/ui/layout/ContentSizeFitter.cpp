#include "platform/ui/layout/ContentSizeFitter.h"

#include <algorithm>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ContentSizeFitter, _horizontal, _vertical, _margin)
DESCRIBE(AspectRatioFitter, _aspectRatio, _mode)

std::size_t ContentSizeFitter::State() const {
    return _margin ? StateHash().Add(Rectangle()->ParentSize()) : StateHash();
}

void ContentSizeFitter::Arrange(LayoutAxis axis) {
    const bool isHorizontal = axis == LayoutAxis::Horizontal;
    const FitMode mode = isHorizontal ? _horizontal : _vertical;
    if (mode == FitMode::Unconstrained) return;
    float length = Layout::SizeOf(*Owner(), axis).Preferred;

    const Ref<RectTransform> rectangle = Rectangle();
    const auto along = [&](Vec2 vector) { return isHorizontal ? vector.X : vector.Y; };
    if (_margin) length = std::min(length, along(Rectangle()->ParentSize()) - 2 * *_margin);
    length = std::max(length, 0.f);
    const float pivot = along(rectangle->Pivot()), anchor = along(rectangle->AnchorMin());
    const float growth = length - along(rectangle->Size());
    const bool hangsOnEdge = pivot == 0.5f && anchor == along(rectangle->AnchorMax());
    const float shift = hangsOnEdge ? growth * (pivot - anchor) : 0;
    if (isHorizontal) {
        rectangle->SetWidth(length);
        rectangle->SetAnchoredX(rectangle->AnchoredX() + shift);
    } else {
        rectangle->SetHeight(length);
        rectangle->SetAnchoredY(rectangle->AnchoredY() + shift);
    }
}

std::size_t AspectRatioFitter::State() const {
    return StateHash().Add(Rectangle()->Size()).Add(Rectangle()->ParentSize());
}

void AspectRatioFitter::Arrange(LayoutAxis axis) {
    if (axis == LayoutAxis::Horizontal) return;  // both at once
    const Ref<RectTransform> rectangle = Rectangle();
    if (_mode == AspectMode::WidthControlsHeight)
        return rectangle->SetHeight(rectangle->Width() / _aspectRatio);
    const Vec2 room = Rectangle()->ParentSize();
    const bool isParentWider = room.X > room.Y * _aspectRatio;
    const bool takesHeight = isParentWider == (_mode == AspectMode::FitInParent);
    rectangle->SetSize(takesHeight ? Vec2{room.Y * _aspectRatio, room.Y}
                                   : Vec2{room.X, room.X / _aspectRatio});
}

}  // namespace ombrik
