/*
 * Lists the fields that the description of each content variant class covers. The names must be
 * spelled as in the header, and a field that is added there has to be named here as well, since a
 * list holds nothing but what is written out.
 */
#include "common/config/RunContentVariants.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ABTestingMiniBossesConfig, useMiniBosses, miniBossStartingLevel, numberOfBossesPerFiftyLevels,
         forcedMiniBossLevels)
DESCRIBE(ABTestingStructureChestConfig, useStructureChests, structureChestStartingLevel,
         structureChestsPerFiftyLevels, forcedStructureChestLevels)
DESCRIBE(ABTestingGemGears, useGemGears, gemGearStartingLevel, numberOfGemGearsPerFiftyLevels,
         fightsBetweenShowingPremiumIncomeGear, thresholdForPremiumIncomeGear,
         numberOfGearsThatWeCanAffordThreshold, chanceOfPremiumGear, forcedGemGearLevels, potentialGearGUIDS)
DESCRIBE(ABLevelTroopSet, Enabled, Index)
DESCRIBE(TroopBehavioursABTest, NewTroops)
DESCRIBE(ABTestingHeroBuildingConfig, Enable, PlayerTowerBaseHP, EnemyTowerHealthShare, RevivePopupDelay,
         StoreReappearDelay, AllowTargetingBehind, TowerClampOffset)

}  // namespace ombrik
