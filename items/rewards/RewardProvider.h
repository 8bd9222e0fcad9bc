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

    // At the end of a run. The rewards wait until the player is back in the lobby.
    void GivePendingLevelReward(int level, bool isWin, TransactionLocation location) const;
    // For the waves of a run: all (1), or those before the current one.
    void GrantBattlePassXP(const WaveService& waves, float fightPercent) const;
    std::vector<std::shared_ptr<ItemDrop>> GetLevelPossibleDrops(int level) const;
    std::vector<std::shared_ptr<ItemDrop>> GetChapterDropInfos(int chapter) const;
    std::vector<RewardData> ClaimChapterRewards(int chapter, TransactionLocation location) const;
    std::vector<RewardAmountPair> GetEliteRewards() const;
    static int GetFreebiesAmount(ItemNames id, int defaultAmount);

private:
    std::vector<const ALevelReward*> _winLevelRewards;
    std::vector<const ALevelReward*> _loseLevelRewards;
    std::vector<const AChapterReward*> _chapterRewards;
};

}  // namespace ombrik
