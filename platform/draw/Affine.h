#pragma once

#include <cmath>

#include "platform/data/Geometry.h"

namespace ombrik {

// A flat transform: where the points of one plane lie in another. `outer * inner` applies `inner` first.
struct Affine {
    Vec2 AxisX{1, 0};  // where a step along x leads
    Vec2 AxisY{0, 1};
    Vec2 Origin{0, 0};

    static Affine Moved(Vec2 by) { return {{1, 0}, {0, 1}, by}; }
    static Affine Scaled(float x, float y) { return {{x, 0}, {0, y}, {0, 0}}; }
    static Affine Turned(float degrees) {
        const float angle = degrees * 3.14159265f / 180;
        const float cosine = std::cos(angle), sine = std::sin(angle);
        return {{cosine, sine}, {-sine, cosine}, {0, 0}};
    }

    Vec2 Apply(Vec2 point) const { return Origin + ApplyToStep(point); }
    Vec2 ApplyToStep(Vec2 step) const { return AxisX * step.X + AxisY * step.Y; }
    friend Affine operator*(const Affine& outer, const Affine& inner) {
        return {outer.ApplyToStep(inner.AxisX), outer.ApplyToStep(inner.AxisY), outer.Apply(inner.Origin)};
    }

    float ScaleX() const { return AxisX.Length(); }
    float ScaleY() const { return AxisY.Length(); }
    // Without a turn or a slant; flipped ones count too.
    bool IsUpright() const { return std::abs(AxisX.Y) < 1e-4f && std::abs(AxisY.X) < 1e-4f; }
    // The inverse of a transform that flattens everything is one that leads to its origin.
    Affine Inverse() const {
        const float area = AxisX.X * AxisY.Y - AxisX.Y * AxisY.X;
        if (area == 0) return {{0, 0}, {0, 0}, {0, 0}};
        Affine inverse{{AxisY.Y / area, -AxisX.Y / area}, {-AxisY.X / area, AxisX.X / area}, {0, 0}};
        inverse.Origin = inverse.ApplyToStep(-Origin);
        return inverse;
    }
};

}  // namespace ombrik
