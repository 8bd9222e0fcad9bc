/*
 * Describes the fields of several configurations that vary levels, from waves and layouts to mini
 * bosses, chests and gears. The layout overrides come as JSON text inside a field, so OnRead
 * parses that text into _presets, which is derived from it and therefore isn't among the described
 * fields.
 */
#include "run/generation/LevelVariants.h"

#include "common/config/JsonText.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(WavesConfig, ShouldOverride, WaveConfigurationsJson, LevelWavesJson)
DESCRIBE(LevelLayoutsOverrideConfig, GridPresetOverridesByLevelJson)
DESCRIBE(ABLevelTroopSet, Enabled, Index)
DESCRIBE(ABTestingMiniBossesConfig, useMiniBosses, miniBossStartingLevel, numberOfBossesPerFiftyLevels,
         forcedMiniBossLevels)
DESCRIBE(ABTestingStructureChestConfig, useStructureChests, structureChestStartingLevel,
         structureChestsPerFiftyLevels, forcedStructureChestLevels)
DESCRIBE(ABTestingGemGears, useGemGears, gemGearStartingLevel, numberOfGemGearsPerFiftyLevels,
         fightsBetweenShowingPremiumIncomeGear, thresholdForPremiumIncomeGear,
         numberOfGearsThatWeCanAffordThreshold, chanceOfPremiumGear, forcedGemGearLevels, potentialGearGUIDS)

void LevelLayoutsOverrideConfig::OnRead() { ReadJsonText(*this, GridPresetOverridesByLevelJson, _presets); }

}  // namespace ombrik
