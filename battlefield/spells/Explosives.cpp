/*
 * Brings three explosive spells to a place and sets them off there: a grenade in two jumps, a
 * missile in a straight flight and a charge that walks. Each ends in Explode, which hits an area
 * and destroys the spell. The thrown ones choose and book a target in their first frame and fix
 * their goal then, while the walking one looks at its target again in every update. The blast hits
 * whoever stands in the area, so a booked target can escape it.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "battlefield/spells/ASpell.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"

namespace ombrik {

// Carries its explosion as a part, which is shown when it goes off.
class AExplosive : public ASpell {
    DESCRIBED_CLASS(AExplosive, ASpell)

protected:
    using ASpell::ASpell;
    void Explode(float width) {
        // Has to come before Destroy, or the explosion would vanish together with its owner.
        LeaveBehind(_explosionObject);
        // The blow is made at this moment, so the crit is drawn when the spell goes off and not
        // when it is thrown.
        HitArea(width, MakeBlow(Crit::ByChance));
        Destroy(Owner());
    }

private:
    Ref<SceneObject> _explosionObject;
};
DESCRIBE(AExplosive, _explosionObject)

// Flies to an enemy.
class AThrownExplosive : public AExplosive, public SpellTargeting {
    DESCRIBED_CLASS(AThrownExplosive, AExplosive)

protected:
    using AExplosive::AExplosive;
    // Replaces the random choice by the first living enemy. It applies only while the targeting
    // rules are not in force, and takes no notice of the ignored one.
    Ref<TroopController> SelectControlTarget(const Ref<TroopController>&) const override {
        return FirstEnemy();
    }
};
DESCRIBE(AThrownExplosive)

// Bounces once before it goes off.
class SpellGrenadeController : public AThrownExplosive {
    DESCRIBED_CLASS(SpellGrenadeController, AThrownExplosive)

public:
    SpellGrenadeController() : AThrownExplosive(ItemNames::GearGrenade) {}

    void OnFirstFrame() override {
        const auto target = ChooseTarget();
        // Without a target the spell goes away without an explosion.
        if (!target) return Destroy(Owner());
        Book(target);
        // A copy of the position, so the grenade does not follow a target that walks on. Both
        // jumps use it, which makes the second one a hop on the spot.
        const Vec3 goal = target->Owner()->Position();
        Jump(goal, _firstJumpHeight, _firstTime, _firstCurve).OnComplete([this, goal] {
            _groundImpactSource->SetActive(true);
            Jump(goal, _secondJumpHeight, _secondTime, _secondCurve).OnComplete([this] {
                Explode(Data<GrenadeComponent>().ImpactAOE);
            });
        });
    }

private:
    Tween Jump(Vec3 goal, float height, float seconds, const Easing& curve) {
        // A start above the goal adds to the height: with a height of 2, a start 3 above the goal
        // gives 5. A start 1 below it would give 1, so the plain 2 is kept.
        return Tween::Move(Owner(), goal, seconds)
            .AsJump(std::max(height, height + Owner()->Position().Y - goal.Y))
            .SetEase(curve);
    }

    Ref<SceneObject> _groundImpactSource;  // heard at the first landing
    Easing _firstCurve{Ease::Linear}, _secondCurve{Ease::Linear};
    float _firstTime = 2, _secondTime = 2;
    float _firstJumpHeight = 2, _secondJumpHeight = 2;
};
DESCRIBE(SpellGrenadeController, _groundImpactSource, _firstCurve, _firstTime, _firstJumpHeight, _secondCurve,
         _secondTime, _secondJumpHeight)

// Aims for a second, and flies to where its target will be then.
class SpellMissileController : public AThrownExplosive {
    DESCRIBED_CLASS(SpellMissileController, AThrownExplosive)

public:
    SpellMissileController() : AThrownExplosive(ItemNames::GearMissile) {}

    void OnFirstFrame() override {
        const auto target = ChooseTarget();
        if (!target) return Destroy(Owner());
        Book(target);
        // The lead covers the one second of turning plus the flight, 2 seconds with the default. A
        // target that cannot move is aimed at where it stands.
        const Vec3 aim = target->MovementController
                             ? target->MovementController->GetTargetLead(_movementSpeed + 1)
                             : target->Owner()->Position();
        const Vec3 way = aim - Owner()->Position();
        // The angle of atan2 counts from the X axis, but an unrotated missile points up, hence the
        // 90 degrees less. A way straight up gives 0 and one to the right gives -90.
        const float angle = std::atan2(way.Y, way.X) * 180 / std::numbers::pi_v<float> - 90;
        // Turning and growing share the first second, and the flight starts after both.
        TweenSequence()
            .Append(Tween::Rotate(Owner(), {0, 0, angle}, 1).SetEase(_rotationCurve))
            .Join(Tween::Scale(Owner(), Owner()->LocalScale() * (1 + _scalerAdder), 1))
            .Append(Tween::Move(Owner(), aim, _movementSpeed).SetEase(_motionCurve))
            .BindTo(this)
            .OnComplete([this] {
                // Released before Explode, which destroys the owner and its remaining parts.
                LeaveBehind(_rocketSystem, 2.5f);
                Explode(Data<MissileComponent>().ImpactAOE);
            });
    }

private:
    float _movementSpeed = 1;  // seconds of its flight
    float _scalerAdder = 0.25f;
    Ref<SceneObject> _rocketSystem;
    Easing _motionCurve{Ease::InQuad}, _rotationCurve{Ease::InOutQuad};
};
DESCRIBE(SpellMissileController, _movementSpeed, _scalerAdder, _rocketSystem, _motionCurve, _rotationCurve)

// Walks along the ground until it meets an enemy or the edge of the view.
class SpellTNTController : public AExplosive {
    DESCRIBED_CLASS(SpellTNTController, AExplosive)

public:
    SpellTNTController() : AExplosive(ItemNames::GearTNT) {}

    void OnFirstFrame() override {
        // The result is not needed: the charge walks in either case and just has to go when the
        // combat ends.
        EndWithCombat();
        // Read once, so a later move of the camera does not shift this edge.
        _rightBoundTarget = CameraManager2D::Instance()->GetRightBound();
        _targetEnemy = FirstEnemy();
    }

    void Update() override {
        const auto& tnt = Data<TNTComponent>();
        const float x = Owner()->Position().X + tnt.Speed * static_cast<float>(Clock::DeltaTime());
        Owner()->SetPosition({x, Owner()->Position().Y, Owner()->Position().Z});
        // The edge of the view is the goal while there is no living target. When the target has
        // died, a new one is looked up here but counts only from the next update on, and the
        // search repeats until somebody is found.
        float goal = _rightBoundTarget;
        if (_targetEnemy && _targetEnemy->IsAlive())
            goal = _targetEnemy->Owner()->Position().X;
        else
            _targetEnemy = FirstEnemy();
        // Compares the position after this step, so a fast charge that has passed its goal still
        // goes off.
        if (x >= goal) Explode(tnt.ImpactAOE);
    }

private:
    Ref<TroopController> _targetEnemy;
    float _rightBoundTarget = 0;
};
DESCRIBE(SpellTNTController)

}  // namespace ombrik
