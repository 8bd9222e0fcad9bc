#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "platform/data/Random.h"

namespace ombrik {

// Things and how likely each is, relative to the others.
template <class T>
using WeightedDictionary = std::vector<std::pair<T, float>>;

class WeightExtensions {
public:
    // Makes one draw from the shared source. Nothing, and no draw, when the weights add up to 0.
    template <class T>
    static std::optional<T> PickWeightedRandom(const WeightedDictionary<T>& dictionary) {
        float total = 0;
        for (const auto& [thing, weight] : dictionary) total += weight;
        if (total == 0) return std::nullopt;

        float rest = Random::Shared().Float(0, total);
        for (const auto& [thing, weight] : dictionary) {
            rest -= weight;
            if (rest <= 0) return thing;
        }
        return dictionary.back().first;  // rounding left a rest
    }
};

}  // namespace ombrik
