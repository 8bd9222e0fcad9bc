/*
 * Holds the values that variants set for a run as plain records whose initial values are the
 * defaults. The level asks here for its troop set and board, the schedules of special levels take
 * their first level, rate and forced levels, and the wave provider takes its two texts. A changed
 * default therefore reaches players whose configuration doesn't set that value.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "common/config/IABTest.h"

namespace ombrik {

// What variants change in the fights, boards and gears that a run brings.

class WavesConfig : public IRemoteConfig {
    DESCRIBED_CLASS(WavesConfig, IRemoteConfig)

public:
    // While this is false, both texts are ignored. When it is true, an empty text still means the
    // packaged one, so either can be replaced alone.
    bool ShouldOverride = false;
    std::string WaveConfigurationsJson, LevelWavesJson;
};

class LevelLayoutsOverrideConfig : public IRemoteConfig {
    DESCRIBED_CLASS(LevelLayoutsOverrideConfig, IRemoteConfig)

public:
    // Names of grid presets by level.
    const std::map<int, std::string>& GetGridPresetOverridesByLevel() const { return _presets; }
    void OnRead();

    std::string GridPresetOverridesByLevelJson;

private:
    std::map<int, std::string> _presets;
};

class ABLevelTroopSet : public IABTest {
    DESCRIBED_CLASS(ABLevelTroopSet, IABTest)

public:
    bool IsEnabled() const override { return Enabled; }

    bool Enabled = false;
    // A place in the level's abTroopSets, counted from 0. Outside of that list the level's own set
    // is used.
    int Index = 0;
};

class ABTestingMiniBossesConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingMiniBossesConfig, IRemoteConfig)

public:
    bool useMiniBosses = true;
    int miniBossStartingLevel = 6;
    // Limited to 0 to 50 when the pattern is built.
    int numberOfBossesPerFiftyLevels = 20;
    std::vector<int> forcedMiniBossLevels = {6, 10, 15};
};

class ABTestingStructureChestConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingStructureChestConfig, IRemoteConfig)

public:
    bool useStructureChests = true;
    int structureChestStartingLevel = 5;
    int structureChestsPerFiftyLevels = 20;
    std::vector<int> forcedStructureChestLevels = {5};
};

class ABTestingGemGears : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingGemGears, IRemoteConfig)

public:
    bool useGemGears = true;
    int gemGearStartingLevel = 8;
    int numberOfGemGearsPerFiftyLevels = 20;
    int fightsBetweenShowingPremiumIncomeGear = 30;
    int thresholdForPremiumIncomeGear = 30;
    int numberOfGearsThatWeCanAffordThreshold = 1;
    float chanceOfPremiumGear = 0.4f;
    std::vector<int> forcedGemGearLevels = {6, 10, 15};
    std::vector<std::string> potentialGearGUIDS = {"GearVolcano"};  // the gears' names as items
};

}  // namespace ombrik
