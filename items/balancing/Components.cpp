/*
 * Lists the data fields of the balancing components and checks the scores of combat data once they
 * are read. Each description names members of its own type, so a field that is renamed or removed
 * in the header has to be changed here too. The same name can occur in several components, such as
 * Knockback or ImpactAOE, and is a separate value in each.
 */
#include "items/balancing/Components.h"

#include "platform/data/Describe.h"

namespace ombrik {

// The common base has no fields to describe; the values belong to the components that follow.
DESCRIBE(IDataComponent)
DESCRIBE(BuffComponent, AttachmentType, Probability)
DESCRIBE(BrainComponent, ProductionMultiplier, DamageMultiplier)
DESCRIBE(JuiceComponent, ShieldPercentOfMaxHealth)
DESCRIBE(GearComponent, ProductionAddition, ProductionRequirement, Cooldown, Cost, UseCustomFalloffMultiplier,
         CustomFalloffMultiplier, IsMergeable)
DESCRIBE(MultiplierComponent, MultiplierValue)
DESCRIBE(SpawnerComponent, OnlySpawnWhenEnemiesExist, OnlySpawnWhenAlliesExist, LimitLock, BaseOutputCount)
DESCRIBE(GunComponent, ShotsPerMagazine, BulletsPerShot, ShotAngleRandomness, StartingDelay,
         DelayBetweenShots)
DESCRIBE(HealingComponent, HealingShare)
DESCRIBE(CombatComponent, CritChance, CritMultiplier, CombatScore, DamageShare, BudgetScore,
         StructureDamageReductionRatio, IdealTargets, TargetEnemiesBehind, IgnoreFrozenEnemies)
DESCRIBE(DOTComponent, DamagePerSecondMultiplier, DamageOverTimeDuration, DamageOverTimeTick)
DESCRIBE(BudgetComponent, BudgetScore)
DESCRIBE(AsteroidComponent, GroundAOE, ImpactAOE, Knockback)
DESCRIBE(BoomerangComponent, DamageMultiplierPerHit)
DESCRIBE(CannonComponent, Knockback, ImpactAOE, DamageMultiplierExplode)
DESCRIBE(CoinComponent, CoinPayout)
DESCRIBE(FireComponent, ImpactAOE)
DESCRIBE(FrostComponent, ImpactAOE, FreezeDuration)
DESCRIBE(GrenadeComponent, ImpactAOE)
DESCRIBE(HaunchOfMeatComponent, HealthMultiplier, KnockbackAddition)
DESCRIBE(MissileComponent, ImpactAOE)
DESCRIBE(PoisonComponent, ImpactAOE, GroundAOE)
DESCRIBE(RollingRockComponent, Speed, Knockback, TargetMobility)
DESCRIBE(SnakeComponent, ImpactAOE, Knockback)
DESCRIBE(SpeedBurstComponent, Duration, Multiplier)
DESCRIBE(StarComponent, Duration, SpeedMultiplier, DamageMultiplier, HealthMultiplier)
DESCRIBE(TNTComponent, Speed, ImpactAOE)
DESCRIBE(TargetingComponent, ShotDelay, MovementSpeed)
DESCRIBE(TheClawComponent, MinNumberSwipes, MaxNumberSwipes)
DESCRIBE(ThorHammerComponent, Knockback, ImpactAOE)
DESCRIBE(WaterExplosionComponent, Knockback, ImpactAOE)
DESCRIBE(ZapperComponent, ImpactAOE)
DESCRIBE(ZombieArmAttackComponent, ImpactAOE, Duration, Tick)
DESCRIBE(TroopComponent, TroopCategory, AttackRange, Width, DelayBetweenAttacks, Knockback, MeleeCleaveRange,
         MovementSpeedMultiplier, MaxNumberOfEnemiesHitInMeleeCleave, DamageWhenReachingOtherSide,
         HealthShare, Mobility, TargetMobility, FreezeResistance, StunResistance, ExecutionResistance,
         PossessionImmune, SpawnNearCenter)
DESCRIBE(CactusComponent, DamageReflectAmount)
DESCRIBE(ChompyComponent, ChompExecuteThreshold, ChompExecuteRange, ChompCooldown, DamageReflectAmount)
DESCRIBE(MechaFairyComponent, MechaSkinDamageReflectionPercent)
DESCRIBE(MossQueenComponent, TroopSpawnHealthMultiplier, TroopSpawnDamageMultiplier, TroopSpawnCooldown)
DESCRIBE(AutoDeathComponent, Cooldown)

void CombatComponent::OnRead() const {
    // Written as a negated comparison so that NaN is rejected as well: it is neither above 0 nor
    // at most 0, and a test for <= 0 would let it pass. This check covers the BudgetScore of
    // CombatComponent, not the field of the same name in BudgetComponent.
    if (!(BudgetScore > 0)) throw FormatError("BudgetScore has to be above 0");
    // Reached only with a valid BudgetScore, so when both scores are wrong, the error names just
    // the first. The method is const: it accepts or rejects the data and corrects nothing.
    if (!(CombatScore > 0)) throw FormatError("CombatScore has to be above 0");
}

}  // namespace ombrik
