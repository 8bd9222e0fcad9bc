/*
 * Lists the settings of the low and high production configs for the description system.
 */
#include "board/production/ProductionFeedback.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LowProductionWarningConfig, Enabled, ProductionThreshold)
DESCRIBE(HighProductionHighlightConfig, Enabled, ProductionThreshold, ShowProductionChangeLabel)

}  // namespace ombrik
