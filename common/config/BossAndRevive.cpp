/*
 * Lists the members through which the boss, revive and tower healing records are described; their
 * defaults and the one rule on levels stay with the classes.
 */
#include "common/config/BossAndRevive.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BossLevelConfigurationData, BossesJson, MaxTicketCapping, FreeTicketIntervalHours,
         FreeTicketIntervalMinutes, FreeTicketIntervalSeconds, InitialAmountOfTickets, MaxHardModeLevel)
DESCRIBE(ReviveImprovementsConfig, AlwaysShowRevive, IgnoreChapterLevelGate, IgnoreIAPShopDisplayGate,
         ShowShopWhenNotEnoughGems, SmallPackMinGems, LargePackMinGems)
DESCRIBE(SiegeTowerHealConfig, Enabled, HealthThresholdPercent, MaxRvHeals, MaxDiamondHeals, BaseDiamondCost,
         DiamondCostIncrement, DiamondCostCap, InvulnerabilityDurationSeconds, MinLevel)

}  // namespace ombrik
