/*
 * Keeps count of chapter rewards that are due, previews them and grants them. IncrementRewards
 * adds one to the pending count in the save, GetPendingChapterRewards computes what to show for
 * it, and PayOut claims the rewards chapter by chapter and then settles the counters through
 * OnRewardsPaidOut.
 */
#include "run/bookkeeping/ChapterRewardsManager.h"

#include "common/utility/MiscUtility.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/balancing/DataProvider.h"
#include "items/rewards/RewardProvider.h"
#include "persistence/WorldMetaLockService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"

namespace ombrik {

DESCRIBE(ABTestingChapterRewardsConfig, chapterRewardsActive, gemsPerChapter, gemsPerLevelAfterChapterDrops)
DESCRIBE(ChapterRewardsManager)

void ChapterRewardsManager::OnCreated() {
    Singleton::OnCreated();
    // A duplicate stops here, so only the real instance outlives its scene.
    if (!IsInstance()) return;
    Owner()->SurviveSceneChanges();
    ChapterRewardsInitializationFinished();
}

void ChapterRewardsManager::ChapterRewardsInitializationFinished() {
    // The answer is cached, so a configuration that arrives later has no effect until this is
    // called again.
    _isActive = GetRemoteConfiguration<ABTestingChapterRewardsConfig>()->chapterRewardsActive;
}

void ChapterRewardsManager::IncrementRewards() {
    const auto save = GetData<ChapterSave>();
    ++save->ChapterRewardsPending;
    save->Save();
}

void ChapterRewardsManager::OnRewardsPaidOut() {
    const auto save = GetData<ChapterSave>();
    save->OnRewardsClaimed();
    save->ChapterRewardsChestsClaimed += save->ChapterRewardsChestsClaimed == 0 ? 2 : 1;
    save->Save();
}

std::vector<RewardData> ChapterRewardsManager::PayOut() {
    const auto save = GetData<ChapterSave>();
    std::vector<RewardData> rewards;
    for (int i = 0; i < save->ChapterRewardsPending; ++i) {
        // Pending chapters follow those already claimed: with 4 claimed and 2 pending, chapters 4
        // and 5 are paid.
        const auto given = GetDataProvider()->Rewards().ClaimChapterRewards(
            save->ChapterRewardsClaimed + i, TransactionLocation::ChapterReward);
        rewards.insert(rewards.end(), given.begin(), given.end());
    }
    // Comes after the loop, which numbers its chapters by the saved counters.
    OnRewardsPaidOut();
    return rewards;
}

std::optional<ChapterRewardsManager::ChapterReward> ChapterRewardsManager::GetPendingChapterRewards() const {
    const auto save = GetData<ChapterSave>();
    if (!_isActive || !save || save->ChapterRewardsPending <= 0) return std::nullopt;

    ChapterReward reward{.NumberChests = 0, .NumberGems = 0, .TotalXP = 10};
    const auto locks = BaseGameContext::Get<WorldMetaLockService>();
    // The very first payout promises one chest more: 2 pending chapters show 3 chests then, and 2
    // later on. While custom gears are locked, the number stays 0.
    if (locks->IsUnlocked(WorldMetaLockService::CUSTOM_GEARS_KEY))
        reward.NumberChests = save->ChapterRewardsPending + (save->ChapterRewardsChestsClaimed == 0 ? 1 : 0);
    for (int i = 0; i < save->ChapterRewardsPending; ++i)
        reward.NumberGems += GemsOfChapter(save->ChapterRewardsClaimed + i);
    return reward;
}

int ChapterRewardsManager::GemsOfChapter(int chapter) {
    const auto config = GetRemoteConfiguration<ABTestingChapterRewardsConfig>();
    if (MiscUtility::IsInRangeOf(chapter, config->gemsPerChapter)) return config->gemsPerChapter[chapter];
    const auto campaign = CurrentChaptersProgression();
    // No gems without a campaign. The test also keeps the modulo below from dividing by zero.
    if (!campaign || campaign->TotalChapters() == 0) return 0;
    // Chapters beyond the campaign start over: in a campaign of 10, chapter 12 is paid by the
    // levels of chapter 2. With 1 gem per level, 12 levels round to 10 gems and 13 to 15.
    const int levels = campaign->Chapters[chapter % campaign->TotalChapters()]->LevelCount();
    return MiscUtility::RoundToNearest(levels * config->gemsPerLevelAfterChapterDrops, 5,
                                       MiscUtility::RoundingType::Round);
}

}  // namespace ombrik
