/*
 * Lists the four targeting settings for DESCRIBE, in the order of their declaration.
 */
#include "battlefield/targeting/TargetingConfig.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TargetingConfig, UnitTargetingMode, SpellTargetingMode, IsOverkillAvoidanceEnabled,
         SpellBelowRangeDistance)

}  // namespace ombrik
