#pragma once

#include "common/names/ItemId.h"

namespace ombrik {

// Everything that can be owned, spent or granted. Saves store the numbers, the purse and content the names: a name
// never changes its number.
DESCRIBED_ENUM(
    ItemNames, UNDEFINED = -1, BlueCoins, GreenCoins, Diamonds, FreeChest, PaidChest, MiniGear, SkipTicket,
    GoldCoins, GearAnubis = 9, GearAsteroid = 11, GearBeamBot, GearBeeGrenade, GearBoomerang = 15, GearBrain,
    GearBreakable, GearCactus, GearCannon, GearCaveman = 21, GearCoin, GearDeathKnight = 29,
    GearDefaultSpinner, GearFire = 34, GearFlamingArrow, GearFlyingAxe, GearChompy, GearFrost,
    GearGrenade = 40, GearHaunchOfMeat = 42, GearHeavy, GearKnife = 46, GearFirefly = 48, GearMining,
    GearMinotaur, GearMissile, GearMrD = 53, GearMultiplierFour, GearMultiplierOne, GearMultiplierThree,
    GearMultiplierTwo, GearMummy, GearNecro = 60, GearNegativeOne, GearPoison = 65, GearProductionFour = 67,
    GearProductionOne, GearProductionThree, GearProductionTwo, GearRock = 72, GearRollingRock, GearSamurai,
    GearSavageBite, GearScythe, GearShotgun = 78, GearShuriken = 80, GearSnake,
    GearSpecialIncomeControlller = 83, GearSpeedup, GearStar, GearStone, GearSunflower, GearSword = 92,
    GearTargeting, GearTheClaw, GearThorHammer = 96, GearTNT, GearTorch, GearTribe, GearUZI = 102, GearViking,
    GearVolcano, GearWaterExplosion, GearZapper = 108, GearZombieBrute, GearBoneArcher = 112, GearFlubber,
    GearHatred, GearEmber, GearFireDropper, GearVulcan, GearCaveBat, GearRex, GearFlyingDemon, GearIceGolem,
    GearInfectedRat, GearMohawkBat = 125, GearMossQueen, GearNecromancerSpawn, GearPossessedRat,
    GearRobotBossThree = 130, GearRobotBossTwo, GearRobotBossMelee, GearRobotBossRanged, GearStructure = 137,
    GearTutorialCaveman = 139, GearWolfOne, GearWorm, GearWhisper, GearCthulhu, GearForestGolem, GearValkyrie,
    GearFrostQueen, RankToken, MysterySummonToken, GearShade, GearSharkbite, GearTowerOfSkulls,
    GearJetpackMercenary, GearMechaFairy, GearSnowBunny, GearWolfBoss, GearRatKing = 160, GearRatSpawn,
    GearDummyEvilCorp = 164, GearDummyInfernals, GearDummyPrimals, GearDummySavages, GearDummyUndead,
    GearDummy, SpecialSummonToken, LegendarySummonToken, GearEpicRandom, GearLegendaryRandom, Gxp,
    GxpCardCommon, GxpCardUncommon, GxpCardRare, GxpCardEpic, GxpCardLegendary, ChestWood, ChestSteel,
    ChestBronze, ChestSilver, ChestGold, BossGem, BossModeTicket, GearSkeletonSpawn, GearSkeletonTankSpawn,
    GearDraculaBoss, FrankensteinBoss, GearDraculaBat, GearIceWall, GearDummyUncommon, GearDummyRare,
    GearDummyEpic, GearDummyLegendary, GearRandomDummyCommon, GearRandomDummyUncommon, GearRandomDummyRare,
    GearRandomDummyEpic, GearRandomDummyLegendary, GearEvilCorpDummyUncommon, GearEvilCorpDummyRare,
    GearEvilCorpDummyEpic, GearEvilCorpDummyLegendary, GearInfernalsDummyUncommon, GearInfernalsDummyRare,
    GearInfernalsDummyEpic, GearInfernalsDummyLegendary, GearPrimalsDummyUncommon, GearPrimalsDummyRare,
    GearPrimalsDummyEpic, GearPrimalsDummyLegendary, GearSavagesDummyUncommon, GearSavagesDummyRare,
    GearSavagesDummyEpic, GearSavagesDummyLegendary, GearUndeadDummyUncommon, GearUndeadDummyRare,
    GearUndeadDummyEpic, GearUndeadDummyLegendary, AbilityPowerBoost = 240, AbilityDeadeye,
    AbilityCriticalImpact, AbilityExtendedReach, AbilityQuickAssembly, AbilityGoodFortune,
    AbilityQuickReflexes, AbilityExtraPlating, AbilityHeavyImpact, AbilityFrostShot, AbilityLifesteal,
    AbilityStrikeBack, AbilityTwinShot, AbilityRicochet, AbilityBetterDeals,
    AbilityProductionCooldownTopBottom, AbilityProductionRequirementTopBottom, AbilityDamageIncreaseLeftRight,
    AbilityHealthIncreaseLeftRight, TowerModeTicket = 222, ActivityXP, BattlePassXP, Perk_AttackAll = 500,
    Perk_AttackWilds, Perk_AttackEvilcorp, Perk_AttackUndead, Perk_AttackOrigins, Perk_CooldownAll,
    Perk_CooldownWilds, Perk_CooldownEvilcorp, Perk_CooldownUndead, Perk_CooldownOrigins, Perk_Production,
    Perk_Luck, Perk_Playerhealth, Perk_SelfhealAll, Perk_SelfhealWilds, Perk_SelfhealEvilcorp,
    Perk_SelfhealUndead, Perk_SelfhealOrigins, Perk_Income, Perk_DodgeAll, Perk_DodgeWilds,
    Perk_DodgeEvilcorp, Perk_DodgeUndead, Perk_DodgeOrigins, Perk_DefenseAll, Perk_DefenseWilds,
    Perk_DefenseEvilcorp, Perk_DefenseUndead, Perk_DefenseOrigins, Perk_StunAll, Perk_StunWilds,
    Perk_StunEvilcorp, Perk_StunUndead, Perk_StunOrigins, SiegeTowerPlayer = 600, SiegeTowerEnemy,
    GearProductionFive, GearProductionSix, GearProductionSeven)

static_assert(NoItem == ItemNames::UNDEFINED);

}  // namespace ombrik
