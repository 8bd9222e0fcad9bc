#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// How far beyond the usual tiers the gear was merged that makes a unit.
DESCRIBED_ENUM(SuperHyperTier, None, Super, Hyper)

}  // namespace ombrik
