#pragma once

#include "battlefield/stage/IRun.h"
#include "common/names/ItemId.h"

namespace ombrik {

class GearController;

int CoinPayoutOf(ItemNames gear);  // by its balancing
// The coins fly from the gear to the purse of the run.
void PayCoins(const GearController& gear, int amount, ItemNames item, CoinSource source);

}  // namespace ombrik
