/*
 * Carries out five spells on the battlefield, with their numbers read through Data. The asteroid
 * and the hammer hand a Blow to ground effects through Arm, while the laser, the cannon ball and
 * the rock pick enemies by a band along X and hit them directly. The laser is done within its
 * first frame, the cannon ball ends with its animation, and the rock works frame by frame until it
 * has passed the right bound. Asteroids also share static state, through which a later one takes
 * the place of an earlier one.
 */
#include <algorithm>
#include <cmath>

#include "battlefield/effects/GroundAOEEffect.h"
#include "battlefield/spells/ASpell.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopController.h"
#include "common/components/AudioSourceVariable.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"

namespace ombrik {

// Falls in the middle of the view and leaves the ground burning. Asteroids that are released almost together
// become one, with the strength of all.
class SpellAsteroidController : public ASpell {
    DESCRIBED_CLASS(SpellAsteroidController, ASpell)

public:
    SpellAsteroidController() : ASpell(ItemNames::GearAsteroid) {}

    void OnFirstFrame() override {
        // Leaves before the static members are touched, so an asteroid that ends here neither
        // counts towards a merge nor removes the one before it.
        if (!EndWithCombat()) return Destroy(Owner());
        constexpr double mergeDuration = 0.1;
        // The window is renewed by each asteroid, so a merge can last longer than 0.1 seconds in
        // total. With first frames at 0, 0.08 and 0.16 seconds the third still merges, because the
        // second moved _mergeEnd to 0.18, and the counts are 1, 2 and 3.
        const bool merges = _firstSpell && Clock::Time() < _mergeEnd;
        if (merges) Destroy(_firstSpell->Owner());
        _spellCount = merges ? _spellCount + 1 : 1;
        _firstSpell = this;
        _mergeEnd = Clock::Time() + mergeDuration;

        const Vec2 heights = TroopHelper::GetCharacterManager(true)->YSpawnRange();
        Owner()->SetPosition(
            {CameraManager2D::Instance()->Owner()->Position().X, (heights.X + heights.Y) / 2, 0});

        const auto& asteroid = Data<AsteroidComponent>();
        const auto& fire = Data<DOTComponent>();
        Blow blow = MakeBlow(Crit::Never, asteroid.Knockback);
        // Multiplies this asteroid's own blow by the count instead of adding up the blows of the
        // others: at 100 damage, the third of a merge deals 300. The knockback stays that of one
        // asteroid.
        blow.Damage *= _spellCount;
        blow.StructureDamage *= _spellCount;
        Arm(*_impactEffect, asteroid.ImpactAOE, blow);
        // Built from the blow that is already multiplied, so a merge strengthens the fire as well.
        // Only the two damage values are passed on; the other fields of Blow keep their defaults.
        Arm(*_groundBurnEffect, asteroid.GroundAOE,
            {.Damage = blow.Damage * fire.DamagePerSecondMultiplier,
             .StructureDamage = blow.StructureDamage * fire.DamagePerSecondMultiplier});
        _groundBurnEffect->SetDuration(fire.DamageOverTimeDuration);
        _groundBurnEffect->SetTick(fire.DamageOverTimeTick);
    }

private:
    Ref<GroundAOEEffect> _impactEffect, _groundBurnEffect;

    // Holds the latest asteroid, not the first of a merge: each one that arrives destroys the one
    // held here and takes its place.
    static inline Ref<SpellAsteroidController> _firstSpell;
    static inline int _spellCount = 1;
    static inline double _mergeEnd = 0;
};
DESCRIBE(SpellAsteroidController, _impactEffect, _groundBurnEffect)

class SpellThorHammerController : public ASpell {
    DESCRIBED_CLASS(SpellThorHammerController, ASpell)

public:
    SpellThorHammerController() : ASpell(ItemNames::GearThorHammer) {}

    void OnFirstFrame() override {
        const auto& hammer = Data<ThorHammerComponent>();
        // Arm gets a plain reference, so _groundEffect must be set before the first frame.
        Arm(*_groundEffect, hammer.ImpactAOE, MakeBlow(Crit::Never, hammer.Knockback));
    }

private:
    Ref<GroundAOEEffect> _groundEffect;
};
DESCRIBE(SpellThorHammerController, _groundEffect)

// A beam from the sky at the place where it was released.
class SpellLaserBlastController : public ASpell {
    DESCRIBED_CLASS(SpellLaserBlastController, ASpell)

public:
    SpellLaserBlastController() : ASpell(ItemNames::GearZapper) {}

