#pragma once

#include <vector>

namespace ombrik {

class ABTestingProductionGearDisplay;
class GearController;
class GearScoreModule;
class GearSpinnerController;
struct GearChain;
struct SpinnerContact;

struct ProductionCalculationResult {
    float EnergyPerTick = 0;
    float TotalTicksPerSecond = 0;
    float NetPowerPerSecond = 0;
    float SpawnsPerSecond = 0;
};

// Says what a spawner will release, from its chain and the spinners that push it: the mean over a long time. There are two
// models. In the usual, old one the scores of a chain's gears add up; in the new one, of a variant, all gears cost energy.
class SpawnerProductionCalculator {
public:
    using Config = ABTestingProductionGearDisplay;

    static ProductionCalculationResult CalculateNewPath(GearChain& chain, const Config& config,
                                                        float requiredNumber, float cooldown);
    static ProductionCalculationResult CalculateOldPath(GearChain& chain, const Config& config,
                                                        float requiredNumber,
                                                        float externalProductionMultiplier, float cooldown);

    // For a chain. The sums are made once for each state of the board.
    static float CalculateChainEnergyPerTick(GearChain& chain, const Config& config);
    static float CalculateChainTicksPerSecond(GearChain& chain, bool includeSpeedBurst);
    static float CalculateChainedGearScore(GearChain& chain);
    static float CalculateRawOutput(GearChain& chain, const Config& config);

    // All additions come before the multipliers, in whatever order the modules stand.
    static float SumUp(std::vector<GearScoreModule*> scores);
    // The output that one spinner causes in a chain of that score, through one gear beside the spinner.
    static float CalculateOutput(const SpinnerContact& contact, float score, const Config& config);
    static float CalculateSlowdownFraction(const GearSpinnerController& spinner, int spinnerPegCount,
                                           const Config& config);
    static float GetFalloffMergeTierMultiplier(const GearController& gear, const Config& config);
    // The release rate when each release costs so many seconds more.
    static float ApplyCooldown(float fillsPerSecond, float cooldown);
};

}  // namespace ombrik
