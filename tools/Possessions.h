#pragma once

#include <string>

#include "commerce/chains/ChainedOfferSave.h"
#include "items/rewards/Rewards.h"
#include "platform/data/DateTime.h"

namespace ombrik {

// What the player owns, as Holdings. What he was promised counts: pay that waits for him, what the tower and bought packs still
// owe, and all that the store has taken money for, whether it has told the game or not.
std::string PossessionsNow();

// What he will own besides, once the store has sold him that.
std::string GoodsOf(const std::string& productId);
std::string GoodsOf(const std::vector<RewardAmountPair>& picks);
std::string GoodsOf(const std::string& chainKey, const ChainStep& step);

// What his clocks will say then, for a Ledger.
std::string ClocksNow(TimeSpan ahead = {});

// What he owns in the purse of the live package.
std::string PossessionsInPackage();

}  // namespace ombrik
