/*
 * Gives boss runs their difficulty numbers from two sources. Enemy spawning and the power
 * threshold come from an embedded default settings object, while required power, gear power bounds
 * and wave multipliers come from the boss tables. The current mission is asked of the mode at the
 * time of the call, so a change of mission needs no update here.
 */
#pragma once

#include "modes/difficulty/DefaultModeModeDifficultySettings.h"

namespace ombrik {

class BossMissionSO;
class BossMode;

// Always uses the level equivalent of the current boss mission, whatever level it is asked for.
class BossModeDifficultySettings : public ModeDifficultySettings {
public:
    explicit BossModeDifficultySettings(const BossMode& mode) : _mode(mode) {}

    double PowerThreshold() const override { return _defaultModeDifficultySettings.PowerThreshold(); }
    int GetEnemySpawnModifier(int level, int wave) const override {
        return _defaultModeDifficultySettings.GetEnemySpawnModifier(level, wave);
    }
    int GetRequiredPlayerPower(int level) const override;
    int GetRequiredPlayerPower(const BossMissionSO& mission) const;
    double GetFightPowerMultiplier(int level, int fightIndex) const override;
    std::vector<float> GetLevelWavesMultipliers(int level) const override;
    std::optional<std::vector<float>> TryGetLevelSpecificWavesMultipliers(int level) const override;
    double GetMinimumGearPower(int level) const override;
    double GetMaximumGearPower(int level) const override;

private:
    // Held by reference, so the mode has to outlive these settings.
    const BossMode& _mode;
    DefaultModeModeDifficultySettings _defaultModeDifficultySettings;
};

}  // namespace ombrik
