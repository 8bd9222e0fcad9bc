/*
 * Throws a bomb at an enemy's position and sets it off on landing. OnFirstFrame chooses the target
 * and starts the jump, and Land creates the explosion objects, lets Prepare adjust each and then
 * calls Explode for the immediate hit. The derived classes supply Explode, and the poison also
 * uses Prepare to arm the ground that it leaves behind.
 */
#include "battlefield/spells/SpellLaunchedBomb.h"

#include <algorithm>

#include "battlefield/effects/GroundAOEEffect.h"
#include "battlefield/projectiles/Flight.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/units/TroopController.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(SpellLaunchedBomb, _motionCurve, _jumpHeight, _jumpTimer, _explosionObjects)

Ref<TroopController> SpellLaunchedBomb::SelectControlTarget(const Ref<TroopController>&) const {
    if (TotalSpawnCount < 2) return FirstEnemy();
    TroopHelper::Troops enemies = TroopHelper::GetEnemyTroops(true);
    // Has to come before the sort, which reads the position of each entry. It also makes the check
    // for an empty list meaningful, without which the remainder below would divide by zero.
    std::erase_if(enemies, [](const auto& enemy) { return !enemy || !enemy->IsAlive(); });
    if (enemies.empty()) return nullptr;
    // Ranks the enemies from left to right, and the stable sort keeps those with the same X in
    // list order, so bombs that see the same field agree on the ranking.
    std::ranges::stable_sort(enemies, {}, [](const auto& enemy) { return enemy->Owner()->Position().X; });
    // Starts again from the left when there are more bombs than enemies: with enemies at X 4 and
    // 7, the indices 0, 1 and 2 aim at 4, 7 and 4.
    return enemies[static_cast<std::size_t>(TargetIndex) % enemies.size()];
}

void SpellLaunchedBomb::OnFirstFrame() {
    const auto target = ChooseTarget();
    if (!target) return Destroy(Owner());
    Book(target);
    const Vec2 heights = TroopHelper::GetCharacterManager(true)->YSpawnRange();
    const Vec3 start = Owner()->Position(), goal = target->Owner()->Position();
    const Vec3 landing{goal.X, (heights.X + heights.Y) / 2, goal.Z};
    // The jump height grows by the drop when the bomb starts above its landing place. With
    // _jumpHeight 2, a start at Y 5 and a landing at Y -1 give 8, while a start below the landing
    // keeps 2.
    Tween::Move(Owner(), landing, _jumpTimer)
        .AsJump(std::max(_jumpHeight, _jumpHeight + start.Y - landing.Y))
        .SetEase(_motionCurve)
        .OnUpdate([this, last = start]() mutable {
            // The lambda keeps the previous position in last, and the difference is the direction
            // of flight. Updating last before this call would make the difference zero.
            FaceAlong(*Owner(), FaceDirection::UP, Owner()->Position() - last);
            last = Owner()->Position();
        })
        .OnComplete([this] { Land(); });
}

void SpellLaunchedBomb::Land() {
    for (const auto& explosion : _explosionObjects) {
        const auto object = Instantiate(explosion, Owner()->Position(), {});
        // These objects are created here and do not pass through PrepareSpell, so the size has to
        // be applied by hand.
        object->SetLocalScale(object->LocalScale() * AreaOfEffectMultiplier());
        Prepare(*object);
    }
    Explode();
    Destroy(Owner());
}

class SpellFireballController : public SpellLaunchedBomb {
    DESCRIBED_CLASS(SpellFireballController, SpellLaunchedBomb)

public:
    SpellFireballController() : SpellLaunchedBomb(ItemNames::GearFire) {}

protected:
    void Explode() override { HitArea(Data<FireComponent>().ImpactAOE, MakeBlow(Crit::ByChance)); }
};
DESCRIBE(SpellFireballController)

class SpellFrostController : public SpellLaunchedBomb {
    DESCRIBED_CLASS(SpellFrostController, SpellLaunchedBomb)

public:
    SpellFrostController() : SpellLaunchedBomb(ItemNames::GearFrost) {}

protected:
    void Explode() override {
        const auto& frost = Data<FrostComponent>();
        HitArea(frost.ImpactAOE, MakeBlow(Crit::Never), [&](TroopController& enemy) {
            // The condition guards the freeze alone: the blow is handed to HitArea without regard
            // to structures.
            if (!enemy.Owner()->GetComponent<EnemyStructureController>())
                enemy.FreezeThis(frost.FreezeDuration);
        });
    }
};
DESCRIBE(SpellFrostController)

class SpellPoisonController : public SpellLaunchedBomb {
    DESCRIBED_CLASS(SpellPoisonController, SpellLaunchedBomb)

public:
    SpellPoisonController() : SpellLaunchedBomb(ItemNames::GearPoison) {}

protected:
    void Explode() override { HitArea(Data<PoisonComponent>().ImpactAOE, MakeBlow(Crit::Never)); }
    void Prepare(SceneObject& explosion) const override {
        const auto ground = explosion.GetComponent<GroundAOEEffect>();
        // Prepare is called for each explosion object, and those without a ground effect need no
        // values.
        if (!ground) return;
        const auto& poison = Data<DOTComponent>();
        Blow blow = MakeBlow(Crit::Never);
        // Each damage value is scaled and rounded on its own: 25 with a multiplier of 0.25 is 6.25
        // and becomes 6. The impact in Explode makes its own blow and keeps the full damage.
        blow.Damage = Round(blow.Damage * poison.DamagePerSecondMultiplier);
        blow.StructureDamage = Round(blow.StructureDamage * poison.DamagePerSecondMultiplier);
        Arm(*ground, Data<PoisonComponent>().GroundAOE, blow);
        ground->SetDuration(poison.DamageOverTimeDuration);
        ground->SetTick(poison.DamageOverTimeTick);
    }
};
DESCRIBE(SpellPoisonController)

class SpellWaterExplodeController : public SpellLaunchedBomb {
    DESCRIBED_CLASS(SpellWaterExplodeController, SpellLaunchedBomb)

public:
    SpellWaterExplodeController() : SpellLaunchedBomb(ItemNames::GearWaterExplosion) {}

protected:
    void Explode() override {
        const auto& water = Data<WaterExplosionComponent>();
        HitArea(water.ImpactAOE, MakeBlow(Crit::Never, water.Knockback));
    }
};
DESCRIBE(SpellWaterExplodeController)

}  // namespace ombrik
