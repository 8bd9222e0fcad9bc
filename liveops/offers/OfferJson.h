#pragma once

#include <string>
#include <string_view>

#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"

namespace ombrik::Tesker {

// How the service writes offers: "type" names the class of a feature or price ("3PO", "FREE"), names of
// members may begin with a capital or a small letter, and null counts as missing.
JsonReadOptions OfferReadOptions();

// Raises a JsonError that names the place: "offers[3].price.type: ...".
template <class Record>
Record ReadOfferJson(std::string_view text) {
    Record record;
    JsonReader(OfferReadOptions()).Read(record, Json::Parse(text, {.AllowComments = true}));
    return record;
}
template <class Record>
std::string WriteOfferJson(const Record& record) {
    return JsonWriter({.TypeKey = {}}).Write(record).ToText();
}

}  // namespace ombrik::Tesker
