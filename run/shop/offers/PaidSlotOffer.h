#pragma once

#include <memory>

#include "platform/data/Enumeration.h"

namespace ombrik {

class Gear;

DESCRIBED_ENUM(PaidSlotSource, DECK, SHOWCASE)

// The offer of the paid slot.
struct PaidSlotOffer {
    const char* AnalyticsSource() const { return Source == PaidSlotSource::SHOWCASE ? "showcase" : "deck"; }

    std::shared_ptr<ombrik::Gear> Gear;  // null: no offer
    PaidSlotSource Source = PaidSlotSource::DECK;
};

}  // namespace ombrik
