/*
 * Reads values from a JSON object by key and converts them to the type that the caller wants. A
 * missing key or a value that does not convert leads to the caller's default instead of an error.
 */
#include "common/utility/DictionaryObjectExtensions.h"

#include "platform/data/Json.h"
#include "platform/data/Numbers.h"

namespace ombrik {

int DictionaryObjectExtensions::GetInt(const Json& map, std::string_view key, int defaultValue) {
    const Json* value = map.Find(key);
    if (!value) return defaultValue;
    switch (value->GetKind()) {
        case Json::Kind::Integer:
            // The cast keeps the low 32 bits: 4294967301 becomes 5.
            return static_cast<int>(value->AsInteger());
        case Json::Kind::Unsigned:
        case Json::Kind::Double:
            return ToInt(value->AsDouble());
        case Json::Kind::String:
            return ParseInt(value->AsString()).value_or(defaultValue);
        // Kinds without a number in them, such as a bool or an object, count as missing.
        default:
            return defaultValue;
    }
}

float DictionaryObjectExtensions::GetFloat(const Json& map, std::string_view key, float defaultValue) {
    const Json* value = map.Find(key);
    if (value && value->IsNumber()) return static_cast<float>(value->AsDouble());
    if (value && value->IsString())
        return static_cast<float>(ParseDouble(value->AsString()).value_or(defaultValue));
    return defaultValue;
}

std::string DictionaryObjectExtensions::GetString(const Json& map, std::string_view key,
                                                  std::string_view defaultValue) {
    const Json* value = map.Find(key);
    // An explicit null is treated like a missing key.
    if (!value || value->IsNull()) return std::string(defaultValue);
    if (value->IsString()) return value->AsString();
    // Capitalized, unlike the true and false of JSON.
    if (value->GetKind() == Json::Kind::Bool) return value->AsBool() ? "True" : "False";
    // What is neither text, bool nor double comes out as its JSON text, nested objects included.
    return value->GetKind() == Json::Kind::Double ? NumberToText(value->AsDouble()) : value->ToText();
}

// The result refers into `map` or to `defaultValue` itself, so it lasts no longer than they do; a
// temporary default must not be kept beyond the calling expression.
const Json& DictionaryObjectExtensions::GetDictionary(const Json& map, std::string_view key,
                                                      const Json& defaultValue) {
    const Json* value = map.Find(key);
    return value && value->IsObject() ? *value : defaultValue;
}

}  // namespace ombrik
