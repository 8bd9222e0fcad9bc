#pragma once

#include <optional>
#include <ranges>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/Random.h"

namespace ombrik {

class Json;

// Reads from JSON objects whose author did not care about types, and random picks from maps.
class DictionaryObjectExtensions {
public:
    // Any number, cut off to an integer, or a text that is one; else the default. Of a 64-bit integer the low
    // half counts.
    static int GetInt(const Json& map, std::string_view key, int defaultValue);
    static float GetFloat(const Json& map, std::string_view key, float defaultValue);
    // Whatever the value is, as text; the default when there is none.
    static std::string GetString(const Json& map, std::string_view key, std::string_view defaultValue);
    // An object within the object.
    static const Json& GetDictionary(const Json& map, std::string_view key, const Json& defaultValue);

    // A key that is not excluded, or any when all are; nothing for an empty map. `map` is anything that
    // consists of pairs.
    template <std::ranges::range Map>
    static auto GetRandomKey(
        const Map& map, const std::set<std::remove_cvref_t<decltype(map.begin()->first)>>& excluded = {}) {
        using Key = std::remove_cvref_t<decltype(map.begin()->first)>;
        std::vector<const Key*> all, allowed;
        for (const auto& [key, value] : map) {
            all.push_back(&key);
            if (!excluded.contains(key)) allowed.push_back(&key);
        }
        const auto& candidates = allowed.empty() ? all : allowed;
        return candidates.empty() ? std::optional<Key>()
                                  : *candidates[Random::Shared().Below(candidates.size())];
    }
};

}  // namespace ombrik
