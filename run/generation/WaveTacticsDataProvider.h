#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "run/generation/FightDetail.h"

namespace ombrik {

class RemoteConfigService;

// An authored fight.
struct WaveConfigurationData {
    DESCRIBED_RECORD(WaveConfigurationData)
    std::string ConfigId;
    double Power = 0;  // of its enemies
    std::vector<SpawnRuleData> SpawnRules;
};

struct WaveConfigurationsData {
    DESCRIBED_RECORD(WaveConfigurationsData)
    std::vector<WaveConfigurationData> Configurations;
};

// A fight that is used from this wave on, until the next entry.
struct WaveEntry {
    DESCRIBED_RECORD(WaveEntry)
    int WaveIndex = 0;
    std::string ConfigId;
};
struct LevelEntry {
    DESCRIBED_RECORD(LevelEntry)
    int LevelIndex = 0;
    std::vector<WaveEntry> Waves;
};
struct WaveLevelsData {
    DESCRIBED_RECORD(WaveLevelsData)
    std::vector<LevelEntry> Levels;
};

// The authored fights, and the levels that use them. They are read from two texts: the packaged ones, or
// those of the remote configuration.
class WaveTacticsDataProvider : public Service {
    DESCRIBED_CLASS(WaveTacticsDataProvider, Service)

public:
    Task<> InitializeAsync() override;

    // These return null if there is no such entry.
    const LevelEntry* TryGetLevelEntry(int progressionLevel) const;
    const WaveEntry* GetWaveEntry(const LevelEntry& level, int fightIndex) const;
    const WaveConfigurationData* TryGetWaveConfiguration(const std::string& configId) const;

private:
    Inject<RemoteConfigService> _remoteConfigService;
    std::unordered_map<std::string, WaveConfigurationData> _configurations;
    std::vector<LevelEntry> _sortedLevels;
};

}  // namespace ombrik
