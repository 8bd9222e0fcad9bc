#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// How a gear is locked: until its chain works, for good, or for an effect or a lesson. Stored as numbers.
DESCRIBED_ENUM(LockType, NotLocked, TempLocked, PermanentLocked = 99, CompleteFreeze = 100)

}  // namespace ombrik
