/*
 * Answers how hard a floor of the tower is. The multipliers for each floor come from a copy of the
 * remote difficulty, taken on construction, so an object keeps its values for life. The player's
 * power comes from the save, and questions about a level go to the default mode's settings.
 */
#include "modes/tower/TowerModeDifficultySettings.h"

#include <algorithm>

#include "common/config/Tables.h"
#include "framework/RemoteConfigService.h"
#include "modes/tower/TowerModeService.h"

namespace ombrik {

TowerModeDifficultySettings::TowerModeDifficultySettings()
    : _difficulty(GetRemoteConfiguration<ABTowerModeDifficulty>()->TowerModeNakamaConfig().Difficulty) {
    // An event that is over counts as inactive too, even before Deactivate() has run.
    if (!GetTowerModeService()->IsActive()) {
        throw InvalidOperationError(
            "Shouldn't call the difficulty settings of the tower mode if the feature isn't active");
    }
}

int TowerModeDifficultySettings::GetEnemySpawnModifier(int level, int wave) const {
    // Negative levels count as level 0.
    return _defaultModeDifficultySettings.GetEnemySpawnModifier(std::max(0, level), wave);
}

int TowerModeDifficultySettings::GetRequiredPlayerPower(int level) const {
    return _defaultModeDifficultySettings.GetRequiredPlayerPower(std::max(0, level));
}

double TowerModeDifficultySettings::GetFightPowerMultiplier(int, int floor) const {
    return EntryAt(_difficulty.FloorXMultipliers, floor);
}

double TowerModeDifficultySettings::GetMinimumGearPower(int floor) const {
    return EntryAt(_difficulty.FloorXMinPowerMultipliers, floor);
}

double TowerModeDifficultySettings::GetMaximumGearPower(int floor) const {
    return EntryAt(_difficulty.FloorXMaxPowerMultipliers, floor);
}

double TowerModeDifficultySettings::GetTotalPower() const {
    // The snapshot is taken once for each event, so gear gained later doesn't make the floors
    // harder.
    return GetTowerModeService()->Save().DifficultySnapshot;
}

}  // namespace ombrik
