/*
 * Makes one drop for each reward that was set, in the same order, with the item looked up from the
 * reward; without rewards the list is empty.
 */
#include "modes/boss/BossChestMenuRewardView.h"

#include "items/ItemService.h"
#include "items/rewards/RewardSO.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BossChestMenuRewardView)

std::vector<std::shared_ptr<ItemDrop>> BossChestMenuRewardView::GetRewardViews() {
    std::vector<std::shared_ptr<ItemDrop>> drops;
    for (const IReward& reward : _rewards) {
        const auto drop = std::make_shared<SimpleDrop>();
        drop->Item = GetItemSo(reward);
        drop->Amount = reward.Amount;
        drop->Options = reward.Options;
        drops.push_back(drop);
    }
    return drops;
}

}  // namespace ombrik
