#pragma once

#include <optional>
#include <vector>

namespace ombrik {

// The difficulty of a mode at each of its levels. Empty tables give 0.
class ModeDifficultySettings {
public:
    virtual ~ModeDifficultySettings() = default;

    // Enemies reach their greatest strength when the player's power is this much below the required power.
    virtual double PowerThreshold() const = 0;
    virtual int GetEnemySpawnModifier(int level, int wave) const = 0;  // added to the number of enemies
    virtual int GetRequiredPlayerPower(int level) const = 0;
    virtual double GetFightPowerMultiplier(int level, int fightIndex) const = 0;
    virtual std::vector<float> GetLevelWavesMultipliers(int level) const = 0;
    // Multipliers for a single level. If there are any, they are used instead of the others.
    virtual std::optional<std::vector<float>> TryGetLevelSpecificWavesMultipliers(int level) const = 0;
    virtual double GetMinimumGearPower(int level) const = 0;
    virtual double GetMaximumGearPower(int level) const = 0;
    virtual double GetTotalPower() const;  // of the player

    // The power of the enemies, before the multiplier of their fight. The weaker the player, the stronger they are, so that
    // he upgrades his gears first.
    double GetEnemyPower(int level) const;
    double GetMultiplier(int level, int chapterLevel, int fightIndex) const;
};

}  // namespace ombrik
