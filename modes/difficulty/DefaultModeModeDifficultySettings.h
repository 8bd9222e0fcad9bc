#pragma once

#include "run/rules/ModeDifficultySettings.h"

namespace ombrik {

// The difficulty of the campaign. After the last level of its tables it keeps rising.
class DefaultModeModeDifficultySettings : public ModeDifficultySettings {
public:
    double PowerThreshold() const override;
    int GetEnemySpawnModifier(int level, int wave) const override;
    int GetRequiredPlayerPower(int level) const override;
    double GetFightPowerMultiplier(int level, int fightIndex) const override;
    std::vector<float> GetLevelWavesMultipliers(int level) const override;
    std::optional<std::vector<float>> TryGetLevelSpecificWavesMultipliers(int level) const override;
    double GetMinimumGearPower(int level) const override;
    double GetMaximumGearPower(int level) const override;
};

}  // namespace ombrik
