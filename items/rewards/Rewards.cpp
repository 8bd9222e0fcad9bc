/*
 * Lists the fields of the reward records for DESCRIBE, adds up pending rewards by item, and finds
 * definitions through the item service.
 */
#include "items/rewards/Rewards.h"

#include <algorithm>

#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(IRewardOption)
DESCRIBE(RarityOption, Rarity)
DESCRIBE(IconOption, Icon)
DESCRIBE(RankOption, Rank)
DESCRIBE(RewardAmountPair, Reward, Amount, Options)
DESCRIBE(PendingReward, Id, (Amount, "A"), (Location, "L"))

RewardOptionList RewardOptions::Rarity(int order) { return Rarity(GetItemService()->GetRarity(order)); }

std::vector<PendingReward> Merge(const std::vector<PendingReward>& rewards) {
    std::vector<PendingReward> merged;
    for (const PendingReward& reward : rewards) {
        const auto same = std::ranges::find(merged, reward.Id, &PendingReward::Id);
        // The first entry's Location is kept: 2 and 3 of one item become 5 in the first one's
        // place.
        if (same == merged.end())
            merged.push_back(reward);
        else
            same->Amount += reward.Amount;
    }
    return merged;
}

// Goes by Item alone, even when the reward carries a definition in Reward.
Ref<ItemSO> GetItemSo(const IReward& reward) { return GetItemService()->Get(reward.Item); }

}  // namespace ombrik
