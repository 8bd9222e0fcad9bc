/*
 * Moves a projectile by tween towards or past its target, and in each frame hits the living units
 * that its way has crossed since the frame before. Attack stores the manager and starts the tween;
 * LateUpdate then tests the manager's units against the stretch from _trackingLastPosition to the
 * present place. When the tween ends, an attacker that returns empties its list of hits, so the
 * same units can be hit again while Return moves it back step by step. Until Attack has set the
 * manager, no unit is tested.
 */
#include "battlefield/projectiles/LaunchingAttacker.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/units/TroopController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(LaunchingAttacker, _faceTargetOnLaunch, _zeroOutY, _doUseMotionCurve, _damageMultiplierPerHit,
         _minimumDamagePerHitMultiplierOfBase, (_overrideTransform, Optional), _pinEnemy, _distanceAttack,
         _hitDistance, _returnToSender, _returnSpeed, _returnAcceleration, _doLimitDistance,
         _overshootDistance)

void LaunchingAttacker::OnFirstFrame() { _trackingLastPosition = Vec2::Of(Moving()->Position()); }

void LaunchingAttacker::SetDamage(double damage, float critMultiplier) {
    ProjectileController::SetDamage(damage, critMultiplier);
    // Must follow the base call, which makes _damage negative: a damage of 100 with a multiplier
    // of 0.2 gives -100 and a limit of -20.
    _minimumDamage = _damage * _minimumDamagePerHitMultiplierOfBase;
}

void LaunchingAttacker::Attack(Ref<TroopController> target, CharacterManager& targetManager, float, float) {
    _managerUsed = &targetManager;
    const auto moving = Moving();
    const Vec3 aim = target->Owner()->Position();
    if (_faceTargetOnLaunch) FaceAlong(*moving, FaceDirection::RIGHT, {aim.X - moving->Position().X, 0, 0});
    if (!_doUseMotionCurve) return;
    const Vec3 end = EndOfWay(aim);
    if (_tweenMotionTime <= 0) return;
    const Tween motion = GetFlight().To(moving, end).BindTo(this);
    if (_returnToSender) motion.OnComplete([this, target] { StartReturn(target); });
}

// Without a limit the way ends _overshootDistance behind the target; with one it is
// _distanceAttack long, however far away the target is. From X 0 with a target at X 6, an
// overshoot of 2 ends at 8, while a limited distance of 4 ends at 4.
Vec3 LaunchingAttacker::EndOfWay(Vec3 target) {
    const Vec3 own = Moving()->Position();
    if (!_doLimitDistance) {
        const Vec3 end = target + Vec2::Of(target - own).Normalized() * _overshootDistance;
        return {end.X, end.Y, own.Z};
    }
    Vec2 way = Vec2::Of(target - (SendingTransform ? SendingTransform->Position() : own));
    if (_zeroOutY) way.Y = 0;
    _trackingLastPosition = Vec2::Of(own);
    return own + way.Normalized() * _distanceAttack;
}

void LaunchingAttacker::StartReturn(const Ref<TroopController>& target) {
    _isReturning = true;
    // The target of the launch gets its hit at the turn even if the sweep missed it. The list is
    // emptied only afterwards, so this hit belongs to the outward leg.
    if (target && !HasHit(target)) Hit(target);
    _hitHealthControllers.clear();
}

void LaunchingAttacker::Hit(const Ref<TroopController>& troop) {
    ExecuteAttack(troop, _managerUsed);
    // The smaller of two negative numbers is the greater harm, so the limit stops the decline:
    // -100 with a multiplier of 0.5 and a limit of -20 goes -100, -50, -25, -20. It changes after
    // the attack, so the first unit takes the full damage.
    _damage = std::min(_damage * _damageMultiplierPerHit, _minimumDamage);  // both are negative
    _hitHealthControllers.push_back(troop);
}

bool LaunchingAttacker::HasHit(const Ref<TroopController>& troop) const {
    return std::ranges::find(_hitHealthControllers, troop) != _hitHealthControllers.end();
}

// Also finds units that it has passed between two frames.
bool LaunchingAttacker::IsSwept(const TroopController& troop) const {
    constexpr float step = 0.1f;
    constexpr float longest = 1000;  // if it moves farther in one frame it has left the world
    Vec2 place = Vec2::Of(troop.Owner()->Position());
    if (const auto structure = troop.Owner()->GetComponent<EnemyStructureController>())
        place.X -= structure->OriginOffsetForDamage();
    const Vec2 end = Vec2::Of(Moving()->Position());
    const Vec2 way = end - _trackingLastPosition;
    const float length = way.Length() < longest ? way.Length() : 0;
    // For a length of 0.25 this tests the points at 0.1 and 0.2 and then the end itself. A length
    // of 0 tests just the end and never divides by it.
    for (float walked = step;; walked += step) {
        const Vec2 sample = walked < length ? _trackingLastPosition + way * (walked / length) : end;
        if (std::abs(sample.X - place.X) <= _hitDistance &&
            (_zeroOutY || std::abs(sample.Y - place.Y) <= _hitDistance))
            return true;
        if (walked >= length) return false;
    }
}

void LaunchingAttacker::LateUpdate() {
    if (SendingTransform) _returnPosition = SendingTransform->Position() + Vec3{0, 0.5f, 0};
    if (_managerUsed) {
        // Walks over a copy, so that a hit which changes the manager's list can't upset the loop.
        for (const auto& troop : std::vector(_managerUsed->AllCharacters())) {
            if (troop && troop->IsAlive() && !HasHit(troop) && IsSwept(*troop)) Hit(troop);
        }
    }
    const Vec2 place = Vec2::Of(Moving()->Position());
    // Pinned units move by the same step as the projectile, so they keep their distance from it.
    // This needs the old _trackingLastPosition, as the sweep above does, so that is renewed only
    // afterwards.
    if (_pinEnemy) {
        for (const auto& troop : _hitHealthControllers) {
            if (troop)
                troop->Owner()->SetPosition(troop->Owner()->Position() + (place - _trackingLastPosition));
        }
    }
    _trackingLastPosition = place;
    if (_isReturning) Return();
}

void LaunchingAttacker::Return() {
    const auto seconds = static_cast<float>(Clock::DeltaTime());
    const Vec3 way = _returnPosition - Moving()->Position();
    // Never steps past the goal: at speed 6, with 0.5 seconds and 2 left to go, the step is 2 and
    // not 3.
    const float step = std::min(_returnSpeed * seconds, way.Length());
    Moving()->SetPosition(Moving()->Position() + way.Normalized() * step);
    _returnSpeed += _returnAcceleration * seconds;
    if (Vec2::Of(_returnPosition - Moving()->Position()).Length() < 0.1f) Destroy(Owner());
}

}  // namespace ombrik
