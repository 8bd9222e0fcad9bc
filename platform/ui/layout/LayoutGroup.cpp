/*
 * Places children in rows, columns and grids. UpdateSize collects the children that take part and
 * stores what they need together; Arrange later divides the group's real size among them, and
 * Place writes each result to the child. The horizontal UpdateSize has to run first, since it
 * alone fills the child list that everything after it uses. Starts are counted from the left or
 * the top edge, and only Place turns them into positions, where Y grows upwards.
 */
#include "platform/ui/layout/LayoutGroup.h"

#include <algorithm>
#include <cmath>

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/layout/LayoutElement.h"

namespace ombrik {

class PaddingType : public valueTypes::Record<Padding> {
public:
    void Read(void* value, const Json& json, JsonReader& reader) const override {
        // A single number stands for all four sides, so 20 gives 20 on each; anything else is read
        // as a record with named sides.
        if (!json.IsNumber()) return Record::Read(value, json, reader);
        const auto all = static_cast<float>(json.AsDouble());
        *static_cast<Padding*>(value) = {all, all, all, all};
    }
};

DESCRIBE(Padding, (Left, "left"), (Right, "right"), (Top, "top"), (Bottom, "bottom"))
DESCRIBE(LayoutGroup, _padding, _childAlignment)
DESCRIBE(LinearLayoutGroup, _spacing, _expandWidth, _reversed)
DESCRIBE(HorizontalLayoutGroup)
DESCRIBE(VerticalLayoutGroup)
DESCRIBE(GridLayoutGroup, _cellSize, _spacing, _columns, _alignsLastRow)

namespace {

float Along(LayoutAxis axis, const Vec2& vector) {
    return axis == LayoutAxis::Horizontal ? vector.X : vector.Y;
}
float& Along(LayoutAxis axis, Vec2& vector) { return axis == LayoutAxis::Horizontal ? vector.X : vector.Y; }

// Differing anchors mean that the length follows the parent.
bool IsStretched(const RectTransform& child, LayoutAxis axis) {
    return Along(axis, child.AnchorMin()) != Along(axis, child.AnchorMax());
}

bool TakesPart(const SceneObject& child) {
    if (!child.IsActive() || !child.Placement()) return false;
    const auto element = child.GetComponent<LayoutElement>();
    // Only an active and enabled LayoutElement can keep its object out.
    return !element || !element->IsActiveAndEnabled() || !element->IgnoresLayout();
}

}  // namespace

std::size_t LayoutGroup::State() const {
    StateHash hash;
    hash.Add(Rectangle()->Size());
    for (const auto& child : Owner()->Children()) {
        const Ref<RectTransform> rectangle = child->IsActive() ? RectTransform::Of(*child) : nullptr;
        // The ids go in by order, so adding, removing or reordering children counts as a change.
        // Positions are left out: moving a child by hand does not by itself bring a new
        // arrangement.
        if (rectangle) hash.Add(std::size_t(child->InstanceId())).Add(rectangle->SizeDelta());
    }
    return hash;
}

void LayoutGroup::UpdateSize(LayoutAxis axis) {
    if (axis == LayoutAxis::Horizontal) {
        _children.clear();
        for (const auto& child : Owner()->Children()) {
            if (TakesPart(*child)) _children.push_back(RectTransform::Of(*child));
        }
    }
    _sizes[int(axis)] = MeasureChildren(axis);
}

// Fills in what the components leave open. With no answers at all, a child of its own length 80
// gives 80, 80 and 0, and a stretched one gives 0, 0 and 1, so that it takes a share of the free
// room.
LayoutSize LayoutGroup::SizeOfChild(const RectTransform& child, LayoutAxis axis) {
    LayoutSize size = Layout::SizeOf(*child.Owner(), axis);
    if (size.Preferred < 0) {
        const bool isStretched = IsStretched(child, axis);
        size.Preferred = isStretched ? 0 : Along(axis, child.OwnSizeDelta());
        if (size.Min < 0) size.Min = size.Preferred;
        if (isStretched && size.Flexible < 0) size.Flexible = 1;
    }
    return {std::max(size.Min, 0.f), size.Preferred, std::max(size.Flexible, 0.f)};
}

float LayoutGroup::Length(LayoutAxis axis) const { return Along(axis, Rectangle()->Size()); }

float LayoutGroup::PaddingAlong(LayoutAxis axis) const {
    return axis == LayoutAxis::Horizontal ? _padding.Left + _padding.Right : _padding.Top + _padding.Bottom;
}

float LayoutGroup::StartOf(LayoutAxis axis, float length) const {
    const int alignment = int(_childAlignment);
    const bool isHorizontal = axis == LayoutAxis::Horizontal;
    // The alignment counts through three rows of three, which makes the part 0, 0.5 or 1. Number 5
    // is 1 across and 0.5 down: in a group 300 wide with a padding of 10 on both sides, a length
    // of 100 leaves 180 free and starts at 190.
    const float part = float(isHorizontal ? alignment % 3 : alignment / 3) / 2;
    const float free = Length(axis) - PaddingAlong(axis) - length;
    return (isHorizontal ? _padding.Left : _padding.Top) + free * part;
}

// What grows with the group keeps its anchors, so that it still does with the next arrangement.
void LayoutGroup::Place(RectTransform& child, LayoutAxis axis, float start, float length) {
    const bool isHorizontal = axis == LayoutAxis::Horizontal;
    if (!IsStretched(child, axis)) {
        Vec2 min = child.AnchorMin(), max = child.AnchorMax();
        // Both anchors go to the edge that starts are counted from: 0 is the left, 1 the top.
        Along(axis, min) = Along(axis, max) = isHorizontal ? 0 : 1;
        child.SetAnchors(min, max);
    }
    const Rect parent = child.Owner()->Parent()->Placement()->Area();
    Vec2 size = child.SizeDelta();
    // Adds only the difference, which suits stretched children too: one that measures 280 and
    // should get 200 has its delta lowered by 80.
    Along(axis, size) += length - Along(axis, child.SizeIn(parent));
    child.LendSizeDelta(size);

    const float pivot = Along(axis, child.Pivot());
    // The pivot's place in the parent. For a parent from 0 to 400, a start of 10, a length of 100
    // and a pivot of 0.5, the vertical one is 340, which puts the top at 390.
    const float place = isHorizontal ? parent.X + start + length * pivot
                                     : parent.Y + parent.Height - start - length * (1 - pivot);
    Vec2 position = child.AnchoredPosition();
    Along(axis, position) += place - Along(axis, child.PivotIn(parent));
    child.SetAnchoredPosition(position);
}

// Rows and columns.

void LinearLayoutGroup::SetSpacing(float spacing) {
    _spacing = spacing;
    // LayoutGroup::State does not cover the spacing, so the change has to be marked.
    MarkChanged();
}

void LinearLayoutGroup::SetReversed(bool isReversed) {
    _reversed = isReversed;
    MarkChanged();
}

LayoutSize LinearLayoutGroup::SizeHere(const RectTransform& child, LayoutAxis axis) const {
    LayoutSize size = SizeOfChild(child, axis);
    if (Expands(axis)) size.Flexible = std::max(size.Flexible, 1.f);
    return size;
}

LayoutSize LinearLayoutGroup::MeasureChildren(LayoutAxis axis) const {
    LayoutSize total{0, 0, 0};
    for (const Ref<RectTransform>& child : Children()) {
        const LayoutSize size = SizeHere(*child, axis);
        if (axis == _direction) {
            total.Min += size.Min + _spacing;
            total.Preferred += size.Preferred + _spacing;
            total.Flexible += size.Flexible;
        } else {
            total.Min = std::max(total.Min, size.Min);
            total.Preferred = std::max(total.Preferred, size.Preferred);
            total.Flexible = std::max(total.Flexible, size.Flexible);
        }
    }
    // Each child has added a spacing, one more than there are gaps, so one comes off again. Three
    // children of 100 with a spacing of 10 and a padding of 5 on both sides make 330; an empty
    // group asks for its padding alone.
    const float around = PaddingAlong(axis) - (axis == _direction && !Children().empty() ? _spacing : 0);
    return {total.Min + around, total.Preferred + around, total.Flexible};
}

void LinearLayoutGroup::Arrange(LayoutAxis axis) {
    if (axis == _direction)
        ArrangeAlong(axis);
    else
        ArrangeAcross(axis);
}

void LinearLayoutGroup::ArrangeAlong(LayoutAxis axis) {
    const LayoutSize total = Measure(axis);
    // The total includes padding and gaps. At a length of 250 with 300 preferred and 200 as
    // minimum, 50 is missing and shrunk is 0.5: each child gives up half of what lies between its
    // two sizes. It stops at 1, so below the minimum the children run over.
    const float free = Length(axis) - total.Preferred;
    // What is missing is taken from those that can be smaller; what is left over goes to those that want it.
    const float shrunk =
        free < 0 && total.Preferred > total.Min ? std::min(-free / (total.Preferred - total.Min), 1.f) : 0;
    // Divides by 1 at least, so shares that add up to less leave room free: a lone child with 0.5
    // gets 50 of 100.
    const float shared = free > 0 && total.Flexible > 0 ? free / std::max(total.Flexible, 1.f) : 0;
    const float taken = free > 0 ? total.Preferred + shared * total.Flexible
                                 : total.Preferred - shrunk * (total.Preferred - total.Min);

    // What the children do not use is left to the alignment; the padding comes off because StartOf
    // allows for it itself.
    float start = StartOf(axis, taken - PaddingAlong(axis));
    const auto place = [&](const Ref<RectTransform>& child) {
        const LayoutSize size = SizeHere(*child, axis);
        const float length = size.Preferred - (size.Preferred - size.Min) * shrunk + size.Flexible * shared;
        Place(*child, axis, start, length);
        start += length + _spacing;
    };
    // Turns only the order round; the row or column as a whole stays where the alignment puts it.
    if (_reversed)
        std::for_each(Children().rbegin(), Children().rend(), place);
    else
        std::ranges::for_each(Children(), place);
}

void LinearLayoutGroup::ArrangeAcross(LayoutAxis axis) {
    const float room = Length(axis) - PaddingAlong(axis);
    for (const Ref<RectTransform>& child : Children()) {
        const LayoutSize size = SizeHere(*child, axis);
        const bool fills = size.Flexible > 0 || IsStretched(*child, axis);
        // The minimum wins even over the room: in a room of 100, a child that merely prefers 150
        // gets 100, but one with a minimum of 120 gets 120 and runs over.
        const float length = std::max(size.Min, fills ? room : std::min(size.Preferred, std::max(room, 0.f)));
        Place(*child, axis, StartOf(axis, length), length);
    }
}

// Grids.

void GridLayoutGroup::SetColumns(int count) {
    _columns = count;
    MarkChanged();
}

int GridLayoutGroup::ColumnsNow() const {
    if (_columns > 0) return _columns;
    const float room = Length(LayoutAxis::Horizontal) - PaddingAlong(LayoutAxis::Horizontal);
    // The last column needs no spacing after it, so one is added to the room: 320 with cells of
    // 100 and a spacing of 10 gives 330 / 110 = 3. The small addition keeps a quotient just under
    // a whole number from losing a column, and the result is at least 1, as others divide by it.
    return std::max(int(std::floor((room + _spacing.X) / (_cellSize.X + _spacing.X) + 1e-3f)), 1);
}

LayoutSize GridLayoutGroup::MeasureChildren(LayoutAxis axis) const {
    const int count = int(Children().size());
    const auto lengthOf = [&](int cells) {
        const float spacing = Along(axis, _spacing);
        return PaddingAlong(axis) + float(cells) * (Along(axis, _cellSize) + spacing) -
               (cells > 0 ? spacing : 0);
    };
    if (axis == LayoutAxis::Vertical) {
        // Rounds up to whole rows: 7 children in 3 columns need 3. The width is settled by now, so
        // ColumnsNow can rely on it.
        const float length = lengthOf((count + ColumnsNow() - 1) / ColumnsNow());
        return {length, length, 0};
    }
    // Without a fixed number of columns any width will do, and a square grid is what it asks for.
    const int preferred = _columns > 0 ? std::min(_columns, count) : int(std::ceil(std::sqrt(float(count))));
    // Ten children without fixed columns prefer 4 columns and accept 1; with 5 fixed columns,
    // three children ask for 3 both ways.
    return {lengthOf(_columns > 0 ? preferred : std::min(count, 1)), lengthOf(preferred), 0};
}

void GridLayoutGroup::Arrange(LayoutAxis axis) {
    const int count = int(Children().size()), columns = ColumnsNow();
    const bool isHorizontal = axis == LayoutAxis::Horizontal;
    // With fewer children than columns only the used cells count, so that they are aligned as a
    // block.
    const int cells = isHorizontal ? std::min(columns, count) : (count + columns - 1) / columns;
    const float length = Along(axis, _cellSize), step = length + Along(axis, _spacing);
    const auto startOf = [&](int ofCells) {
        return StartOf(axis, float(ofCells) * step - Along(axis, _spacing));
    };
    // Of 7 children in 3 columns, 6 are in full rows, and the last one is aligned as a row of its
    // own. Vertically all share one start.
    const int inFullRows = isHorizontal && _alignsLastRow ? count - count % columns : count;
    for (int i = 0; i < count; ++i) {
        const int cell = isHorizontal ? i % columns : i / columns;
        const float start = startOf(i < inFullRows ? cells : count - inFullRows);
        Place(*Children()[std::size_t(i)], axis, start + float(cell) * step, length);
    }
}

}  // namespace ombrik
