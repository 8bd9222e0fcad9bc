/*
 * Registers the fields of the boss and revive settings by name and answers two lookups, the price
 * of a revive and the item that comes with it.
 */
#include "run/config/BossAndRevive.h"

#include "common/config/Tables.h"
#include "common/names/ItemNames.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BossLevelConfigurationData, BossesJson, MaxTicketCapping, FreeTicketIntervalHours,
         FreeTicketIntervalMinutes, FreeTicketIntervalSeconds, InitialAmountOfTickets, MaxHardModeLevel)
DESCRIBE(BossTicketShopConfig, TicketPrices, TicketsTransactions, TicketsAvailableToday)
DESCRIBE(ABTesting_BossModeImprovement, NewBossBehaviours, NewBossTicketSystem, NewBossReviveSystem,
         NewBossUI)
DESCRIBE(BossModeReviveConfig, ReviveOption, HasLimitedRevive, FirstReviveIsRVThenGems, ReviveGemsCosts,
         IsRevivingGiveGearsOrGold, ExtraGold, ExtraProductionGearName)
DESCRIBE(ReviveImprovementsConfig, AlwaysShowRevive, IgnoreChapterLevelGate, IgnoreIAPShopDisplayGate,
         ShowShopWhenNotEnoughGems, SmallPackMinGems, LargePackMinGems)

std::optional<int> BossModeReviveConfig::TryGetRevivePrice(int deathCount) const {
    // The whole price list and the number of deaths go to RevivePriceOf, which picks the price;
    // the other revive switches of this class play no part here.
    return RevivePriceOf(ReviveGemsCosts, deathCount);
}

// The item is configured as text and turned into the enum at each call, so a changed name counts
// from the next call.
std::optional<ItemNames> BossModeReviveConfig::TryGetExtraItemName() const {
    return EnumFromName<ItemNames>(ExtraProductionGearName);
}

}  // namespace ombrik
