#include "commerce/deals/DailyDealsRemoteConfig.h"

#include "common/config/JsonText.h"

namespace ombrik {

DESCRIBE(DailyDealReward, (Type, "type"), (Amount, "amount"), (Rarity, "rarity"))
DESCRIBE(DailyDealPack, (Id, "id"), (Rewards, "rewards"))
DESCRIBE(DailyDealsRemoteConfig, (Enabled, "enabled"), (JsonConfig, "jsonConfig"))

void DailyDealsRemoteConfig::OnRead() { ReadJsonText(*this, JsonConfig, Deals, "deals"); }

}  // namespace ombrik
