/*
 * Lists the settings of the production variants for the description system.
 */
#include "board/production/ProductionVariants.h"

#include "platform/data/Describe.h"

namespace ombrik {

// A field added to one of these classes has to be added to its list here too, or it stays
// undescribed.
DESCRIBE(ABProductionCap, UseProductionCap)
DESCRIBE(ABTestingProductionGearDisplay, Enable, IgnoreCooldown, DisplayMode, ProductionBannerMaxLevel,
         TimeInSlowdowns, UsePowerLossFormula, BaseEnergy, ProdValueMultiplier, FalloffMultiplier,
         ProdToFightRatio, FalloffMergeTierMultipliers)
DESCRIBE(ABTestingPowerLoadAnimation, BaseRotationSpeed, MinAnimationSpeed, MaxAnimationSpeed,
         SpinnerSyncSpeedOffset, Intensity, ProductionWeightScale)

}  // namespace ombrik
