#pragma once

#include <memory>
#include <vector>

namespace ombrik {

class FightDetail;
class MainBattlePassRemoteConfig;

// What the fights of a run are worth for the battle pass.
class BattlePassXPCalculator {
public:
    using Fights = std::vector<std::shared_ptr<FightDetail>>;

    // Of one that isn't the last.
    static int GetWaveXP(const FightDetail& fight, const MainBattlePassRemoteConfig& config);
    // Of a run that was won (1) or that ended in the wave with that index.
    static int ComputeXP(const Fights& fights, int currentWaveIndex, float fightPercent,
                         const MainBattlePassRemoteConfig& config);
    static int ComputeXPFromFightDetails(const Fights& fights, const MainBattlePassRemoteConfig& config) {
        return ComputeXP(fights, 0, 1, config);
    }
};

}  // namespace ombrik
