/*
 * Holds the settings of six variant tests as plain public fields whose initializers are the
 * defaults. Mini-bosses, structure chests and gem gears start switched on; the troop set and the
 * hero building start switched off, and the list of new troops starts empty. Callers read the
 * fields directly.
 */
#pragma once

#include <string>
#include <vector>

#include "common/config/IABTest.h"

namespace ombrik {

// What variant tests change in what a run meets: mini-bosses, chests, gem gears, troops.

class ABTestingMiniBossesConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingMiniBossesConfig, IRemoteConfig)

public:
    bool useMiniBosses = true;
    int miniBossStartingLevel = 6;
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
    // Each entry is plain text, so the compiler doesn't notice a misspelt one; GearVolcano is
    // spelled like the enumerator of ItemNames.
    std::vector<std::string> potentialGearGUIDS = {"GearVolcano"};  // the gears' names as items
};

class ABLevelTroopSet : public IABTest {
    DESCRIBED_CLASS(ABLevelTroopSet, IABTest)

public:
    // Answers the base class from the field, so code that knows just an IABTest sees this switch.
    // Index plays no part in it.
    bool IsEnabled() const override { return Enabled; }

    bool Enabled = false;
    int Index = 0;
};

class TroopBehavioursABTest : public IRemoteConfig {
    DESCRIBED_CLASS(TroopBehavioursABTest, IRemoteConfig)

public:
    // Has the same letters as the enumerator in ItemNames; NewTroops holds strings, so a
    // comparison depends on the exact spelling.
    static constexpr const char* SIEGE_TOWER_PLAYER = "SiegeTowerPlayer";

    std::vector<std::string> NewTroops;
};

class ABTestingHeroBuildingConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingHeroBuildingConfig, IRemoteConfig)

public:
    // Turning on this switch alone leaves the other defaults in force, such as 50000 for
    // PlayerTowerBaseHP.
    bool Enable = false;
    int PlayerTowerBaseHP = 50000;
    float EnemyTowerHealthShare = 7;
    float RevivePopupDelay = 2;
    float StoreReappearDelay = 2;
    bool AllowTargetingBehind = false;
    float TowerClampOffset = 0.5f;
};

}  // namespace ombrik
