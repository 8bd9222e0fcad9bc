#pragma once

#include <cstdint>
#include <deque>

#include "platform/data/Geometry.h"

namespace ombrik {

// Draws random numbers. A seed gives the same draws on every machine.
class Random {
public:
    explicit Random(std::uint64_t seed) : _state(seed) {}

    // The one that the whole game draws from, on the main thread. Every start of the program seeds it anew.
    static Random& Shared();
    // For what is only seen or heard, such as where a number flies: it changes no outcome, so a seeded battle runs the
    // same with a window and without.
    static Random& Looks();

    // From `minimum` up to, but not including, `maximum`; `minimum` when there is nothing between.
    int Int(int minimum, int maximum);
    int Below(int count) { return Int(0, count); }
    // Both ends are possible.
    float Float(float minimum, float maximum);
    // From 0 up to, but not including, 1.
    double Double();
    Vec2 InUnitCircle();

    // Begins the draws of a seed.
    void Seed(std::uint64_t seed);
    // For tests: the next draws give these values, whatever the bounds; then the usual ones go on. A point in
    // the circle takes two. Replaces what is left of an earlier script.
    void Script(std::deque<double> draws) { _script = std::move(draws); }

private:
    std::uint64_t Next();
    bool IsScripted(double& value);

    std::uint64_t _state;
    std::deque<double> _script;
};

}  // namespace ombrik
