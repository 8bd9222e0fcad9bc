/*
 * Answers difficulty questions for boss runs from the remote boss table. Required power and the
 * gear power bounds follow the mode's current mission or progression, so their level argument is
 * ignored. The wave multipliers do depend on the level passed in, and a level's own list takes
 * precedence over the general one.
 */
#include "modes/boss/BossModeDifficultySettings.h"

#include "common/config/Tables.h"
#include "framework/RemoteConfigService.h"
#include "modes/boss/BossMode.h"
#include "modes/boss/BossModeService.h"
#include "modes/difficulty/WaveMultipliers.h"

namespace ombrik {

namespace {

Ref<BossModeDifficultyByLevel> Record() { return GetRemoteConfiguration<BossModeDifficultyByLevel>(); }

}  // namespace

int BossModeDifficultySettings::GetRequiredPlayerPower(int) const {
    return GetRequiredPlayerPower(_mode.CurrentMission());
}

int BossModeDifficultySettings::GetRequiredPlayerPower(const BossMissionSO& mission) const {
    return GetBossModeService()->GetRequiredPlayerPower(mission);
}

double BossModeDifficultySettings::GetFightPowerMultiplier(int level, int fightIndex) const {
    return EntryAt(GetLevelWavesMultipliers(level), fightIndex);
}

std::vector<float> BossModeDifficultySettings::GetLevelWavesMultipliers(int level) const {
    // value_or evaluates its argument first, so the general list is worked out even when the level
    // has its own.
    return TryGetLevelSpecificWavesMultipliers(level).value_or(WaveMultipliersOf(*Record(), level));
}

std::optional<std::vector<float>> BossModeDifficultySettings::TryGetLevelSpecificWavesMultipliers(
    int level) const {
    return SpecificWaveMultipliersOf(*Record(), level);
}

double BossModeDifficultySettings::GetMinimumGearPower(int) const {
    return EntryAt(Record()->MinimumGearPower, _mode.GetProgressionLevel());
}

double BossModeDifficultySettings::GetMaximumGearPower(int) const {
    return EntryAt(Record()->MaximumGearPower, _mode.GetProgressionLevel());
}

}  // namespace ombrik
