#pragma once

#include <optional>
#include <vector>

#include "common/utility/Singleton.h"

namespace ombrik {

struct RewardData;

// Counts the finished chapters whose rewards wait to be paid out, and tells what they come to.
class ChapterRewardsManager : public Singleton<ChapterRewardsManager> {
    DESCRIBED_CLASS(ChapterRewardsManager, Singleton<ChapterRewardsManager>)

public:
    struct ChapterReward {
        int NumberChests;
        int NumberGems;
        int TotalXP;
    };
    // Nothing while none wait, or without chapter rewards.
    std::optional<ChapterReward> GetPendingChapterRewards() const;

    void IncrementRewards();
    void OnRewardsPaidOut();
    // Gives the player what waits.
    std::vector<RewardData> PayOut();

    // Asks the remote configuration whether there are chapter rewards, as it does by itself when it is created.
    void ChapterRewardsInitializationFinished();
    bool IsActive() const { return _isActive; }

    void OnCreated() override;

private:
    static int GemsOfChapter(int chapter);

    bool _isActive = false;
};

}  // namespace ombrik
