/*
 * Computes the delays, enemy power and enemy counts of sub-waves from configured lists. Delays and
 * power increments repeat from the start when their list runs out, while counts stay at the last
 * entry.
 */
#include "run/generation/FightRules.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "run/generation/ScriptableDifficultyProfile.h"

namespace ombrik {

float FightSpawningComponent::GetDelayBetweenWaves(int wave) const {
    const auto& delays = _spawnDelayRangeBetweenWaves;
    // Without a list even the initial delay is ignored.
    if (delays.empty()) return DELAY_BETWEEN_UNITS_DEFAULT;
    return wave == 0 ? _initialDelayBetweenWaves : delays[static_cast<std::size_t>(wave) % delays.size()];
}

float FightSpawningComponent::GetDelayBetweenUnits() const {
    return Random::Shared().Float(_delayBetweenUnits.X, _delayBetweenUnits.Y);
}

float FightEnemyPowerComponent::GetPowerEvolution(int wave) const {
    const auto& increments = _enemyPowerPerWaveIncrement;
    float multiplier = _initialEnemyPowerPerWaveMultiplier;
    for (int before = 0; before < wave && !increments.empty(); ++before)
        multiplier += increments[static_cast<std::size_t>(before) % increments.size()];
    return multiplier;
}

int EnemiesWaveSpawnComponent::GetNumberOfEnemies(int wave) const {
    const auto& increments = _numberOfEnemiesPerWaveIncrement;
    if (increments.empty())
        return std::min(_initialNumberOfEnemiesPerWave, ScriptableDifficultyProfile::MostEnemies);
    // Increments are offsets from the initial number and don't add up: 5 with 0, 2, 4 gives 9 from
    // wave 2 on.
    const int last = static_cast<int>(increments.size()) - 1;
    const int number =
        _initialNumberOfEnemiesPerWave + increments[static_cast<std::size_t>(std::clamp(wave, 0, last))];
    if (number == 0) {
        Log::Error(Format("Spawn should not be 0 -> ini num of e = {0}; wave index = {1};",
                          _initialNumberOfEnemiesPerWave, wave));
    }
    return std::clamp(number, 1, ScriptableDifficultyProfile::MostEnemies);
}

}  // namespace ombrik
