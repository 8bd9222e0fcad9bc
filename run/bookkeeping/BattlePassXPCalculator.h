#pragma once

#include <memory>
#include <vector>

namespace ombrik {

class FightDetail;
class MainBattlePassRemoteConfig;

// Computes the experience that the fights of a run give for the battle pass.
class BattlePassXPCalculator {
public:
    using Fights = std::vector<std::shared_ptr<FightDetail>>;

    // For any fight but the last one.
    static int GetWaveXP(const FightDetail& fight, const MainBattlePassRemoteConfig& config);
    // For a run that was won (`fightPercent` is 1), or that ended in the wave with that index.
    static int ComputeXP(const Fights& fights, int currentWaveIndex, float fightPercent,
                         const MainBattlePassRemoteConfig& config);
    static int ComputeXPFromFightDetails(const Fights& fights, const MainBattlePassRemoteConfig& config) {
        return ComputeXP(fights, 0, 1, config);
    }
};

}  // namespace ombrik
