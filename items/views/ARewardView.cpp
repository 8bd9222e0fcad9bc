/*
 * Fills the row with views of the rewards that derived classes supply.
 */
#include "items/views/ARewardView.h"

#include "items/rewards/RewardSO.h"
#include "items/views/RewardView.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ARewardView, _levelRewardContainer, _rewardViewsSize)

void ARewardView::InstantiateRewards() {
    // Released first, so that a repeated call replaces the row and doesn't lengthen it. Drops come
    // before the copies of templates.
    ReleaseRewardViews();
    for (const auto& drop : GetRewardViews())
        _rewardViewHandles.Add(*drop, _levelRewardContainer, _rewardViewsSize);
    for (const auto& view : GetAdditionalRewardViews())
        _rewardViewHandles.AddCopy(view, _levelRewardContainer, _rewardViewsSize);
}

}  // namespace ombrik
