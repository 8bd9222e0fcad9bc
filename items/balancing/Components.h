/*
 * Defines the groups of numbers an item can have, one plain class per group; an item carries the
 * groups that its table row and its roles list. A row names the class in "$type", the reader fills
 * the members by name without regard to case, and EntityDataProvider files the object under its
 * item and class for TryGet and Get. A name that matches no member counts as a mistake, so
 * renaming a member here breaks the rows that use it. What a row and its roles leave out keeps the
 * default written here.
 */
#pragma once

// The numbers of gears, units and spells, by what they are for. The balancing tables name these classes and members.

#include <string>

#include "platform/data/Described.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// Grunt follows None and so is 0, Ranger 1, Brute 2 and Healer 3. Boss and Structure go on from
// Special as 100 and 101.
DESCRIBED_ENUM(TroopCategory, None = -1, Grunt, Ranger, Brute, Healer, Special = 99, Boss, Structure)
DESCRIBED_ENUM(TroopMobility, None, Ground, Air, All)
// Flags: "MELEE, TANK".
DESCRIBED_ENUM(TargetCategory, NONE = 0, MELEE = 1, TANK = 2, RANGED = 4, SUPPORT = 8, TOWER = 16)

class IDataComponent : public Described {
    // LoadData files a component under its exact class and TryGet<T> looks only under T. A class
    // derived from CombatComponent would therefore not be found as a CombatComponent.
    DESCRIBED_CLASS(IDataComponent, Described)
};

class BuffComponent : public IDataComponent {
    DESCRIBED_CLASS(BuffComponent, IDataComponent)

public:
    std::string AttachmentType;
    float Probability = 0;
};

class BrainComponent : public IDataComponent {
    DESCRIBED_CLASS(BrainComponent, IDataComponent)

public:
    // Left out of the table, a multiplier is 0 and not the neutral 1.
    float ProductionMultiplier = 0, DamageMultiplier = 0;
};

class JuiceComponent : public IDataComponent {
    DESCRIBED_CLASS(JuiceComponent, IDataComponent)

public:
    float ShieldPercentOfMaxHealth = 0;
};

class GearComponent : public IDataComponent {
    DESCRIBED_CLASS(GearComponent, IDataComponent)

public:
    // The table reader refuses a negative ProductionRequirement, Cooldown or Cost, because
    // RefuseNegative goes by words in the name. ProductionAddition has none of those words and may
    // be below 0.
    float ProductionAddition = 0, ProductionRequirement = 0, Cooldown = 0;
    int Cost = 0;
    bool UseCustomFalloffMultiplier = false;
    float CustomFalloffMultiplier = 0;
    bool IsMergeable = false;
};

class MultiplierComponent : public IDataComponent {
    DESCRIBED_CLASS(MultiplierComponent, IDataComponent)

public:
    float MultiplierValue = 0;
};

class SpawnerComponent : public IDataComponent {
    DESCRIBED_CLASS(SpawnerComponent, IDataComponent)

public:
    bool OnlySpawnWhenEnemiesExist = false, OnlySpawnWhenAlliesExist = false;
    int LimitLock = 0, BaseOutputCount = 0;
};

class GunComponent : public IDataComponent {
    DESCRIBED_CLASS(GunComponent, IDataComponent)

public:
    int ShotsPerMagazine = 0, BulletsPerShot = 0;
    // Both delays have to be 0 or more in a table, since their names contain Delay.
    float ShotAngleRandomness = 0, StartingDelay = 0, DelayBetweenShots = 0;
};

class HealingComponent : public IDataComponent {
    DESCRIBED_CLASS(HealingComponent, IDataComponent)

public:
    // The part of the budget that GetHealing turns into healing: 0.5 of a budget of 40 is 20,
    // before the division by CombatScore.
    float HealingShare = 0;
};

// GetDamage and GetHealth raise a NotFoundError for an item without this component, while
// GetIdealTargets answers NONE.
class CombatComponent : public IDataComponent {
    DESCRIBED_CLASS(CombatComponent, IDataComponent)

public:
    void OnRead() const;  // refuses scores of 0, by which damage and health are divided

