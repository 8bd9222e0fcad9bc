#pragma once

#include <optional>
#include <string>

#include "platform/core/Log.h"
#include "platform/data/DateTime.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Preferences.h"

namespace ombrik {

// Helpers for all collectors of signals.
class ZubSignalsHelper {
public:
    static std::string DateText(DateTime time) { return time.ToText("yyyy-MM-ddTHH:mm:ss.fffZ"); }

    // Leaves the key out if there is no value.
    static void Skip(Json& map, const std::string& key, const std::string& value) {
        if (!value.empty()) map.Set(key, value);
    }
    template <class T>
    static void Skip(Json& map, const std::string& key, const std::optional<T>& value) {
        if (value) map.Set(key, *value);
    }

    // A record in the preferences. One that can't be read counts as missing, and is replaced by the next save.
    template <class T>
    static T Load(const char* key) {
        T value{};
        const std::string text = Preferences::GetText(key);
        if (!text.empty()) Guarded(key, [&] { value = ReadJson<T>(text); });
        return value;
    }
    template <class T>
    static void Save(const char* key, const T& value) {
        Preferences::SetText(key, JsonWriter().Write(value).ToText());
    }
};

}  // namespace ombrik
