/*
 * Starts spells whose damage is dealt by another component on the same object, a projectile or a
 * gun. RandomEnemyAttackerPowerup holds the common course: it finds an enemy, waits, and gives
 * blow and target to the ProjectileController. Derived spells set up their extras first and then
 * call its OnFirstFrame, since that begins the throw. The guns skip all this and only fill in the
 * BulletController. Components that a spell can't do without are checked in OnRead.
 */
#include <fmt/format.h>

#include "battlefield/effects/SimpleDOTController.h"
#include "battlefield/projectiles/BulletController.h"
#include "battlefield/projectiles/LaunchingAttacker.h"
#include "battlefield/spells/ASpell.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/units/TroopController.h"
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"

namespace ombrik {

namespace {

// Raises an error when content is read, not only when somebody casts the spell.
template <class T>
void RequireBeside(const Component& spell, std::string_view name) {
    // The name serves only the message, so it has to be kept in step with T by hand.
    if (!spell.Owner()->GetComponent<T>()) throw FormatError(fmt::format("its object needs a {} too", name));
}

}  // namespace

// Throws its projectile at an enemy, as soon as there is one. Spell and projectile are one object, which ends
// with the projectile.
class RandomEnemyAttackerPowerup : public ASpell, public SpellTargeting {
    DESCRIBED_CLASS(RandomEnemyAttackerPowerup, ASpell)

public:
    void OnRead() const { RequireBeside<ProjectileController>(*this, "ProjectileController"); }
    void OnFirstFrame() override {
        // Added before the throw begins, so that a hit can't come before its listener. From the
        // hit on, the enemy is no longer booked.
        AssociatedProjectile()->OnProjectileHit.Add(this,
                                                    [this](const Ref<TroopController>&) { Book(nullptr); });
        Throw();
    }

protected:
    Ref<ProjectileController> AssociatedProjectile() const {
        return Owner()->GetComponent<ProjectileController>();
    }

private:
    void Throw() {
        // Throw calls itself again through After while there is no enemy, and this check ends the
        // repetition once the combat is over.
        if (!IsInCombat()) return Destroy(Owner());
        const auto target = ChooseTarget();
        if (!target) return After(RetryDelay, [this] { Throw(); });
        // A projectile that sweeps over many enemies isn't booked for one of them.
        if (!Owner()->GetComponent<LaunchingAttacker>()) Book(target);
        const Blow blow = MakeBlow(Crit::ByChance);
        After(_delay, [this, target, blow] {
            // The enemy may have gone during the delay. Everything then starts over, with a new
            // choice, a new booking and a new blow.
            if (!target) return After(RetryDelay, [this] { Throw(); });
            const auto projectile = AssociatedProjectile();
            // The blow and its critical roll date from before the delay, but the damage to this
            // particular enemy is worked out only now. It has to be set before Attack sends the
            // projectile off.
            projectile->SetDamage(blow.DamageTo(*target), blow.CritMultiplier);
            projectile->Attack(target, *TroopHelper::GetCharacterManager(false));
        });
    }
    // Waits in real time, so a slowed or stopped clock doesn't hold up the throw. The calls
    // capture the spell, and are therefore bound to it.
    void After(float seconds, std::function<void()> next) {
        Tween::DelayedCall(seconds, std::move(next)).SetRealTime().BindTo(this);
    }

