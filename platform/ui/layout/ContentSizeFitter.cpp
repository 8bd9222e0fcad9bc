#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/data/Enumeration.h"
#include "platform/ui/layout/Layout.h"

namespace ombrik {

DESCRIBED_ENUM(FitMode, Unconstrained, PreferredSize)

// Gives its object the size that its text or its layout group asks for. It grows away from the edge that it
// hangs on, or around its pivot when that is not in the middle. Children of a layout group need none: the
// group does it.
//
//     "ContentSizeFitter": {"vertical": "PreferredSize"}
//     "ContentSizeFitter": {"vertical": "PreferredSize", "margin": 100}      keeps within its parent
class ContentSizeFitter : public LayoutController {
    DESCRIBED_CLASS(ContentSizeFitter, LayoutController)

public:
    void Arrange(LayoutAxis axis) override {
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

    std::size_t State() const override {
        return _margin ? StateHash().Add(Rectangle()->ParentSize()) : StateHash();
    }

private:
    FitMode _horizontal = FitMode::Unconstrained;
    FitMode _vertical = FitMode::Unconstrained;
    std::optional<float> _margin;  // what stays free of its parent on each side, however much is asked for
};
DESCRIBE(ContentSizeFitter, _horizontal, _vertical, _margin)

DESCRIBED_ENUM(AspectMode, WidthControlsHeight, FitInParent, EnvelopeParent)

// Keeps the shape of its object, around the pivot.
class AspectRatioFitter : public LayoutController {
    DESCRIBED_CLASS(AspectRatioFitter, LayoutController)

public:
    void Arrange(LayoutAxis axis) override {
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

    std::size_t State() const override {
        return StateHash().Add(Rectangle()->Size()).Add(Rectangle()->ParentSize());
    }

private:
    float _aspectRatio = 1;  // width by height
    AspectMode _mode = AspectMode::WidthControlsHeight;
};
DESCRIBE(AspectRatioFitter, _aspectRatio, _mode)

}  // namespace ombrik
