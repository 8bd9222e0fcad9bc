#pragma once

#include "common/names/ItemId.h"
#include "platform/data/Described.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class Json;
template <class T>
struct JsonForm;

// The saved state of one currency.
struct CurrencySerializer {
    DESCRIBED_RECORD(CurrencySerializer)
    double Amount = 0;
    bool HasBeenCollected = false;
    bool RanOut = false;  // the last payment left nothing

    bool operator==(const CurrencySerializer&) const = default;
};

// Skips currencies that this build doesn't know, so that saves of a newer one can be read.
class CurrencySerializers : public OrderedMap<ItemNames, CurrencySerializer> {};
template <>
struct JsonForm<CurrencySerializers> {
    static CurrencySerializers Read(const Json& json);
    static Json Write(const CurrencySerializers& currencies);
};

}  // namespace ombrik
