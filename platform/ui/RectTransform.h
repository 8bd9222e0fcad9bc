#pragma once

#include <array>
#include <string_view>

#include "platform/scene/Component.h"

namespace ombrik {

// How a rectangle lies in that of its parent. Each side of it hangs on an anchor, a point of the parent from
// (0, 0) at the bottom left to (1, 1) at the top right: where both anchors are one, the size is fixed;
// between two the rectangle grows with its parent.
//
// In content the object's "rect" says it in one text: a place, a size and a distance from that place.
//
//     "rect": "fill"                         all of the parent, which is also what holds without "rect"
//     "rect": "400x100"                      in the middle
//     "rect": "top 400x100 0,-20"            20 below the upper edge
//     "rect": "bottom right 50%x* -10,0"     half of the parent's width and all of its height
//     "rect": "top *-80x100"                 the parent's width without 80
//     "rect": "left 80x80 pivot 0,0.5"       turns and grows around another point than its middle
//
// or any values: {"shape": {"anchorMin": [0, 0.2], "anchorMax": [0, 0.8], "pivot": [0, 1], "position": [0, 0],
// "size": [80, 0]}}.
struct RectShape {
    DESCRIBED_RECORD(RectShape)
    using MemberType = class RectShapeType;

    Vec2 AnchorMin{0, 0};
    Vec2 AnchorMax{1, 1};
    Vec2 Pivot{0.5f, 0.5f};  // the point of the rectangle that is the place of its object
    Vec2 Position{0, 0};     // of the pivot, seen from the anchors
    Vec2 Size{0, 0};         // on top of the distance between the anchors

    static RectShape FromText(std::string_view text);  // raises a FormatError
};

// The place and the size of a UI element. It decides where its object stands: an element moves and grows with
// its parents at once, and whatever is set can be read back in every other form in the same moment.
//
// All lengths are units of the canvas; the origin is at the bottom left and y points up. An object without a
// rectangle passes that of its parent on to those below.
class RectTransform : public Component, public IPlacement {
    DESCRIBED_CLASS(RectTransform, Component)

public:
    // That of an object, or null.
    static Ref<RectTransform> Of(const SceneObject& object);

    // The place of the pivot, seen from the anchors.
    Vec2 AnchoredPosition() const { return _shape.Position; }
    void SetAnchoredPosition(Vec2 position) { _shape.Position = position; }
    float AnchoredX() const { return _shape.Position.X; }
    void SetAnchoredX(float x) { _shape.Position.X = x; }
    float AnchoredY() const { return _shape.Position.Y; }
    void SetAnchoredY(float y) { _shape.Position.Y = y; }
    Vec3 AnchoredPosition3D() const { return {_shape.Position.X, _shape.Position.Y, _depth}; }
    void SetAnchoredPosition3D(Vec3 position);

    Vec2 Size() const override;
    void SetSize(Vec2 size) override;  // around the pivot
    float Width() const { return Size().X; }
    void SetWidth(float width) { SetSize({width, Size().Y}); }
    float Height() const { return Size().Y; }
    void SetHeight(float height) { SetSize({Size().X, height}); }

    // These leave the anchored position as it is, so that the element may move.
    Vec2 AnchorMin() const { return _shape.AnchorMin; }
    Vec2 AnchorMax() const { return _shape.AnchorMax; }
    void SetAnchors(Vec2 min, Vec2 max);
    Vec2 Pivot() const { return _shape.Pivot; }
    void SetPivot(Vec2 pivot) { _shape.Pivot = pivot; }
    // How far the lower left and the upper right corner are from their anchors.
    Vec2 OffsetMin() const;
    Vec2 OffsetMax() const;
    void SetOffsets(Vec2 min, Vec2 max);
    Vec2 SizeDelta() const { return _shape.Size; }  // what is added to the distance between the anchors
    void SetShape(const RectShape& shape) { _shape = shape; }

    // For layout groups: a size that holds until somebody sets another one. Each arrangement begins with the
    // own size again, so that rows come out the same whatever they were before.
    void LendSizeDelta(Vec2 size);
    Vec2 OwnSizeDelta() const;

    // How much larger it is drawn than its scale says. What answers a finger uses it: the scale stays free for
    // all other animations.
    float Zoom() const { return _zoom; }
    void SetZoom(float zoom) { _zoom = zoom; }

    Vec2 ParentSize() const { return ParentArea().Size(); }
    Rect Area() const override;                // seen from the pivot
    std::array<Vec3, 4> WorldCorners() const;  // bottom left, top left, top right, bottom right
    Rect WorldRect() const;                    // the upright rectangle around them

    // Points of the screen, for elements of any canvas.
    bool ContainsScreenPoint(Vec2 point) const;
    Vec2 ScreenToLocal(Vec2 point) const;  // seen from the pivot

    Vec3 LocalPosition() const override;
    void SetLocalPosition(Vec3 position) override;
    Vec3 LocalScale(Vec3 own) const override;

    // For walks from the top down, which know the parent's area already.
    Vec2 SizeIn(const Rect& parent) const;
    Vec2 PivotIn(const Rect& parent) const;

private:
    const class Canvas* FilledScreen() const;
    Rect ParentArea() const;

    RectShape _shape;
    float _depth = 0;
    Vec2 _ownSize{0, 0};  // while the lent one holds
    Vec2 _lentSize{0, 0};
    float _zoom = 1;
};

}  // namespace ombrik