    // BudgetScore turns power into a budget, power / BudgetScore * 10, and DamageShare is the part
    // of it that goes into damage. CombatScore then divides the result.
    // StructureDamageReductionRatio is the part of the damage a structure is spared: 0.25 leaves
    // 75 percent, and 1 or more leaves none.
    float CritChance = 0, CritMultiplier = 0, CombatScore = 0, DamageShare = 0, BudgetScore = 0,
          StructureDamageReductionRatio = 0;
    // Flags add up: MELEE and RANGED together are 1 + 4 = 5.
    TargetCategory IdealTargets{};
    bool TargetEnemiesBehind = false, IgnoreFrozenEnemies = false;
};

class DOTComponent : public IDataComponent {
    DESCRIBED_CLASS(DOTComponent, IDataComponent)

public:
    float DamagePerSecondMultiplier = 0, DamageOverTimeDuration = 0, DamageOverTimeTick = 0;
};

class BudgetComponent : public IDataComponent {
    DESCRIBED_CLASS(BudgetComponent, IDataComponent)

public:
    // The formulas of EntityDataProvider don't read this score. They take the member of the same
    // name in CombatComponent.
    float BudgetScore = 0;
};

class AsteroidComponent : public IDataComponent {
    DESCRIBED_CLASS(AsteroidComponent, IDataComponent)

public:
    float GroundAOE = 0, ImpactAOE = 0, Knockback = 0;
};

class BoomerangComponent : public IDataComponent {
    DESCRIBED_CLASS(BoomerangComponent, IDataComponent)

public:
    float DamageMultiplierPerHit = 0;
};

class CannonComponent : public IDataComponent {
    DESCRIBED_CLASS(CannonComponent, IDataComponent)

public:
    float Knockback = 0, ImpactAOE = 0, DamageMultiplierExplode = 0;
};

class CoinComponent : public IDataComponent {
    DESCRIBED_CLASS(CoinComponent, IDataComponent)

public:
    int CoinPayout = 0;
};

class FireComponent : public IDataComponent {
    DESCRIBED_CLASS(FireComponent, IDataComponent)

public:
    float ImpactAOE = 0;
};

class FrostComponent : public IDataComponent {
    DESCRIBED_CLASS(FrostComponent, IDataComponent)

public:
    float ImpactAOE = 0, FreezeDuration = 0;
};

class GrenadeComponent : public IDataComponent {
    DESCRIBED_CLASS(GrenadeComponent, IDataComponent)

public:
    float ImpactAOE = 0;
};

class HaunchOfMeatComponent : public IDataComponent {
    DESCRIBED_CLASS(HaunchOfMeatComponent, IDataComponent)

public:
    float HealthMultiplier = 0, KnockbackAddition = 0;
};

class MissileComponent : public IDataComponent {
    DESCRIBED_CLASS(MissileComponent, IDataComponent)

public:
    float ImpactAOE = 0;
};

class PoisonComponent : public IDataComponent {
    DESCRIBED_CLASS(PoisonComponent, IDataComponent)

public:
    float ImpactAOE = 0, GroundAOE = 0;
};

class RollingRockComponent : public IDataComponent {
    DESCRIBED_CLASS(RollingRockComponent, IDataComponent)

public:
    float Speed = 0, Knockback = 0;
    TroopMobility TargetMobility{};
};

class SnakeComponent : public IDataComponent {
    DESCRIBED_CLASS(SnakeComponent, IDataComponent)

public:
    float ImpactAOE = 0, Knockback = 0;
};

class SpeedBurstComponent : public IDataComponent {
    DESCRIBED_CLASS(SpeedBurstComponent, IDataComponent)

public:
    // A row that gives only Duration leaves Multiplier at 0, so the two belong together.
    float Duration = 0, Multiplier = 0;
};

