#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"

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

// How hard a game mode is. The tables have an entry for each level.
class ADifficultyByLevel : public IRemoteConfig {
    DESCRIBED_CLASS(ADifficultyByLevel, IRemoteConfig)

public:
    const std::vector<WavePowerMultipler>& GetWavePowerMultipliers() const { return _wavePowerMultipliers; }
    const std::map<int, std::vector<float>>& GetLevelSpecificWavePowerMultiplers() const {
        return _levelSpecificWavePowerMultipliers;
    }
    void OnRead();

    std::string WavePowerMultiplerJson, LevelSpecificWavePowerMultiplerJson;
    std::vector<int> RequiredPlayerPower, MinimumGearPower, MaximumGearPower;
    std::vector<int> StartingCoin;  // of a run; the last entry holds for all later levels

protected:
    ADifficultyByLevel() = default;

    std::map<int, std::vector<float>> _levelSpecificWavePowerMultipliers;  // of the rows

private:
    std::vector<WavePowerMultipler> _wavePowerMultipliers;
    std::vector<LevelSpecificWavePowerMultipler> _levelSpecificRows;
};

class BossModeDifficultyByLevel : public ADifficultyByLevel {
    DESCRIBED_CLASS(BossModeDifficultyByLevel, ADifficultyByLevel)

public:
    BossModeDifficultyByLevel();
};

class ABDifficultyByLevel : public ADifficultyByLevel {
    DESCRIBED_CLASS(ABDifficultyByLevel, ADifficultyByLevel)

public:
    ABDifficultyByLevel();
    // By their first level.
    const std::vector<EnemySpawnModifier>& GetEnemySpawnModifier() const { return _enemySpawnModifiers; }
    void OnRead();

    std::string EnemySpawnModifierJson;
    int RerollCost = 5;
    double PowerThreshold = 100;

    // The campaign begins anew after its boards. The tables have two rounds; later ones repeat the second, for players who have
    // grown: lines through "level index:value", up to the last level of all, for the power that decks should have there, and
    // for how many times stronger the enemies are.
    int BoardsOfARound = 25;
    std::string LaterDeckPower, LaterEnemyPower;

    // When not empty, these replace the tables above.
    std::string RequiredPlayerPowerJson, MinimumGearPowerJson, MaximumGearPowerJson;
    const std::vector<int>& RequiredPlayerPowerFromJson() const { return _requiredPlayerPower; }
    const std::vector<int>& MinimumGearPowerFromJson() const { return _minimumGearPower; }
    const std::vector<int>& MaximumGearPowerFromJson() const { return _maximumGearPower; }

private:
    void AddLaterRounds();

    std::vector<int> _requiredPlayerPower, _minimumGearPower, _maximumGearPower;
    std::vector<EnemySpawnModifier> _enemySpawnModifiers;
};

}  // namespace ombrik
