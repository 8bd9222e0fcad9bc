#pragma once

#include <optional>
#include <vector>

#include "common/IRemoteConfig.h"
#include "common/utility/Singleton.h"

namespace ombrik {

struct RewardData;

class ABTestingChapterRewardsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingChapterRewardsConfig, IRemoteConfig)

public:
    bool chapterRewardsActive = true;
    std::vector<int> gemsPerChapter = {10, 10, 10};
    int gemsPerLevelAfterChapterDrops = 1;
};

// Counts the finished chapters whose rewards haven't been granted, and computes these rewards.
class ChapterRewardsManager : public Singleton<ChapterRewardsManager> {
    DESCRIBED_CLASS(ChapterRewardsManager, Singleton<ChapterRewardsManager>)

public:
    struct ChapterReward {
        int NumberChests;
        int NumberGems;
        int TotalXP;
    };
    // Empty if there are none, or if chapters have no rewards.
    std::optional<ChapterReward> GetPendingChapterRewards() const;

    void IncrementRewards();
    void OnRewardsPaidOut();
    // Grants the pending rewards.
    std::vector<RewardData> PayOut();

    // Reads from the remote configuration whether chapters have rewards. Also done when it is created.
    void ChapterRewardsInitializationFinished();
    bool IsActive() const { return _isActive; }

    void OnCreated() override;

private:
    static int GemsOfChapter(int chapter);

    bool _isActive = false;
};

}  // namespace ombrik
