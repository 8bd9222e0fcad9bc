#include "modes/difficulty/DefaultModeModeDifficultySettings.h"

#include <algorithm>

#include "common/config/Tables.h"
#include "framework/RemoteConfigService.h"
#include "modes/difficulty/WaveMultipliers.h"

namespace ombrik {

namespace {

Ref<ABDifficultyByLevel> Record() { return GetRemoteConfiguration<ABDifficultyByLevel>(); }

int Extrapolate(const std::vector<int>& table, const std::vector<int>& replacement, int level, int step) {
    const auto& values = replacement.empty() ? table : replacement;
    if (values.empty()) return 0;
    return EntryAt(values, level) + std::max(0, level - static_cast<int>(values.size()) + 1) * step;
}

}  // namespace

double DefaultModeModeDifficultySettings::PowerThreshold() const { return Record()->PowerThreshold; }

int DefaultModeModeDifficultySettings::GetEnemySpawnModifier(int level, int wave) const {
    const auto record = Record();
    const auto& modifiers = record->GetEnemySpawnModifier();
    const auto after = std::ranges::upper_bound(modifiers, level, {}, &EnemySpawnModifier::StartLevel);
    if (after == modifiers.begin()) return 0;
    const auto& modifier = after[-1];
    return wave < modifier.StartWave ? 0 : EntryAt(modifier.ModifiersByWave, wave);
}

int DefaultModeModeDifficultySettings::GetRequiredPlayerPower(int level) const {
    return Extrapolate(Record()->RequiredPlayerPower, Record()->RequiredPlayerPowerFromJson(), level, 30);
}

double DefaultModeModeDifficultySettings::GetFightPowerMultiplier(int level, int fightIndex) const {
    return EntryAt(GetLevelWavesMultipliers(level), fightIndex);
}

std::vector<float> DefaultModeModeDifficultySettings::GetLevelWavesMultipliers(int level) const {
    return WaveMultipliersOf(*Record(), level);
}

std::optional<std::vector<float>> DefaultModeModeDifficultySettings::TryGetLevelSpecificWavesMultipliers(
    int level) const {
    return SpecificWaveMultipliersOf(*Record(), level);
}

double DefaultModeModeDifficultySettings::GetMinimumGearPower(int level) const {
    return Extrapolate(Record()->MinimumGearPower, Record()->MinimumGearPowerFromJson(), level, 2);
}

double DefaultModeModeDifficultySettings::GetMaximumGearPower(int level) const {
    return Extrapolate(Record()->MaximumGearPower, Record()->MaximumGearPowerFromJson(), level, 2);
}

}  // namespace ombrik