    static constexpr float RetryDelay = 0.5f;
    float _delay = 0;
};
DESCRIBE(RandomEnemyAttackerPowerup, _delay)

class SpellShurikenController : public RandomEnemyAttackerPowerup {
    DESCRIBED_CLASS(SpellShurikenController, RandomEnemyAttackerPowerup)
};
DESCRIBE(SpellShurikenController)

class SpellStoneController : public RandomEnemyAttackerPowerup {
    DESCRIBED_CLASS(SpellStoneController, RandomEnemyAttackerPowerup)
};
DESCRIBE(SpellStoneController)

// Comes back, and gets weaker with each enemy that it hits.
class SpellBoomerangController : public RandomEnemyAttackerPowerup {
    DESCRIBED_CLASS(SpellBoomerangController, RandomEnemyAttackerPowerup)

public:
    // The component required here also makes Throw leave out the booking, so a boomerang isn't
    // counted for one enemy.
    void OnRead() const { RequireBeside<LaunchingAttacker>(*this, "LaunchingAttacker"); }
    void OnFirstFrame() override {
        // Comes before the base class, so that the multiplier is in place when the throw begins.
        Owner()->GetComponent<LaunchingAttacker>()->SetDamageMultiplierPerHit(
            Data<BoomerangComponent>().DamageMultiplierPerHit);
        RandomEnemyAttackerPowerup::OnFirstFrame();
    }
};
DESCRIBE(SpellBoomerangController)

// A large one shakes the ground.
class SpellRockController : public RandomEnemyAttackerPowerup {
    DESCRIBED_CLASS(SpellRockController, RandomEnemyAttackerPowerup)

public:
    void OnFirstFrame() override {
        // A multiplier of exactly 1 is the normal size and gets no extra effect. The listener
        // joins the one that the base class adds for the booking, and runs for each reported hit
        // at the rock's place at that time.
        if (AreaOfEffectMultiplier() > 1) {
            AssociatedProjectile()->OnProjectileHit.Add(this, [this](const Ref<TroopController>&) {
                Instantiate(_superUnitLandingFeedbackPrefab, Owner()->Position());
            });
        }
        RandomEnemyAttackerPowerup::OnFirstFrame();
    }

private:
    Ref<SceneObject> _superUnitLandingFeedbackPrefab;
};
DESCRIBE(SpellRockController, _superUnitLandingFeedbackPrefab)

// Sets enemies on fire. A second torch with the same id only renews the fire.
class SpellTorchController : public RandomEnemyAttackerPowerup, public IDOTController {
    DESCRIBED_CLASS(SpellTorchController, RandomEnemyAttackerPowerup)

public:
    // Derived spells pass their own ids, so an arrow doesn't renew the fire of a torch, nor a
    // torch that of an arrow.
    explicit SpellTorchController(std::string id = "Torch") : _id(std::move(id)) {}
    const ombrik::DOTComponent& DotComponent() const override { return Data<ombrik::DOTComponent>(); }
    std::string ID() const override { return _id; }

private:
    std::string _id;
};
DESCRIBE(SpellTorchController, _id)

class SpellFlamingArrowController : public SpellTorchController {
    DESCRIBED_CLASS(SpellFlamingArrowController, SpellTorchController)

public:
    SpellFlamingArrowController() : SpellTorchController("FlamingArrow") {}
};
DESCRIBE(SpellFlamingArrowController)

// Its stones look where they fly: their projectile has "faceForwardOnPath".
class SpellVolcanoController : public SpellTorchController {
    DESCRIBED_CLASS(SpellVolcanoController, SpellTorchController)

public:
    SpellVolcanoController() : SpellTorchController("Volcano") {}
};
DESCRIBE(SpellVolcanoController)

// Only passes its damage on to what the gun fires.
class SpellShotgunController : public ASpell {
    DESCRIBED_CLASS(SpellShotgunController, ASpell)

public:
    explicit SpellShotgunController(ItemNames item = ItemNames::GearShotgun) : ASpell(item) {}
    void OnRead() const { RequireBeside<BulletController>(*this, "BulletController"); }
    void OnFirstFrame() override {
        // There is no target yet, so damage and structure damage are handed over separately, where
        // Throw can settle on one number with DamageTo. The critical roll is made once, at the
        // start.
        const Blow blow = MakeBlow(Crit::ByChance);
        Owner()->GetComponent<BulletController>()->SetAttackInformation(blow.Damage, blow.StructureDamage,
                                                                        blow.CritMultiplier);
    }
};
DESCRIBE(SpellShotgunController)

class SpellUZIController : public SpellShotgunController {
    DESCRIBED_CLASS(SpellUZIController, SpellShotgunController)

public:
    SpellUZIController() : SpellShotgunController(ItemNames::GearUZI) {}
};
DESCRIBE(SpellUZIController)

}  // namespace ombrik
