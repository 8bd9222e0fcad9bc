/*
 * Names the three kinds of blessing: speed, currency and health.
 */
#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(BlessingType, Speed, Currency, Health)

}  // namespace ombrik
