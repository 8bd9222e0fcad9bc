#include "common/config/Difficulty.h"

#include <algorithm>

#include "common/config/JsonText.h"

namespace ombrik {

DESCRIBE(WavePowerMultipler, Values)
DESCRIBE(LevelSpecificWavePowerMultipler, Level, Values)
DESCRIBE(EnemySpawnModifier, StartLevel, StartWave, ModifiersByWave)
DESCRIBE(ABDifficultyByLevel, WavePowerMultiplerJson, LevelSpecificWavePowerMultiplerJson,
         EnemySpawnModifierJson, RequiredPlayerPower, MinimumGearPower, MaximumGearPower, StartingCoin,
         RerollCost, PowerThreshold, RequiredPlayerPowerJson, MinimumGearPowerJson, MaximumGearPowerJson)

void ABDifficultyByLevel::OnRead() {
    ReadJsonText(*this, RequiredPlayerPowerJson, _requiredPlayerPower, "reqPlayerPower");
    ReadJsonText(*this, MinimumGearPowerJson, _minimumGearPower, "minGearPower");
    ReadJsonText(*this, MaximumGearPowerJson, _maximumGearPower, "maxGearPower");
    ReadJsonText(*this, WavePowerMultiplerJson, _wavePowerMultipliers);
    ReadJsonText(*this, LevelSpecificWavePowerMultiplerJson, _levelSpecificWavePowerMultipliers);
    ReadJsonText(*this, EnemySpawnModifierJson, _enemySpawnModifiers);
    std::ranges::stable_sort(_enemySpawnModifiers, {}, &EnemySpawnModifier::StartLevel);
}

std::map<int, std::vector<float>> ABDifficultyByLevel::GetLevelSpecificWavePowerMultiplers() const {
    std::map<int, std::vector<float>> multipliers;
    for (const auto& entry : _levelSpecificWavePowerMultipliers) multipliers[entry.Level] = entry.Values;
    return multipliers;
}

}  // namespace ombrik
