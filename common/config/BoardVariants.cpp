/*
 * Describes the board's variant records and answers questions about them. Multipliers are chosen
 * by tier from the record itself, while the static checks look up the current records at each call
 * and keep nothing.
 */
#include "common/config/BoardVariants.h"

#include "framework/RemoteConfigService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ABTestingMergeBeyondConfig, EnableSuperUnits, SuperTierThreshold, MaxMergeTier, SuperPowerMultiplier,
         SuperSizeMultiplier, SuperIconSizeMultiplier, HyperPowerMultiplier, HyperSizeMultiplier,
         HyperIconSizeMultiplier, MaxProducerTier, EnableProducerExtension)
DESCRIBE(ABTestingProductionGearsVisualsConfig, ProductionGearsVisualsEnabled)
DESCRIBE(ABTestingChainVisualsConfig, ChainVisualsEnabled)

namespace {

// A tier that is neither Super nor Hyper gives 1, so multiplying by the result changes nothing.
// With the default powers, Super gives 8 and Hyper 16.
float ForTier(SuperHyperTier tier, float super, float hyper) {
    return tier == SuperHyperTier::Super ? super : tier == SuperHyperTier::Hyper ? hyper : 1;
}

}  // namespace

float ABTestingMergeBeyondConfig::GetPowerMultiplier(SuperHyperTier tier) const {
    return ForTier(tier, SuperPowerMultiplier, HyperPowerMultiplier);
}

float ABTestingMergeBeyondConfig::GetSizeMultiplier(SuperHyperTier tier) const {
    return ForTier(tier, SuperSizeMultiplier, HyperSizeMultiplier);
}

bool ABTestingProductionGearsVisualsConfig::IsEnabled() {
    return GetRemoteConfiguration<ABTestingProductionGearsVisualsConfig>()->ProductionGearsVisualsEnabled;
}

// Needs both records: the burst shows only with the gear visuals on and the chain visuals off.
bool ABTestingProductionGearsVisualsConfig::IsConnectBurstEnabled() {
    return IsEnabled() && !GetRemoteConfiguration<ABTestingChainVisualsConfig>()->ChainVisualsEnabled;
}

}  // namespace ombrik
