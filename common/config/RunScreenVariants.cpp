/*
 * Lists the described fields of the variant classes for the shop and the fight screen. Methods
 * such as IsUnlocked and CanShow are left out because they are computed from listed fields. A
 * field that is renamed in the header must be renamed here, too.
 */
#include "common/config/RunScreenVariants.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ABTestingSmartReroll, EnableAutoRerollOnAllBought, AutoRerollMaxPerShopOpen,
         AutoRerollAnimationDelay, AutoRerollDelay, AutoRerollToastDelay, EnableRerollHighlight,
         StaleShopWaveThreshold, HighlightDelay, HighlightDurationSeconds, EnableRerollPunch,
         RerollPunchInterval, MinLevel)
DESCRIBE(ABTestingRerollVisualsConfig, RerollButtonABEnabled)
DESCRIBE(ABTestingDoubleSpeedConfig, speedUpMinLevelToShow, DefaultSpeedTestEnabled, DefaultSpeedMultiplier)
DESCRIBE(ABTestingNextWavePreview, IsEnabled, MinLevelToShow)
DESCRIBE(ABIconPositioningConfig, HealthCombatAnchorIndex, HealthStoreAnchorIndex,
         EnemyCountCombatAnchorIndex, EnemyCountStoreAnchorIndex, CurrencyCombatAnchorIndex,
         CurrencyStoreAnchorIndex)

}  // namespace ombrik
