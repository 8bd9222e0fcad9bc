/*
 * Lays out one element per line in a single column and tells the base class where each cell lies
 * and how large the content is. Reversing changes only which line an index gets.
 */
#include "framework/widgets/ScrollVerticalLayout.h"

#include <algorithm>
#include <cmath>

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(ScrollVerticalLayout, _reverseOrder)

Vec2 ScrollVerticalLayout::ContentSize() const {
    const float gaps = static_cast<float>(std::max(Size() - 1, 0));
    return {_padding.X + _cellSize.X + _padding.X,
            _padding.Y + _cellSize.Y * static_cast<float>(Size()) + _spacing.Y * gaps + _padding.Y};
}

Vec2 ScrollVerticalLayout::GetPosition(int index) const {
    const float line = static_cast<float>(_reverseOrder ? Size() - 1 - index : index);
    return {_padding.X + _cellSize.X / 2,
            -(_padding.Y + (_cellSize.Y + _spacing.Y) * line + _cellSize.Y / 2)};
}

float ScrollVerticalLayout::GetFillHeightFromBottom(int targetIndex) const {
    const int last = Size() - 1;
    const Vec2 bottom = GetPosition(_reverseOrder ? 0 : last);
    const Vec2 target = GetPosition(Clamp(targetIndex, 0, last));
    // From the lower edge of the lowest cell to the centre of the target: with cells of 100, gaps
    // of 10 and two lines between them, 50 + 220 = 270.
    return _cellSize.Y / 2 + std::abs(bottom.Y - target.Y);
}

}  // namespace ombrik
