#pragma once

#include <string>

#include "common/names/ItemNames.h"
#include "platform/core/Event.h"
#include "platform/data/OrderedMap.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Gives some of a currency for free, from time to time.
class CurrencyFreebieController : public Component {
    DESCRIBED_CLASS(CurrencyFreebieController, Component)

public:
    static inline OrderedMap<ItemNames, std::string> TypeTimerKeys;  // the timer of each, while it isn't free
    Event<> FreebiesAvailable;
};

}  // namespace ombrik
