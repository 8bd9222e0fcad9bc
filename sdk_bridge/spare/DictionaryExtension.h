#pragma once

#include <optional>
#include <string>

#include "platform/core/Error.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Json.h"

namespace ombrik {

// Adds known values to the properties of an event. Raises an InvalidArgumentError if the key is there already.
class DictionaryExtension {
public:
    template <class T>
    static void AddIfNotNull(Json& map, const std::string& key, const std::optional<T>& value) {
        if (value) Add(map, key, *value);
    }
    // An empty text counts as none.
    static void AddIfNotNull(Json& map, const std::string& key, const std::string& value,
                             const std::optional<std::string>& defaultValue = std::nullopt) {
        AddIfNotNull(map, key, value.empty() ? defaultValue : value);
    }
    template <DescribedEnum E>
    static void AddIfNotNull(Json& map, const std::string& key, const std::optional<E>& value,
                             const std::optional<std::string>& defaultValue) {
        AddIfNotNull(map, key, value ? std::optional(NameOf(*value)) : defaultValue);
    }

private:
    static void Add(Json& map, const std::string& key, Json value) {
        if (map.Find(key)) throw InvalidArgumentError("The map has the key \"" + key + "\" already.");
        map.Set(key, std::move(value));
    }
};

}  // namespace ombrik
