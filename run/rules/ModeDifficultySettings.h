#pragma once

#include <optional>
#include <vector>

namespace ombrik {

// How hard a mode is at each of its levels. Empty tables give 0.
class ModeDifficultySettings {
public:
    virtual ~ModeDifficultySettings() = default;

    // So far below the required power, enemies are at their strongest.
    virtual double PowerThreshold() const = 0;
    virtual int GetEnemySpawnModifier(int level, int wave) const = 0;  // enemies more
    virtual int GetRequiredPlayerPower(int level) const = 0;
    virtual double GetFightPowerMultiplier(int level, int fightIndex) const = 0;
    virtual std::vector<float> GetLevelWavesMultipliers(int level) const = 0;
    // For a single level; they go before the others.
    virtual std::optional<std::vector<float>> TryGetLevelSpecificWavesMultipliers(int level) const = 0;
    virtual double GetMinimumGearPower(int level) const = 0;
    virtual double GetMaximumGearPower(int level) const = 0;
    virtual double GetTotalPower() const;  // of the player
};

}  // namespace ombrik
