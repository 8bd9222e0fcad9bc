/*
 * Turns the JSON text of the remote config into deals by day and reports entries that make no
 * sense. Faults are only logged: the entry stays in Deals, so code that reads Deals can still meet
 * it.
 */
#include "commerce/deals/DailyDealsRemoteConfig.h"

#include "common/config/JsonText.h"
#include "common/config/Nonsense.h"
#include "common/names/ItemNames.h"
#include "platform/data/Format.h"

namespace ombrik {

DESCRIBE(DailyDealReward, (Type, "type"), (Amount, "amount"), (Rarity, "rarity"))
DESCRIBE(DailyDealPack, (Id, "id"), (Rewards, "rewards"))
DESCRIBE(DailyDealsRemoteConfig, (Enabled, "enabled"), (JsonConfig, "jsonConfig"))

namespace {

// Returns the first fault found, or an empty text if there is none. A missing rarity is fine; a
// given one must be from 0 to 4.
std::string FaultOf(const DailyDealReward& reward) {
    constexpr int rarities = 5;
    if (!EnumFromName<ItemNames>(reward.Type, true)) return "there is no item " + reward.Type;
    if (reward.Amount < 1) return Format("{0} {1} can't be sold", reward.Amount, reward.Type);
    if (reward.Rarity && (*reward.Rarity < 0 || *reward.Rarity >= rarities))
        return Format("there is no rarity {0}", *reward.Rarity);
    return {};
}

}  // namespace

void DailyDealsRemoteConfig::OnRead() {
    // Deals has to be filled from the text before the loop can check it.
    ReadJsonText(*this, JsonConfig, Deals, "deals");
    std::vector<std::string> days;
    for (const auto& [day, packs] : Deals) {
        days.push_back(day);
        for (const DailyDealPack& pack : packs) {
            for (const DailyDealReward& reward : pack.Rewards)
                if (const auto fault = FaultOf(reward); !fault.empty())
                    LogNonsense(*this, Format("{0}.{1}", day, pack.Id), fault);
        }
    }
    CheckDays(*this, "deals", days);
}

}  // namespace ombrik
