#pragma once

#include <memory>

#include "platform/data/Enumeration.h"

namespace ombrik {

class Gear;

DESCRIBED_ENUM(PaidSlotSource, DECK, SHOWCASE)

// A gear for a video or diamonds: one of the player's deck, or a showcase of one that he may not own yet.
struct PaidSlotOffer {
    const char* AnalyticsSource() const { return Source == PaidSlotSource::SHOWCASE ? "showcase" : "deck"; }

    std::shared_ptr<ombrik::Gear> Gear;  // null: no offer
    PaidSlotSource Source = PaidSlotSource::DECK;
};

}  // namespace ombrik
