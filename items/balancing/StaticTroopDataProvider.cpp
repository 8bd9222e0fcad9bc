/*
 * Builds three tables indexed by level from a few fixed entries, filling the levels between them
 * by interpolation. Health is derived from damage, so damage has to be built first. Instance is
 * null until CreateSingleton has been called on a loaded asset.
 */
#include "items/balancing/StaticTroopDataProvider.h"

#include <cmath>

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"

namespace ombrik {

DESCRIBE(StaticTroopDataProvider, costValues, damageValues, healthValues)

namespace {

Ref<StaticTroopDataProvider> instance;
const ResetHook forget([] { instance = nullptr; });

// Levels have to rise from one entry to the next, and values have to be above 0, since Through
// divides by them.
struct Knot {
    int Level;
    double Value;
};

// Values between two entries: costs rise by the same factor with each level, damage by a power of the level.
template <class Number, class Scale>
std::vector<Number> Through(const std::vector<Knot>& knots, Scale scale) {
    std::vector<Number> values{static_cast<Number>(knots.front().Value)};
    for (std::size_t i = 1; i < knots.size(); ++i) {
        const auto [from, first] = knots[i - 1];
        const auto [to, last] = knots[i];
        for (int level = from + 1; level < to; ++level) {
            // Runs from 0 to 1 between two entries. Cost level 6 lies halfway between 3 and 9, so
            // it is 15 * (60 / 15)^0.5 = 30.
            const double way = (scale(level) - scale(from)) / (scale(to) - scale(from));
            values.push_back(static_cast<Number>(Round(first * std::pow(last / first, way))));
        }
        values.push_back(static_cast<Number>(last));
    }
    return values;
}

}  // namespace

StaticTroopDataProvider::StaticTroopDataProvider() {
    costValues = Through<double>(
        {{0, 5}, {1, 8}, {2, 12}, {3, 15}, {9, 60}, {19, 372}, {99, 716710}, {2008, 2.0217e46}},
        [](int level) { return double(level); });
    damageValues = Through<int>({{0, 5}, {1, 8}, {2, 12}, {3, 15}, {9, 50}, {99, 4505}, {2008, 1689035}},
                                [](int level) { return std::log(level + 1); });
    healthValues = {20, 30, 35};
    // Level 3 is the first derived one: 3 * 15 = 45.
    for (std::size_t level = healthValues.size(); level < damageValues.size(); ++level) {
        healthValues.push_back(3 * damageValues[level]);
    }
}

Ref<StaticTroopDataProvider> StaticTroopDataProvider::Instance() { return instance; }

void StaticTroopDataProvider::CreateSingleton() {
    if (!instance) instance = this;
}

}  // namespace ombrik