    void OnFirstFrame() override {
        const float x = Owner()->Position().X;
        const Vec3 place = _laserPrefab->Position();
        const auto beam = Instantiate(_laserPrefab, {x, place.Y, place.Z}, {});
        // The beam is an object of its own that PrepareSpell has not reached, so it gets the size
        // here. It also outlives the spell, which is destroyed at the end of this method.
        beam->SetLocalScale(beam->LocalScale() * AreaOfEffectMultiplier());
        Destroy(beam, 3);

        // ImpactAOE is a full width. With a multiplier of 1.5 and an ImpactAOE of 4 this gives 3,
        // and an enemy at a distance of exactly 3 is not hit.
        const float halfWidth = AreaOfEffectMultiplier() * Data<ZapperComponent>().ImpactAOE * 0.5f;
        const Blow blow = MakeBlow(Crit::ByChance);
        // Walks over its own copy of the list, so that a hit which changes the list of troops
        // cannot disturb the loop.
        for (const auto& enemy : std::vector(TroopHelper::GetEnemyTroops(true))) {
            if (enemy && std::abs(enemy->Owner()->Position().X - x) < halfWidth) Hit(enemy, blow);
        }
        Destroy(Owner());
    }

private:
    Ref<SceneObject> _laserPrefab;
};
DESCRIBE(SpellLaserBlastController, _laserPrefab)

// Hits the units that the ball touches, at its start and at the place to which the animation has moved it.
class SpellCannonBallController : public ASpell {
    DESCRIBED_CLASS(SpellCannonBallController, ASpell)

public:
    SpellCannonBallController() : ASpell(ItemNames::GearCannon) {}

    void OnFirstFrame() override { HitBand(); }
    void OnAnimationCompleted() {
        // Nothing remembers who was hit in the first frame, so an enemy that stands in both bands
        // is hit twice.
        HitBand();
        LeaveBehind(_explodeObject);
        Destroy(Owner());
    }

private:
    void HitBand() {
        const float x = _ballTransform->Position().X;
        bool isFirst = true;
        const auto hit = [&](TroopController& enemy) {
            // The flag is local to one call: however many enemies are in the band, the sound plays
            // once, and not at all when the band is empty.
            if (isFirst) _hitSound->Play();
            isFirst = false;
            // Makes a new blow for each enemy, whereas the laser shares one among all that it
            // hits.
            Hit(&enemy, MakeBlow(Crit::ByChance, Data<CannonComponent>().Knockback));
        };
        TroopHelper::ApplyOnTroops(true, TroopSide::ENEMY, hit, [&](TroopController& enemy) {
            return TroopHelper::CanBeHit(enemy, x - _halfWidth, x + _halfWidth);
        });
    }

    float _halfWidth = 2;
    Ref<AudioSourceVariable> _hitSound;
    Ref<SceneObject> _ballTransform, _explodeObject;
};
DESCRIBE(SpellCannonBallController, _halfWidth, _hitSound, _ballTransform, _explodeObject,
         OnAnimationCompleted)

// Rolls over the field and hits each enemy once.
class SpellRollingRockController : public ASpell {
    DESCRIBED_CLASS(SpellRollingRockController, ASpell)

public:
    SpellRollingRockController() : ASpell(ItemNames::GearRollingRock) {}

    void OnFirstFrame() override {
        _rightBoundTarget = CameraManager2D::Instance()->GetRightBound();
        // Each loop adds another 90 degrees to the last, which makes 600 degrees a second. The
        // linear ease keeps the speed even where one loop meets the next.
        Tween::LocalRotate(_ballRotate, {0, 0, -90}, 0.15f, Turn::AsGiven)
            .SetRelative()
            .SetEase(Ease::Linear)
            .SetLoops(-1, LoopType::Incremental);
    }

    void Update() override {
        const auto seconds = static_cast<float>(Clock::DeltaTime());
        _tickTimer += seconds;
        // Moves before the tick is checked, so the damage falls where the rock is now. The bound
        // comes before the tick too: a rock that has passed it hits nobody any more.
        _ballTransform->SetPosition(_ballTransform->Position() +
                                    Vec3{Data<RollingRockComponent>().Speed * seconds, 0, 0});
        if (_ballTransform->Position().X > _rightBoundTarget) return Destroy(Owner());
        if (_tickTimer < _timeBetweenTicks) return;
        // Subtracts instead of setting to zero, so the remainder counts towards the next tick: at
        // 0.52 the timer goes on from 0.02. There is at most one tick in a frame.
        _tickTimer -= _timeBetweenTicks;
        ApplyBaseDamage();
    }

    void ApplyBaseDamage() {
        // With the default values the band is 4 wide and is checked every 0.5 seconds, so above a
        // Speed of about 8 enemies could slip through between two bands. The left edge belongs to
        // the band, the right one does not.
        const float left = _ballTransform->Position().X - _halfWidth, right = left + 2 * _halfWidth;
        const std::size_t hitBefore = _enemyControllers.size();
        HitAll(MakeBlow(Crit::ByChance, Data<RollingRockComponent>().Knockback), [&](TroopController& enemy) {
            const float x = enemy.Owner()->Position().X;
            if (x < left || x >= right ||
                std::ranges::find(_enemyControllers, &enemy) != _enemyControllers.end())
                return false;
            // The condition also does the recording: an enemy that is accepted once is refused on
            // later ticks. The growth of the list then tells whether the sound is due.
            _enemyControllers.emplace_back(&enemy);
            return true;
        });
        if (_enemyControllers.size() > hitBefore) _hitSound->Play();
    }

private:
    float _halfWidth = 2, _timeBetweenTicks = 0.5f;
    Ref<AudioSourceVariable> _hitSound;
    Ref<SceneObject> _ballTransform, _ballRotate;
    float _rightBoundTarget = 0, _tickTimer = 0;
    std::vector<Ref<TroopController>> _enemyControllers;  // hit already
};
DESCRIBE(SpellRollingRockController, _halfWidth, _timeBetweenTicks, _hitSound, _ballTransform, _ballRotate,
         ApplyBaseDamage)

}  // namespace ombrik
