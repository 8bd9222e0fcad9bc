/*
 * Draws numbers from a 64-bit counter that Next moves on by a fixed step and mixes. Int, Float and
 * Double ask IsScripted first, so a scripted draw leaves the counter where it is.
 */
#include "platform/data/Random.h"

#include <algorithm>
#include <random>

namespace ombrik {

Random& Random::Shared() {
    static Random shared((std::uint64_t{std::random_device()()} << 32) | std::random_device()());
    return shared;
}

Random& Random::Looks() {
    static Random looks(1);
    return looks;
}

void Random::Seed(std::uint64_t seed) {
    _state = seed;
    // What is left of a script would otherwise come before the draws of the seed.
    _script.clear();
}

// SplitMix64: a counter whose bits are stirred well. Tiny, fast, and any seed is a good one.
std::uint64_t Random::Next() {
    std::uint64_t bits = _state += 0x9E3779B97F4A7C15;
    bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9;
    bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EB;
    return bits ^ (bits >> 31);
}

bool Random::IsScripted(double& value) {
    if (_script.empty()) return false;
    value = _script.front();
    _script.pop_front();
    return true;
}

int Random::Int(int minimum, int maximum) {
    if (double scripted; IsScripted(scripted)) return static_cast<int>(scripted);
    // Drawn in any case: the draws after this one must not depend on it.
    const std::uint64_t bits = Next() >> 32;
    if (maximum <= minimum) return minimum;
    // In 64 bits, as the distance between two ints may not fit an int.
    const auto count = static_cast<std::uint64_t>(std::int64_t{maximum} - minimum);
    // Scales 32 bits to the range: for Int(0, 6), bits half way up give 3.
    return static_cast<int>(minimum + static_cast<std::int64_t>((bits * count) >> 32));
}

float Random::Float(float minimum, float maximum) {
    if (double scripted; IsScripted(scripted)) return static_cast<float>(scripted);
    // Divided by the largest 24-bit number, so that the part can be exactly 1.
    const double part = static_cast<double>(Next() >> 40) / ((1 << 24) - 1);
    const double value = minimum + part * (double{maximum} - minimum);
    return std::clamp(static_cast<float>(value), std::min(minimum, maximum), std::max(minimum, maximum));
}

double Random::Double() {
    if (double scripted; IsScripted(scripted)) return scripted;
    return static_cast<double>(Next() >> 11) * 0x1p-53;
}

Vec2 Random::InUnitCircle() {
    for (;;) {
        const float x = Float(-1, 1), y = Float(-1, 1);
        // Points of the square outside the circle are drawn again, which keeps the rest evenly
        // spread; the number of draws varies.
        if (x * x + y * y <= 1) return {x, y};
    }
}

}  // namespace ombrik
