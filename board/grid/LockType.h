#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// How a gear is held: until its chain works, for good, or as if it were a picture. Stored boards hold the numbers.
DESCRIBED_ENUM(LockType, NotLocked, TempLocked, PermanentLocked = 99, CompleteFreeze = 100)

}  // namespace ombrik
