#include "items/rewards/GiftRewards.h"

#include "common/config/Tables.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BlueCoinsDailyChestRewards, Values)
DESCRIBE(GreenCoinsDailyChestRewards, Values)
DESCRIBE(GemsEliteEnnemiesRewards, Value)
DESCRIBE(MysteryTokenEliteEnnemiesRewards, Value)
DESCRIBE(GemsFreebies, Value)
DESCRIBE(BlueCoinsFreebies, Value)
DESCRIBE(GreenCoinsFreebies, Value)

int BlueCoinsDailyChestRewards::GetAmount(int level) const { return EntryAt(Values, level); }
int GreenCoinsDailyChestRewards::GetAmount(int level) const { return EntryAt(Values, level); }

}  // namespace ombrik
