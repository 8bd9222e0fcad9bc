/*
 * Converts the currencies between their map and a JSON object with one member per item. Null gives
 * an empty map.
 */
#include "persistence/records/CurrencySerializer.h"

#include "common/names/ItemNames.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(CurrencySerializer, Amount, HasBeenCollected, RanOut)

namespace {

// The name is tried first, then a number: "12" gives the item of value 12. Other text gives
// nothing, and Read skips it.
std::optional<ItemNames> ItemOf(const std::string& key) {
    if (const auto item = EnumFromName<ItemNames>(key, true)) return item;
    const auto number = ParseInt(key);
    return number ? std::optional(static_cast<ItemNames>(*number)) : std::nullopt;
}

}  // namespace

CurrencySerializers JsonForm<CurrencySerializers>::Read(const Json& json) {
    CurrencySerializers currencies;
    if (json.IsNull()) return currencies;
    for (const auto& [key, value] : json.AsObject()) {
        // The entry is reset first, so of two keys for one item the later wins.
        if (const auto item = ItemOf(key)) JsonReader().Read(currencies[*item] = {}, value);
    }
    return currencies;
}

Json JsonForm<CurrencySerializers>::Write(const CurrencySerializers& currencies) {
    Json::Members members;
    JsonWriter writer({.OmitDefaults = true});
    for (const auto& [item, currency] : currencies)
        members.emplace_back(NameOf(item), writer.Write(currency));
    return members;
}

}  // namespace ombrik
