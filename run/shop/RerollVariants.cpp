/*
 * Registers the fields of the three variant configs under their names in the classes, so a field
 * that is renamed there has to be renamed here too.
 */
#include "run/shop/RerollVariants.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ABTestingSmartReroll, EnableAutoRerollOnAllBought, AutoRerollMaxPerShopOpen,
         AutoRerollAnimationDelay, AutoRerollDelay, AutoRerollToastDelay, EnableRerollHighlight,
         StaleShopWaveThreshold, HighlightDelay, HighlightDurationSeconds, EnableRerollPunch,
         RerollPunchInterval, MinLevel)
DESCRIBE(ABTestingRerollVisualsConfig, RerollButtonABEnabled)
DESCRIBE(ABTestingClaimAllOverhaul, Enable, PityIncrement)

}  // namespace ombrik
