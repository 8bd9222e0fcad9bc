/*
 * Adds up a run's battle pass experience wave by wave, each a rounded multiple of the configured
 * base. The final wave has a multiplier of its own, which overrides the one for structures.
 */
#include "progression/battlepass/BattlePassXPCalculator.h"

#include <algorithm>

#include "common/config/MissionsAndChests.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Numbers.h"
#include "run/generation/FightDetail.h"

namespace ombrik {

namespace {

// A boss structure keeps its multiplier in an endless fight too; other structures drop to 1 there.
float MultiplierOf(const FightDetail& fight, const MainBattlePassRemoteConfig& config) {
    if (!fight.HasStructure()) return 1;
    if (fight.Structure->GetEnemyCategory() == TroopCategory::Boss) return config.MiniBossMultiplier;
    return fight.IsEndless ? 1 : config.StructureMultiplier;
}

}  // namespace

int BattlePassXPCalculator::ComputeXP(const Fights& fights, int currentWaveIndex, float fightPercent,
                                      const MainBattlePassRemoteConfig& config) {
    const int count = static_cast<int>(fights.size());
    // Of 10 fights, a run that ended at index 3 counts 0 to 2.
    const int reached = fightPercent >= 1 ? count : std::min(currentWaveIndex, count);
    int total = 0;
    for (int i = 0; i < reached; ++i) {
        const float multiplier =
            i + 1 == count ? config.FinalWaveMultiplier : MultiplierOf(*fights[i], config);
        // Rounded per wave: three of 1.25 times 5 give 18, not 19.
        total += RoundToInt(multiplier * static_cast<float>(config.BaseWaveXP));
    }
    return total;
}

}  // namespace ombrik