class StarComponent : public IDataComponent {
    DESCRIBED_CLASS(StarComponent, IDataComponent)

public:
    float Duration = 0, SpeedMultiplier = 0, DamageMultiplier = 0, HealthMultiplier = 0;
};

class TNTComponent : public IDataComponent {
    DESCRIBED_CLASS(TNTComponent, IDataComponent)

public:
    float Speed = 0, ImpactAOE = 0;
};

class TargetingComponent : public IDataComponent {
    DESCRIBED_CLASS(TargetingComponent, IDataComponent)

public:
    float ShotDelay = 0, MovementSpeed = 0;
};

class TheClawComponent : public IDataComponent {
    DESCRIBED_CLASS(TheClawComponent, IDataComponent)

public:
    int MinNumberSwipes = 0, MaxNumberSwipes = 0;
};

class ThorHammerComponent : public IDataComponent {
    DESCRIBED_CLASS(ThorHammerComponent, IDataComponent)

public:
    float Knockback = 0, ImpactAOE = 0;
};

class WaterExplosionComponent : public IDataComponent {
    DESCRIBED_CLASS(WaterExplosionComponent, IDataComponent)

public:
    float Knockback = 0, ImpactAOE = 0;
};

class ZapperComponent : public IDataComponent {
    DESCRIBED_CLASS(ZapperComponent, IDataComponent)

public:
    float ImpactAOE = 0;
};

class ZombieArmAttackComponent : public IDataComponent {
    DESCRIBED_CLASS(ZombieArmAttackComponent, IDataComponent)

public:
    float ImpactAOE = 0, Duration = 0, Tick = 0;
};

class TroopComponent : public IDataComponent {
    DESCRIBED_CLASS(TroopComponent, IDataComponent)

public:
    // The braces give 0, which is Grunt; None is -1 and has to be named. The type needs its
    // namespace because the member has the same name.
    ombrik::TroopCategory TroopCategory{};
    // AttackRange, DelayBetweenAttacks, MeleeCleaveRange and MovementSpeedMultiplier contain
    // Range, Delay or Speed, so a row with one of them below 0 is refused.
    float AttackRange = 0, Width = 0, DelayBetweenAttacks = 0, Knockback = 0, MeleeCleaveRange = 0,
          MovementSpeedMultiplier = 0;
    int MaxNumberOfEnemiesHitInMeleeCleave = 0, DamageWhenReachingOtherSide = 0;
    // GetHealth multiplies the budget by this. It may be above 1: a budget of 40 and a share of
    // 2.5 give 100 health.
    float HealthShare = 0;
    // Here the braces do mean None, the first entry and so 0.
    TroopMobility Mobility{}, TargetMobility{};
    float FreezeResistance = 0, StunResistance = 0, ExecutionResistance = 0;
    bool PossessionImmune = false, SpawnNearCenter = false;
};

class CactusComponent : public IDataComponent {
    DESCRIBED_CLASS(CactusComponent, IDataComponent)

public:
    float DamageReflectAmount = 0;
};

class ChompyComponent : public IDataComponent {
    DESCRIBED_CLASS(ChompyComponent, IDataComponent)

public:
    // ChompExecuteRange and ChompCooldown are held to 0 or more by RefuseNegative. A new name
    // without Range or Cooldown in it would drop that test.
    float ChompExecuteThreshold = 0, ChompExecuteRange = 0, ChompCooldown = 0, DamageReflectAmount = 0;
};

class MechaFairyComponent : public IDataComponent {
    DESCRIBED_CLASS(MechaFairyComponent, IDataComponent)

public:
    float MechaSkinDamageReflectionPercent = 0;
};

class MossQueenComponent : public IDataComponent {
    DESCRIBED_CLASS(MossQueenComponent, IDataComponent)

public:
    float TroopSpawnHealthMultiplier = 0, TroopSpawnDamageMultiplier = 0, TroopSpawnCooldown = 0;
};

class AutoDeathComponent : public IDataComponent {
    DESCRIBED_CLASS(AutoDeathComponent, IDataComponent)

public:
    float Cooldown = 0;
};

}  // namespace ombrik
