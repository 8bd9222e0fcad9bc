#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// What a visit to the shop between two fights offers.
DESCRIBED_ENUM(ShopType, REGULAR, FOUR_SLOT, CLAIM_ALL, FOUR_SLOT_NO_RV, FOUR_SLOT_SHOWCASE)

}  // namespace ombrik
