/*
 * Describes the fields on the base, so both derived configs add none.
 */
#include "items/balancing/BalancingConfig.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BalancingConfig, ShouldOverride, Values)
DESCRIBE(GearBalancingConfig)
DESCRIBE(EnemyBalancingConfig)

}  // namespace ombrik
