#pragma once

#include <algorithm>
#include <span>

#include "platform/data/Geometry.h"

namespace ombrik {

// The smallest upright rectangle that holds all these points. There must be at least one.
inline Rect Around(std::span<const Vec2> points) {
    Vec2 min = points.front(), max = min;
    for (const Vec2 point : points) {
        min = {std::min(min.X, point.X), std::min(min.Y, point.Y)};
        max = {std::max(max.X, point.X), std::max(max.Y, point.Y)};
    }
    return Rect::Between(min, max);
}
inline Rect Around(const Rect& a, const Rect& b) {
    const Vec2 corners[] = {a.Min(), a.Max(), b.Min(), b.Max()};
    return Around(corners);
}

}  // namespace ombrik
