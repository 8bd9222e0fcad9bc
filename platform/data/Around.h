#pragma once

#include <algorithm>
#include <iterator>

#include "platform/data/Geometry.h"

namespace ombrik {

// The smallest upright rectangle that holds all these points, with a border. There must be at least one point.
Rect Around(const auto& points, float border = 0) {
    Vec2 min = Vec2::Of(*std::begin(points)), max = min;
    for (const auto& point : points) {
        min = {std::min(min.X, point.X), std::min(min.Y, point.Y)};
        max = {std::max(max.X, point.X), std::max(max.Y, point.Y)};
    }
    return Rect::Between(min - Vec2{border, border}, max + Vec2{border, border});
}
inline Rect Around(const Rect& a, const Rect& b) {
    const Vec2 corners[] = {a.Min(), a.Max(), b.Min(), b.Max()};
    return Around(corners);
}

}  // namespace ombrik
