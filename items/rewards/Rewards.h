#pragma once

#include <functional>
#include <string>

#include "items/Item.h"
#include "items/rewards/TransactionLocation.h"

namespace ombrik {

// An item and how much of it: what every kind of reward converts to.
struct IReward {
    ItemNames Item{};
    double Amount = 0;
    RewardOptionList Options;
    Ref<ItemSO> Reward;  // if set, it is granted; otherwise the definition of Item
};

// What was granted.
struct RewardData {
    std::shared_ptr<ombrik::Item> Item;
    double Amount = 0;
    RewardOptionList Options;

    operator IReward() const { return {Item->Id(), Amount, Options, {}}; }
};
using RegisterRewardData = std::function<void(RewardData)>;

// A reward as content writes it.
struct RewardAmountPair {
    DESCRIBED_RECORD(RewardAmountPair)
    Ref<ItemSO> Reward;
    double Amount = 0;
    RewardOptionList Options;

    operator IReward() const { return {Reward ? Reward->Id : NoItem, Amount, Options, Reward}; }
};

// A reward that was earned and waits to be granted.
struct PendingReward {
    DESCRIBED_RECORD(PendingReward)
    ItemNames Id{};
    double Amount = 0;
    int Location = 0;  // a TransactionLocation

    operator IReward() const { return {Id, Amount, {}, {}}; }
    bool operator==(const PendingReward&) const = default;
};

// Adds up the amounts of equal items, in the order in which they first appear.
std::vector<PendingReward> Merge(const std::vector<PendingReward>& rewards);

// The catalogue's definition of a reward's item.
Ref<ItemSO> GetItemSo(const IReward& reward);

}  // namespace ombrik
