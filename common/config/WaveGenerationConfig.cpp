/*
 * Decides which levels use the new wave generation and which waves of a level are structure waves.
 * OnRead turns the two JSON texts into maps from a level's number of waves to a list of waves; the
 * getters then only look things up, so they depend on OnRead having run.
 */
#include "common/config/WaveGenerationConfig.h"

#include "common/config/JsonText.h"

namespace ombrik {

DESCRIBE(WaveGenerationConfig, UseNewWaveGeneration, NewWaveGenerationLastLevelIndex,
         BaseSpawnDelayMultiplier, AllowElites, StructureWavesByWaveCountJson,
         BossStructureWavesByWaveCountJson)

namespace {

// Needs an exact match of the count; there is no nearest entry. An unknown count gives an empty
// list.
std::vector<int> WavesOf(const std::map<int, std::vector<int>>& wavesByCount, int numberOfWaves) {
    const auto found = wavesByCount.find(numberOfWaves);
    return found == wavesByCount.end() ? std::vector<int>() : found->second;
}

}  // namespace

void WaveGenerationConfig::OnRead() {
    ReadJsonText(*this, StructureWavesByWaveCountJson, _structureWaves);
    ReadJsonText(*this, BossStructureWavesByWaveCountJson, _bossStructureWaves);
}

bool WaveGenerationConfig::ShouldLevelUseNewWaveGeneration(int levelIndex) const {
    // The last index is included: if it is 9, level index 9 still qualifies and 10 doesn't.
    return UseNewWaveGeneration && levelIndex <= NewWaveGenerationLastLevelIndex;
}

bool WaveGenerationConfig::ShouldUseElitesOnMainProgression(int levelIndex) const {
    // Elites are kept to levels outside the new generation, so with UseNewWaveGeneration off,
    // AllowElites alone decides.
    return AllowElites && !ShouldLevelUseNewWaveGeneration(levelIndex);
}

std::vector<int> WaveGenerationConfig::GetStructureWaves(int numberOfWaves) const {
    return WavesOf(_structureWaves, numberOfWaves);
}

std::vector<int> WaveGenerationConfig::GetBossStructureWaves(int numberOfWaves) const {
    return WavesOf(_bossStructureWaves, numberOfWaves);
}

}  // namespace ombrik
