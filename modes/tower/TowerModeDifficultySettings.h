#pragma once

#include "modes/difficulty/DefaultModeModeDifficultySettings.h"
#include "modes/tower/TowerModeConfig.h"

namespace ombrik {

// The difficulty of a floor, relative to the player's power at the start of the event.
class TowerModeDifficultySettings : public ModeDifficultySettings {
public:
    TowerModeDifficultySettings();  // raises an InvalidOperationError if there is no tower

    double PowerThreshold() const override { return _difficulty.PowerThreshold; }
    int GetEnemySpawnModifier(int level, int wave) const override;
    int GetRequiredPlayerPower(int level) const override;
    double GetFightPowerMultiplier(int level, int floor) const override;
    std::vector<float> GetLevelWavesMultipliers(int) const override { return {}; }
    std::optional<std::vector<float>> TryGetLevelSpecificWavesMultipliers(int) const override {
        return std::nullopt;
    }
    double GetMinimumGearPower(int floor) const override;
    double GetMaximumGearPower(int floor) const override;
    double GetTotalPower() const override;
    double GetEnemyPowerRatio() const { return _difficulty.EnemyPowerRatio; }

private:
    DefaultModeModeDifficultySettings _defaultModeDifficultySettings;
    TowerModeDifficultyByLevel _difficulty;
};

}  // namespace ombrik
