/*
 * Exchanges a reward of no use to the player for Diamonds, at the wallet's conversion or else a
 * fixed rate.
 */
#include "items/rewards/UsefulReward.h"

#include <algorithm>

#include "common/names/ItemNamesHelper.h"
#include "items/currencies/CurrencyService.h"
#include "platform/data/Numbers.h"

namespace ombrik {

namespace {

// Of what the shop doesn't sell for gems alone.
double GemsFor(ItemNames id) {
    if (ItemNamesHelper::IsDummy(id) || id == ItemNames::BossGem) return 20;
    return id == ItemNames::RankToken ? 4 : 1;
}

}  // namespace

PendingReward ToUseful(PendingReward reward, int level) {
    // Amounts of zero or less stop here, so the minimum of 1 below can't turn nothing into a gem.
    if (reward.Amount <= 0 || GetWallet()->HasUse(reward.Id)) return reward;
    const auto* coins = GetWallet()->GetConversion(ItemNames::Diamonds, reward.Id);
    // Has to come before Id changes, which it reads. Without a conversion, 3 RankToken give 3 * 4
    // = 12.
    const double gems =
        coins ? coins->GetAmountIn(level, reward.Amount) : Round(reward.Amount * GemsFor(reward.Id));
    reward.Id = ItemNames::Diamonds;
    reward.Amount = std::max(gems, 1.0);
    return reward;
}

}  // namespace ombrik
