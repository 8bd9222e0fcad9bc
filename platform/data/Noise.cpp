/*
 * Blends what the four corners of a point's grid square contribute, first along x on the lower and
 * upper edge, then along y. Each corner's direction comes from a hash of its whole coordinates, so
 * no table or seed is kept.
 */
#include "platform/data/Noise.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace ombrik {

namespace {

// How much the slope of that corner of the grid adds at a distance from it. Eight directions will do.
float Slope(std::int64_t column, std::int64_t row, float x, float y) {
    std::uint64_t hash =
        std::uint64_t(column) * 0x9E3779B97F4A7C15u ^ std::uint64_t(row) * 0xC2B2AE3D27D4EB4Fu;
    hash = (hash ^ hash >> 32) * 0xD6E8FEB86659FD93u;
    // The top three bits choose: 5 gives x + y, 0 gives y * 1.41, which makes straight slopes as
    // steep as diagonal ones.
    const int direction = int(hash >> 61);
    const float slope = direction & 4   ? x + (direction & 1 ? y : -y)
                        : direction & 1 ? x * 1.41421356f
                                        : y * 1.41421356f;
    return direction & 2 ? -slope : slope;
}

// Flat at 0 and 1, in its slope and its curvature, so neighbouring squares join without a crease.
float Smooth(float part) { return part * part * part * (part * (part * 6 - 15) + 10); }

}  // namespace

float PerlinNoise(float x, float y) {
    const float left = std::floor(x), bottom = std::floor(y);
    const auto column = std::int64_t(left), row = std::int64_t(bottom);
    x -= left;
    y -= bottom;
    const float below = std::lerp(Slope(column, row, x, y), Slope(column + 1, row, x - 1, y), Smooth(x));
    const float above =
        std::lerp(Slope(column, row + 1, x, y - 1), Slope(column + 1, row + 1, x - 1, y - 1), Smooth(x));
    return std::clamp(0.5f + std::lerp(below, above, Smooth(y)) / 2, 0.0f, 1.0f);
}

}  // namespace ombrik
