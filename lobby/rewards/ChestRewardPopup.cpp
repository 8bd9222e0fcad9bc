/*
 * On opening, fills a container with the drops of a chapter, chosen by the count of chapter
 * rewards claimed so far, followed by copies of the views for features that the next chapter
 * brings. Both kinds share one set of handles, which is released on closing.
 */
#include "lobby/rewards/ChestRewardPopup.h"

#include "items/balancing/DataProvider.h"
#include "items/rewards/RewardProvider.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(ChestRewardPopup, _container, _rewardViewSize)

void ChestRewardPopup::OnOpen() {
    AnimateRewards();
    AdditionalRewardsDisplay();
}

void ChestRewardPopup::AnimateRewards() {
    const int chapter = GetData<ChapterSave>()->ChapterRewardsClaimed;
    for (const auto& drop : GetDataProvider()->Rewards().GetChapterDropInfos(chapter))
        _rewardViewHandles.Add(*drop, _container, _rewardViewSize);
}

// Shows what the first level of the next chapter unlocks.
void ChestRewardPopup::AdditionalRewardsDisplay() {
    const auto mode = CurrentMode();
    // Progression level minus chapter level is where this chapter starts. With level 12 overall,
    // level 2 in the chapter and 5 levels in total, that is 10, and the next chapter starts at 15.
    const int next = mode->GetTotalLevels() + mode->GetProgressionLevel() - mode->GetChapterLevel();
    for (const auto& view : GetFeatureUnlockerService()->GetUnlockedFeatureViewTemplatesAtLevel(next))
        _rewardViewHandles.AddCopy(view, _container, _rewardViewSize);
}

}  // namespace ombrik
