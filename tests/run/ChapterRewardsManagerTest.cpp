/*
 * Checks what finished chapters pay out, and that a feature is unlocked once. IncrementRewards
 * makes a chapter pending, GetPendingChapterRewards works out the sum from the save, the locks and
 * the campaign, and OnRewardsPaidOut turns pending chapters into claimed ones. The order matters,
 * as chapters already claimed influence what the next one gives.
 */
#include "run/bookkeeping/ChapterRewardsManager.h"

#include "framework/RemoteConfigService.h"
#include "persistence/WorldMetaLockService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class ChapterRewardsManagerTest : public GameTest {
protected:
    Ref<ChapterRewardsManager> manager = ChapterRewardsManager::Instance();
    Ref<ChapterSave> save = GetData<ChapterSave>();
    Ref<WorldMetaLockService> locks = BaseGameContext::Get<WorldMetaLockService>();
};

TEST_F(ChapterRewardsManagerTest, TellsWhatThePendingChaptersGive) {
    EXPECT_FALSE(manager->GetPendingChapterRewards());
    manager->IncrementRewards();
    manager->IncrementRewards();
    // A reward is pending but without chests, as these wait for custom gears to be unlocked. The
    // same two chapters give 3 chests once they are.
    EXPECT_EQ(manager->GetPendingChapterRewards()->NumberChests, 0);
    locks->Unlock(WorldMetaLockService::CUSTOM_GEARS_KEY);
    const auto reward = manager->GetPendingChapterRewards();
    EXPECT_EQ(reward->NumberChests, 3);
    EXPECT_EQ(reward->NumberGems, 20);
    EXPECT_EQ(reward->TotalXP, 10);

    manager->OnRewardsPaidOut();
    EXPECT_FALSE(manager->GetPendingChapterRewards());
    EXPECT_EQ(save->ChapterRewardsClaimed, 2);
    manager->IncrementRewards();
    EXPECT_EQ(manager->GetPendingChapterRewards()->NumberChests, 1);
    manager->OnRewardsPaidOut();
    // This counts chapters that gave chests, not the chests: 3 + 1 = 4 were handed out, but for
    // three chapters.
    EXPECT_EQ(save->ChapterRewardsChestsClaimed, 3);
}

TEST_F(ChapterRewardsManagerTest, LaterChaptersGiveGemsForTheirLevels) {
    GetRemoteConfiguration<ABTestingChapterRewardsConfig>()->gemsPerLevelAfterChapterDrops = 2;
    save->ChapterRewardsPending = 1;
    save->ChapterRewardsClaimed = 3;
    save->Save();
    const auto campaign = CurrentChaptersProgression();
    // Empties the shared campaign and keeps its chapters for the last line, which must put them
    // back for other tests. Without chapters there are no levels to pay for.
    const std::vector<Ref<ChapterSettings>> chapters = std::exchange(campaign->Chapters, {});
    EXPECT_EQ(manager->GetPendingChapterRewards()->NumberGems, 0);
    const auto chapter = Assets::Create<ChapterSettings>();
    campaign->Chapters = {chapter};
    // At 2 gems a level the sum goes to the nearest multiple of five: 12 levels make 24 and give
    // 25, 11 make 22 and give 20, and 10 give exactly 20.
    for (const auto& [levels, gems] : {std::pair(12, 25), std::pair(11, 20), std::pair(10, 20)}) {
        chapter->Levels.resize(levels);
        EXPECT_EQ(manager->GetPendingChapterRewards()->NumberGems, gems) << levels;
    }
    campaign->Chapters = chapters;
}

TEST_F(ChapterRewardsManagerTest, AFeatureOpensOnce) {
    int opened = 0;
    // Adds up the reported levels, so a second report for the same feature would show as 24
    // instead of 12.
    locks->OnItemUnlocked.Add([&](const UnlockDetail& detail) { opened += detail.UnlockLevel; });
    GetData<GameParams>()->AnalyticsTracking = 12;
    for (int i = 0; i < 2; ++i) locks->Unlock(WorldMetaLockService::RANK_OFFERS);
    EXPECT_EQ(opened, 12);
    EXPECT_TRUE(locks->IsUnlocked("RankOffers"));
    EXPECT_FALSE(locks->IsUnlocked(""));
}

}  // namespace
}  // namespace ombrik
