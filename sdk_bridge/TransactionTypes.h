#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// How what players gain and spend is reported to analytics.
DESCRIBED_ENUM(ItemType, soft_currency, hard_currency, consumable, persistent, other, unknown)
DESCRIBED_ENUM(TransactionType, In, Out)
DESCRIBED_ENUM(ResourceType, COINS, GEMS, ENERGY, HEARTS, XP, TOKENS, KEYS, MATERIALS, TICKETS, OTHER)

}  // namespace ombrik
