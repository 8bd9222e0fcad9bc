#pragma once

#include <memory>
#include <vector>

#include "items/rewards/AReward.h"
#include "items/rewards/RewardSO.h"

namespace ombrik {

class WaveService;

// What levels and chapters give.
class RewardProvider {
public:
    void Load();  // from the remote configuration

    // Called at the end of a run. The player gets the rewards when he is back in the lobby.
    void GivePendingLevelReward(int level, bool isWin, TransactionLocation location) const;
    // For all waves of a run if `fightPercent` is 1, otherwise for those before the present one.
    void GrantBattlePassXP(const WaveService& waves, float fightPercent) const;
    std::vector<std::shared_ptr<ItemDrop>> GetLevelPossibleDrops(int level) const;
    std::vector<std::shared_ptr<ItemDrop>> GetChapterDropInfos(int chapter) const;
    std::vector<RewardData> ClaimChapterRewards(int chapter, TransactionLocation location) const;
    std::vector<RewardAmountPair> GetEliteRewards(int settledGems = 0) const;  // see DailyChestService
    static int GetFreebiesAmount(ItemNames id, int defaultAmount);

private:
    std::vector<const ALevelReward*> _winLevelRewards;
    std::vector<const ALevelReward*> _loseLevelRewards;
    std::vector<const AChapterReward*> _chapterRewards;
};

}  // namespace ombrik
