#pragma once

#include <vector>

#include "platform/data/Enumeration.h"
#include "platform/ui/layout/Layout.h"
#include "platform/ui/layout/Padding.h"

namespace ombrik {

DESCRIBED_ENUM(ChildAlignment, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight,
               LowerLeft, LowerCenter, LowerRight)

// Base of components that arrange the children of their object. Inactive children and those whose
// LayoutElement says so are left out. Derive from it, or from one of the groups below, to measure or to place
// in another way.
//
// A child gets the size that it asks for by its text, its own group or a LayoutElement. One that asks for
// nothing keeps its size; where its "rect" grows with the parent ("*x80"), it takes all the room that there
// is.
class LayoutGroup : public LayoutController, public ILayoutElement {
    DESCRIBED_CLASS(LayoutGroup, LayoutController)

public:
    LayoutSize Measure(LayoutAxis axis) const override { return _sizes[int(axis)]; }
    void UpdateSize(LayoutAxis axis) override;
    bool ArrangesChildren() const override { return true; }
    std::size_t State() const override;

protected:
    // How much room the children ask for, with the padding. Never negative.
    virtual LayoutSize MeasureChildren(LayoutAxis axis) const = 0;

    const std::vector<Ref<RectTransform>>& Children() const { return _children; }  // those that take part
    // What a child asks for, by itself; never negative.
    static LayoutSize SizeOfChild(const RectTransform& child, LayoutAxis axis);
    float Length(LayoutAxis axis) const;        // of the group's own rectangle
    float PaddingAlong(LayoutAxis axis) const;  // at both ends together
    // Where children that take `length` together begin, seen from the left or the upper edge.
    float StartOf(LayoutAxis axis, float length) const;
    // `start` is seen from the left or the upper edge.
    static void Place(RectTransform& child, LayoutAxis axis, float start, float length);

private:
    ombrik::Padding _padding;
    ombrik::ChildAlignment _childAlignment = ombrik::ChildAlignment::UpperLeft;
    std::vector<Ref<RectTransform>> _children;
    LayoutSize _sizes[2];
};

// Puts the children in a row or a column.
class LinearLayoutGroup : public LayoutGroup {
    DESCRIBED_CLASS(LinearLayoutGroup, LayoutGroup)

public:
    float Spacing() const { return _spacing; }
    void SetSpacing(float spacing);
    void SetReversed(bool isReversed);  // the last child comes first

    void Arrange(LayoutAxis axis) override;

protected:
    explicit LinearLayoutGroup(LayoutAxis direction) : _direction(direction) {}

    LayoutSize MeasureChildren(LayoutAxis axis) const override;
    // All children share what is left over, whether they ask for it or not.
    bool Expands(LayoutAxis axis) const { return axis == LayoutAxis::Horizontal && _expandWidth; }

private:
    LayoutSize SizeHere(const RectTransform& child, LayoutAxis axis) const;
    void ArrangeAlong(LayoutAxis axis);
    void ArrangeAcross(LayoutAxis axis);

    LayoutAxis _direction;
    float _spacing = 0;
    bool _expandWidth = false;
    bool _reversed = false;
};

//     "HorizontalLayoutGroup": {"spacing": 20, "padding": 30, "childAlignment": "MiddleCenter"}
class HorizontalLayoutGroup : public LinearLayoutGroup {
    DESCRIBED_CLASS(HorizontalLayoutGroup, LinearLayoutGroup)

public:
    HorizontalLayoutGroup() : LinearLayoutGroup(LayoutAxis::Horizontal) {}
};

class VerticalLayoutGroup : public LinearLayoutGroup {
    DESCRIBED_CLASS(VerticalLayoutGroup, LinearLayoutGroup)

public:
    VerticalLayoutGroup() : LinearLayoutGroup(LayoutAxis::Vertical) {}
};

// Puts the children into cells of one size, row by row.
class GridLayoutGroup : public LayoutGroup {
    DESCRIBED_CLASS(GridLayoutGroup, LayoutGroup)

public:
    Vec2 CellSize() const { return _cellSize; }
    void SetColumns(int count);  // 0: as many as there is room for

    void Arrange(LayoutAxis axis) override;

protected:
    LayoutSize MeasureChildren(LayoutAxis axis) const override;

private:
    int ColumnsNow() const;

    Vec2 _cellSize{100, 100};
    Vec2 _spacing{0, 0};
    int _columns = 0;
    bool _alignsLastRow = false;  // by itself, when it isn't full: in the middle of those above, for example
};

}  // namespace ombrik
