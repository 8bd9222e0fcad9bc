/*
 * Holds the settings that the production formulas and the spawner display read. The defaults apply
 * where no other value is set. The calculator takes its falloff and slowdown values from here, and
 * the display module takes its rotation speeds.
 */
#pragma once

#include <vector>

#include "common/IRemoteConfig.h"
#include "common/config/IABTest.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// What variants change in production and in how the board shows it.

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
    // The share left by the contacts of a spinner: the first entry for one contact, the last for
    // four or more.
    std::vector<float> TimeInSlowdowns = {0.71f, 0.55f, 0.46f, 0.39f};
    bool UsePowerLossFormula = false;
    float BaseEnergy = 1;
    float ProdValueMultiplier = 0.1f;
    float FalloffMultiplier = 0.05f;
    float ProdToFightRatio = 1;
    // Starts at merge tier 2, so tier 3 costs 2.25 times as much; other tiers use 1.
    std::vector<float> FalloffMergeTierMultipliers = {1.5f, 2.25f};
};

class ABTestingPowerLoadAnimation : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingPowerLoadAnimation, IRemoteConfig)

public:
    // Degrees per second that count as a multiplier of 1.
    float BaseRotationSpeed = 270;
    float MinAnimationSpeed = 0.2f;
    float MaxAnimationSpeed = 2;
    float SpinnerSyncSpeedOffset = 0.1f;
    float Intensity = 0.75f;
    // Weighs a producer's score as load, while other gears that are not spawners count as 1.
    float ProductionWeightScale = 0.5f;
};

}  // namespace ombrik
