/*
 * Gives the children of a row widths between their limits. CellOf combines a child's own sizes
 * with the global limits; MeasureChildren adds these cells up, and Arrange starts from their
 * preferred widths, shrinks or grows them to fit the rectangle and places them from the start on.
 * The vertical axis is left to the base class.
 */
#include "framework/spare/ClampedSizeHorizontalLayout.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ClampedSizeHorizontalLayout, _globalMinChildWidth, _globalMaxChildWidth, _redistributeExtra)

namespace {
// Spare room up to this counts as none, so that rounding errors don't cause further passes.
constexpr float Tolerance = 0.0001f;
}

ClampedSizeHorizontalLayout::Cell ClampedSizeHorizontalLayout::CellOf(const RectTransform& child) const {
    const LayoutSize size = SizeOfChild(child, LayoutAxis::Horizontal);
    Cell cell;
    cell.Min = std::max(size.Min, _globalMinChildWidth);
    // The minimum wins over the maximum: with 120 and 100 both become 120. Without a maximum above
    // 0, growth has no limit.
    cell.Max = _globalMaxChildWidth > 0 ? std::max(_globalMaxChildWidth, cell.Min)
                                        : std::numeric_limits<float>::infinity();
    cell.Preferred = std::max(cell.Min, std::min(size.Preferred, cell.Max));
    // In an expanding row a child with no flexible size still gets a share.
    cell.Weight = Expands(LayoutAxis::Horizontal) ? std::max(size.Flexible, 1.0f) : size.Flexible;
    return cell;
}

LayoutSize ClampedSizeHorizontalLayout::MeasureChildren(LayoutAxis axis) const {
    if (axis == LayoutAxis::Vertical) return HorizontalLayoutGroup::MeasureChildren(axis);
    // Without the lower bound an empty row would count minus one gap.
    const float gaps =
        Spacing() * static_cast<float>(std::max<std::ptrdiff_t>(std::ssize(Children()) - 1, 0));
    LayoutSize total{PaddingAlong(axis) + gaps, PaddingAlong(axis) + gaps, 0};
    for (const Ref<RectTransform>& child : Children()) {
        const Cell cell = CellOf(*child);
        total.Min += cell.Min;
        total.Preferred += cell.Preferred;
        total.Flexible += cell.Weight;
    }
    return total;
}

void ClampedSizeHorizontalLayout::Arrange(LayoutAxis axis) {
    if (axis == LayoutAxis::Vertical) return HorizontalLayoutGroup::Arrange(axis);
    if (Children().empty()) return;

    std::vector<Cell> cells;
    std::vector<float> widths;
    const float gaps = Spacing() * static_cast<float>(std::ssize(Children()) - 1);
    float spare = Rectangle()->Width() - PaddingAlong(axis) - gaps;
    float canGive = 0;
    for (const Ref<RectTransform>& child : Children()) {
        const Cell& cell = cells.emplace_back(CellOf(*child));
        widths.push_back(cell.Preferred);
        spare -= cell.Preferred;
        canGive += cell.Preferred - cell.Min;
    }

    if (spare < 0 && canGive > 0) {
        // Each child gives in proportion to what it has above its minimum. Preferred 100 and 200,
        // minima of 50 and room for 240: 60 of 200 must go, so the part is 0.3 and the widths
        // become 85 and 155. At a part of 1 all are at their minimum, and the row may still be too
        // wide.
        const float part = std::min(-spare / canGive, 1.0f);
        for (std::size_t i = 0; i < cells.size(); ++i)
            widths[i] -= (cells[i].Preferred - cells[i].Min) * part;
    }
    // Each pass but the last one gives at least one child its largest width.
    for (bool hasCapped = true; hasCapped && spare > Tolerance;) {
        const auto canGrow = [&](std::size_t i) { return widths[i] < cells[i].Max && cells[i].Weight > 0; };
        float weights = 0;
        for (std::size_t i = 0; i < cells.size(); ++i) weights += canGrow(i) ? cells[i].Weight : 0;
        if (weights == 0) break;
        // With 90 to spare, two children of 100 with equal weights and a maximum of 110 for the
        // first, the shares are 45. The first takes 10, the second 45, and the next pass gives the
        // second the remaining 35.
        const float shareOfOne = spare / weights;
        hasCapped = false;
        for (std::size_t i = 0; i < cells.size(); ++i) {
            if (!canGrow(i)) continue;
            const float wanted = widths[i] + shareOfOne * cells[i].Weight;
            const float width = std::min(wanted, cells[i].Max);
            hasCapped |= width < wanted;
            spare -= width - widths[i];
            widths[i] = width;
        }
        // What capped children left over then stays empty.
        if (!_redistributeExtra) break;
    }

    // The width really used, from which StartOf finds where the row begins.
    float total = gaps;
    for (const float width : widths) total += width;
    float place = StartOf(axis, total);
    for (std::size_t i = 0; i < cells.size(); ++i) {
        Place(*Children()[i], axis, place, widths[i]);
        place += widths[i] + Spacing();
    }
}

}  // namespace ombrik
