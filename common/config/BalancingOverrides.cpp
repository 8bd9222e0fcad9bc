/*
 * Lists the members through which the balancing records are described, and turns the layouts
 * record's JSON text into its map of presets by level.
 */
#include "common/config/BalancingOverrides.h"

#include "common/config/JsonText.h"
#include "framework/RemoteConfigService.h"

namespace ombrik {

// The gear and enemy records list no members, since they add none to those of BalancingConfig.
DESCRIBE(BalancingConfig, ShouldOverride, Values)
DESCRIBE(GearBalancingConfig)
DESCRIBE(EnemyBalancingConfig)
DESCRIBE(BalancingProcessConfig, EvaluateProgressOnStart)
DESCRIBE(WavesConfig, ShouldOverride, WaveConfigurationsJson, LevelWavesJson)
DESCRIBE(LevelLayoutsOverrideConfig, GridPresetOverridesByLevelJson)
DESCRIBE(DeckbuildingConfig, Upgrade)
DESCRIBE(RPSConfig, Enabled)
DESCRIBE(GameplayConfig, ShowHealthBarText)
DESCRIBE(TargetingConfig, UnitTargetingMode, SpellTargetingMode, IsOverkillAvoidanceEnabled,
         SpellBelowRangeDistance)

void LevelLayoutsOverrideConfig::OnRead() { ReadJsonText(*this, GridPresetOverridesByLevelJson, _presets); }

Ref<GameplayConfig> GameplayConfig::GetConfig() { return GetRemoteConfiguration<GameplayConfig>(); }

}  // namespace ombrik
