/*
 * Turns the fights of a run into battle pass experience. Plain waves give a base amount, while
 * structures, bosses and the final wave give multiples of it, each rounded before it is added.
 */
#include "run/bookkeeping/BattlePassXPCalculator.h"

#include <algorithm>

#include "common/config/MainBattlePassRemoteConfig.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Numbers.h"
#include "run/generation/FightDetail.h"

namespace ombrik {

namespace {

int WaveXP(float multiplier, const MainBattlePassRemoteConfig& config) {
    return RoundToInt(multiplier * static_cast<float>(config.BaseWaveXP));
}

}  // namespace

int BattlePassXPCalculator::GetWaveXP(const FightDetail& fight, const MainBattlePassRemoteConfig& config) {
    if (!fight.HasStructure()) return config.BaseWaveXP;
    if (fight.HasBoss()) return WaveXP(config.MiniBossMultiplier, config);
    // An endless fight with a structure but no boss gives just the base amount.
    return fight.IsEndless ? config.BaseWaveXP : WaveXP(config.StructureMultiplier, config);
}

int BattlePassXPCalculator::ComputeXP(const Fights& fights, int currentWaveIndex, float fightPercent,
                                      const MainBattlePassRemoteConfig& config) {
    const int count = static_cast<int>(fights.size());
    // The wave in which a run ended doesn't count: index 3 of 10 pays for waves 0 to 2. The final
    // multiplier therefore needs a won run or an index past the end.
    const int reached = fightPercent >= 1 ? count : std::min(currentWaveIndex, count);
    int total = 0;
    for (int i = 0; i < reached; ++i)
        total += i + 1 == count ? WaveXP(config.FinalWaveMultiplier, config) : GetWaveXP(*fights[i], config);
    return total;
}

}  // namespace ombrik
