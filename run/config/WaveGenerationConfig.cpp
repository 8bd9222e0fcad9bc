/*
 * Turns two JSON texts into maps from the number of waves to wave indexes, and answers from them
 * and a few switches how a level gets its waves, elites and structures.
 */
#include "run/config/WaveGenerationConfig.h"

#include "common/config/JsonText.h"

namespace ombrik {

DESCRIBE(WaveGenerationConfig, UseNewWaveGeneration, NewWaveGenerationLastLevelIndex,
         BaseSpawnDelayMultiplier, AllowElites, StructureWavesByWaveCountJson,
         BossStructureWavesByWaveCountJson)

namespace {

// The first fight can't have a structure: that only comes into view between two fights, so nobody could reach it.
std::vector<int> WavesOf(const std::map<int, std::vector<int>>& wavesByCount, int numberOfWaves) {
    // The count has to match exactly: with the default text 10 waves give 4 and 9, while 11 waves
    // give an empty list.
    const auto found = wavesByCount.find(numberOfWaves);
    auto waves = found == wavesByCount.end() ? std::vector<int>() : found->second;
    std::erase_if(waves, [](int wave) { return wave < 1; });
    return waves;
}

}  // namespace

// The getters read the parsed maps and not the texts, so this must run again after a text has
// changed.
void WaveGenerationConfig::OnRead() {
    ReadJsonText(*this, StructureWavesByWaveCountJson, _structureWaves);
    ReadJsonText(*this, BossStructureWavesByWaveCountJson, _bossStructureWaves);
}

bool WaveGenerationConfig::ShouldLevelUseNewWaveGeneration(int levelIndex) const {
    return UseNewWaveGeneration && levelIndex <= NewWaveGenerationLastLevelIndex;
}

// With generation on and a last level of 20, level 20 gets no elites from here and level 21 does.
bool WaveGenerationConfig::ShouldUseElitesOnMainProgression(int levelIndex) const {
    return AllowElites && !ShouldLevelUseNewWaveGeneration(levelIndex);
}

std::vector<int> WaveGenerationConfig::GetStructureWaves(int numberOfWaves) const {
    return WavesOf(_structureWaves, numberOfWaves);
}

std::vector<int> WaveGenerationConfig::GetBossStructureWaves(int numberOfWaves) const {
    return WavesOf(_bossStructureWaves, numberOfWaves);
}

}  // namespace ombrik
