/*
 * Puts a view of each reward into a container, locked or not as the caller says, and releases the
 * views on closing.
 */
#include "lobby/rewards/BigChestRewardPopup.h"

#include "items/views/RewardView.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BigChestRewardPopup, _container, _rewardViewSize)

void BigChestRewardPopup::AnimateRewards(const std::vector<IReward>& rewards, bool isLocked) {
    for (const IReward& reward : rewards)
        _rewardViewHandles.Add(reward, _container, _rewardViewSize)->SetLocked(isLocked);
}

}  // namespace ombrik
