#pragma once

#include <cmath>

namespace ombrik {

// Angles of gears, in degrees.

inline float MoveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

// From 0 up to, but not including, a full turn.
inline float WrapAngle(float degrees) {
    const float rest = std::fmod(degrees, 360.0f);
    return rest < 0 ? rest + 360 : rest;
}

// The shorter way: above -180, up to 180.
inline float SignedAngle(float from, float to) {
    const float way = WrapAngle(to - from);
    return way > 180 ? way - 360 : way;
}

}  // namespace ombrik
