#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "common/config/Tables.h"

namespace ombrik {

struct WavePowerMultipler {
    DESCRIBED_RECORD(WavePowerMultipler)
    std::vector<float> Values;
};

struct LevelSpecificWavePowerMultipler {
    DESCRIBED_RECORD(LevelSpecificWavePowerMultipler)
    int Level = 0;
    std::vector<float> Values;
};

// Enemies more or less, from a level and a wave on.
struct EnemySpawnModifier {
    DESCRIBED_RECORD(EnemySpawnModifier)
    int StartLevel = 0;
    int StartWave = 0;
    std::vector<int> ModifiersByWave;
};

// How hard the campaign is. The tables have an entry for each level.
class ABDifficultyByLevel : public IRemoteConfig {
    DESCRIBED_CLASS(ABDifficultyByLevel, IRemoteConfig)

public:
    std::string WavePowerMultiplerJson, LevelSpecificWavePowerMultiplerJson, EnemySpawnModifierJson;
    std::vector<int> RequiredPlayerPower =
        TableThrough("0:8000 1:4000 2:9300 75:12950 76:12990 141:15590 142:15620 677:31670");
    std::vector<int> MinimumGearPower =
        TableThrough("0:578 1:330 2:336 3:338 4:340 10:351 50:423 100:505 200:628 500:954 677:1146");
    std::vector<int> MaximumGearPower =
        TableThrough("0:867 1:800 2:504 3:507 4:510 10:527 50:635 100:758 200:942 500:1431 677:1719");
    std::vector<int> StartingCoin = {15, 34, 22};  // of a run; the last entry holds for all later levels
    int RerollCost = 5;
    double PowerThreshold = 100;

    // Go before the tables above when they are not empty.
    std::string RequiredPlayerPowerJson, MinimumGearPowerJson, MaximumGearPowerJson;
    const std::vector<int>& RequiredPlayerPowerFromJson() const { return _requiredPlayerPower; }
    const std::vector<int>& MinimumGearPowerFromJson() const { return _minimumGearPower; }
    const std::vector<int>& MaximumGearPowerFromJson() const { return _maximumGearPower; }

    const std::vector<WavePowerMultipler>& GetWavePowerMultipliers() const { return _wavePowerMultipliers; }
    std::map<int, std::vector<float>> GetLevelSpecificWavePowerMultiplers() const;
    // By their first level.
    const std::vector<EnemySpawnModifier>& GetEnemySpawnModifier() const { return _enemySpawnModifiers; }

    void OnRead();

private:
    std::vector<int> _requiredPlayerPower, _minimumGearPower, _maximumGearPower;
    std::vector<WavePowerMultipler> _wavePowerMultipliers = {{{1, 3.2f, 4.3f, 3.1f, 3.4f, 4.8f, 5}}};
    std::vector<LevelSpecificWavePowerMultipler> _levelSpecificWavePowerMultipliers;
    std::vector<EnemySpawnModifier> _enemySpawnModifiers;
};

}  // namespace ombrik
