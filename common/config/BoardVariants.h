#pragma once

#include <vector>

#include "common/config/IABTest.h"
#include "common/names/SuperHyperTier.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// What variant tests change in merging, in production and in how the board shows them.

class ABTestingMergeBeyondConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingMergeBeyondConfig, IRemoteConfig)

public:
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

class ABProductionCap : public IABTest {
    DESCRIBED_CLASS(ABProductionCap, IABTest)

public:
    bool IsEnabled() const override { return UseProductionCap; }

    bool UseProductionCap = false;
};

DESCRIBED_ENUM(ProductionDisplayMode, PER_SECOND, SECONDS_PER_PRODUCTION)

class ABTestingProductionGearDisplay : public IABTest {
    DESCRIBED_CLASS(ABTestingProductionGearDisplay, IABTest)

public:
    bool IsEnabled() const override { return UsePowerLossFormula; }  // whatever Enable says

    bool Enable = false;
    bool IgnoreCooldown = false;
    ProductionDisplayMode DisplayMode = ProductionDisplayMode::PER_SECOND;
    int ProductionBannerMaxLevel = 0;
    std::vector<float> TimeInSlowdowns = {0.71f, 0.55f, 0.46f, 0.39f};
    bool UsePowerLossFormula = false;
    float BaseEnergy = 1;
    float ProdValueMultiplier = 0.1f;
    float FalloffMultiplier = 0.05f;
    float ProdToFightRatio = 1;
    std::vector<float> FalloffMergeTierMultipliers = {1.5f, 2.25f};
};

class ABTestingPowerLoadAnimation : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingPowerLoadAnimation, IRemoteConfig)

public:
    float BaseRotationSpeed = 270;
    float MinAnimationSpeed = 0.2f;
    float MaxAnimationSpeed = 2;
    float SpinnerSyncSpeedOffset = 0.1f;
    float Intensity = 0.75f;
    float ProductionWeightScale = 0.5f;
};

class ABTestingProductionGearsVisualsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingProductionGearsVisualsConfig, IRemoteConfig)

public:
    static bool IsEnabled();
    static bool IsConnectBurstEnabled();

    bool ProductionGearsVisualsEnabled = false;
};

class ABTestingChainVisualsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingChainVisualsConfig, IRemoteConfig)

public:
    bool ChainVisualsEnabled = false;
};

class ABTestingMergeVisualsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingMergeVisualsConfig, IRemoteConfig)

public:
    bool MergeVfxEnabled = false;
};

class ABTestingGearDropRateDisplay : public IABTest {
    DESCRIBED_CLASS(ABTestingGearDropRateDisplay, IABTest)

public:
    bool IsEnabled() const override { return Enable; }

    bool Enable = false;
};

}  // namespace ombrik
