#include "items/rewards/UsefulReward.h"

#include <algorithm>

#include "common/names/ItemNamesHelper.h"
#include "items/currencies/CurrencyService.h"
#include "platform/data/Numbers.h"

namespace ombrik {

PendingReward ToUseful(PendingReward reward) {
    if (GetWallet()->HasUse(reward.Id)) return reward;
    const double gems = ItemNamesHelper::IsDummy(reward.Id)  ? 20
                        : reward.Id == ItemNames::RankToken  ? 4
                        : reward.Id == ItemNames::GreenCoins ? 0.1
                                                             : 1;
    reward.Id = ItemNames::Diamonds;
    reward.Amount = std::max(Round(reward.Amount * gems), 1.0);
    return reward;
}

std::pair<ItemNames, int> PayOf(ItemNames id, int amount) {
    if (amount <= 0 || GetWallet()->HasUse(id)) return {id, amount};
    constexpr int coinsForGem = 1000;
    if (id == ItemNames::GreenCoins) return {ItemNames::Diamonds, std::max(amount / coinsForGem, 1)};
    const PendingReward useful = ToUseful({id, static_cast<double>(amount)});
    return {useful.Id, ToInt(useful.Amount)};
}

}  // namespace ombrik
