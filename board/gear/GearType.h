#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// What a gear is good for.
DESCRIBED_ENUM(GearType, Producer, Spell, Boost, Troop)

}  // namespace ombrik
