#pragma once

#include <string>

#include "commerce/chains/ChainedOfferSave.h"
#include "items/rewards/Rewards.h"
#include "platform/data/DateTime.h"

namespace ombrik {

// What the player owns, as Holdings. Includes what he is still owed: pending rewards, rewards of the tower
// and of bought packs, and everything that the store has charged, even if the game doesn't know yet.
std::string PossessionsNow();

// What is in the account's records: all devices of the player have it. Without what only this one keeps, such as quests, and
// without what he is still owed by the store, but with the names of the last purchases there.
std::string PossessionsOfAccount();

// What the player gets for this product of the store.
std::string GoodsOf(const std::string& productId);
std::string GoodsOf(const std::vector<RewardAmountPair>& picks);
std::string GoodsOf(const std::string& chainKey, const ChainStep& step);

// The times of the player's clocks after `ahead`, for a Ledger.
std::string ClocksNow(TimeSpan ahead = {});

// What the player owns in the separate purse of the package for live offers.
std::string PossessionsInPackage();

}  // namespace ombrik
