#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// Where items were earned or spent. Analytics reports the names, pending rewards store the numbers.
DESCRIBED_ENUM(TransactionLocation, None = 0, LevelLosingRewards, LevelWinningRewards, RVMultiplyEarnings,
               Packs, TroopUpgrade, TroopUnlock, UpgradeSkills, IAPStore, ChapterReward, CompleteMissions,
               Blessings, MiniGearReward, PackWeak, InLevelIndividualGear, CustomGears, EliteEnemiesRewards,
               EnemyKill, AllPacks, Revive, Freebies, IAPGemsPack, PurchaseShopClaimAll, PurchaseShopBuyOne,
               MultiplyRewards, LiveOffer, BulkOffer, SpeedUpPopup = 31, StarterPackOffer, TroopPackOffer,
               Summon, UpgradesCards, RankUpCards, VersionConversion = 39, BlueCoinsPack, GreenCoinsPack,
               IAPRankUpOffers, DailyFreeSummon, RVSummon, SummonGears, GetMore, OfferPackPopup,
               IAPSummonOffers, IAPStarterPack, ConvertOption = 51, MysterySummon, SpecialSummon,
               LegendarySummon, BossRewards, PuzzleGear, SkillTreeStep, ChainedOffer, ABRevive = 60,
               ABPurchaseShop, ABClaimAll, GXPUncommon, GXPCommon, GXPRare, GXPEpic, GXPLegendary,
               DuplicateCards, BreakingCard, IAPTopUp, MigrationCompensation, ChestUpgrade, DailyChestOpen,
               DailyChestReset, BossMode, BossModeRestoreTickets, BossModeRevive, BossModeTicketPack,
               RvChestUpgradeChip, DailyDeals, CUSTOMIZABLE_OFFER_POPUP, TowerModeRewards,
               TowerModeRestoreTickets, TowerMode, TowerModeTicketPack, PerkReroll, TowerPerkPremium,
               TowerPerk, ChestProgression, RandomEnemy, BattlePassFreemium, BattlePassPremium,
               BattlePassPremiumBuyPass, BattlePassCollectRewards, TowerModeRevive, MainBattlePassXPGrant,
               MainBattlePassCollectRewards, MainShop, NotEnoughGemsSummon, NotEnoughCurrency, SiegeTowerHeal,
               PurchaseShopFourthSlot)

}  // namespace ombrik
