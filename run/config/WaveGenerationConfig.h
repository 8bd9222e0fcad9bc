#pragma once

#include <limits>
#include <map>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"

namespace ombrik {

// Which levels have generated waves, and which waves hold a structure of the enemy.
class WaveGenerationConfig : public IRemoteConfig {
    DESCRIBED_CLASS(WaveGenerationConfig, IRemoteConfig)

public:
    WaveGenerationConfig() { OnRead(); }
    void OnRead();

    bool ShouldLevelUseNewWaveGeneration(int levelIndex) const;
    // Generated waves have their own elites.
    bool ShouldUseElitesOnMainProgression(int levelIndex) const;
    // The waves with a structure, as indexes, in a run of that many waves.
    std::vector<int> GetStructureWaves(int numberOfWaves) const;
    std::vector<int> GetBossStructureWaves(int numberOfWaves) const;

    bool UseNewWaveGeneration = false;
    int NewWaveGenerationLastLevelIndex = std::numeric_limits<int>::max();
    float BaseSpawnDelayMultiplier = 5;
    bool AllowElites = true;
    std::string StructureWavesByWaveCountJson = R"({"10":[4,9],"12":[5,11]})";
    std::string BossStructureWavesByWaveCountJson = R"({"10":[4,9]})";

private:
    std::map<int, std::vector<int>> _structureWaves, _bossStructureWaves;
};

}  // namespace ombrik
