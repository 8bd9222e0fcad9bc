/*
 * Keeps the switches and numbers of the board's variants, with defaults that turn each variant
 * off. Callers pass a tier to the merge record to get its multiplier, or ask the static checks,
 * which find the records themselves.
 */
#pragma once

#include "common/config/IABTest.h"
#include "common/names/SuperHyperTier.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// What variant tests change in merging, in production and in how the board shows them.

class ABTestingMergeBeyondConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingMergeBeyondConfig, IRemoteConfig)

public:
    // The two multiplier lookups below don't consult this switch; they answer by tier alone.
    bool EnableSuperUnits = false;
    int SuperTierThreshold = 3;
    int MaxMergeTier = 5;
    float SuperPowerMultiplier = 8;
    float SuperSizeMultiplier = 1.5f;
    float SuperIconSizeMultiplier = 1.1f;
    float HyperPowerMultiplier = 16;
    float HyperSizeMultiplier = 2;
    float HyperIconSizeMultiplier = 1.2f;
    int MaxProducerTier = 6;
    bool EnableProducerExtension = false;

    float GetPowerMultiplier(SuperHyperTier tier) const;
    float GetSizeMultiplier(SuperHyperTier tier) const;
};

class ABTestingProductionGearsVisualsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingProductionGearsVisualsConfig, IRemoteConfig)

public:
    static bool IsEnabled();
    // Not a switch of its own: it follows from IsEnabled and from ChainVisualsEnabled of the chain
    // record.
    static bool IsConnectBurstEnabled();

    bool ProductionGearsVisualsEnabled = false;
};

class ABTestingChainVisualsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingChainVisualsConfig, IRemoteConfig)

public:
    bool ChainVisualsEnabled = false;
};

}  // namespace ombrik
