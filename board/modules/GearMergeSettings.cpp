#include "board/modules/GearMergeSettings.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GearMergeSettings, IconGridSpacingPercentage, IconScaleMultiplier)

}  // namespace ombrik
