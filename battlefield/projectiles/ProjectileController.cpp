/*
 * Flies an object to a unit by tween and turns its arrival into sound, damage, freezing and
 * spawned effects. Attack starts the flight, its end calls OnArrival, and that calls
 * ExecuteAttack, which goes on to HitOne or to HitArea, which calls HitOne for each victim. The
 * damage is read only when the hit happens, so SetDamage may follow Attack as long as the flight
 * hasn't ended. Subclasses can skip the flight and call ExecuteAttack themselves, even several
 * times if the projectile isn't destroyed by a hit.
 */
#include "battlefield/projectiles/ProjectileController.h"

#include <algorithm>
#include <cmath>

#include "battlefield/effects/GroundAOEEffect.h"
#include "battlefield/effects/SimpleDOTController.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopController.h"
#include "common/components/AudioSourceVariable.h"
#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ProjectileController, _destroyOnEnemyHit, _doKnockback, _knockBack, _tweenMotionTime, _motionCurve,
         (_impactSource, Optional), (_launchSource, Optional), _thisMovementType, _jumpHeight,
         _additionalYOffsetFromEnemy, _speedBasedMotion, _faceForwardOnPath, _objectsToEnableOnHit,
         _deparentOnEnemyHit, _objectsToSpawnAndTryApplyToHitEnemy, _faceForwardDirection, _isAOE, _aoeRange,
         (_aoePrefab, Optional), _splitDamage, _totalDamageMultiplierIfSplit, _maxTargetsInAOE,
         _freezeDuration, OnProjectileHit)

namespace {

Ref<TroopController> FurthestForward(CharacterManager& manager, float x) {
    return manager.GetFurthestForward({.X = x});
}
// Taking the objects out of their parent lets them outlive the projectile, which is destroyed
// right afterwards.
void ShowAlone(const std::vector<Ref<SceneObject>>& objects) {
    for (const auto& object : objects) {
        if (!object) continue;
        object->SetActive(true);
        object->SetParent(nullptr, true);
    }
}

}  // namespace

void ProjectileController::OnCreated() {
    // A slow effect on the same object listens to the hit event, which ExecuteAttack raises before
    // it deals the damage.
    if (const auto slow = Owner()->GetComponent<SlowEffect>())
        OnProjectileHit.Add(&*slow, &SlowEffect::ApplySlow);
}

void ProjectileController::OnDestroyed() { Tween::KillAll(Owner()); }

Flight ProjectileController::GetFlight() const {
    return {.Movement = _thisMovementType,
            .MotionCurve = _motionCurve,
            .JumpHeight = _jumpHeight,
            .IsSpeedBased = _speedBasedMotion,
            .Duration = _tweenMotionTime,
            .AdditionalYOffset = _additionalYOffsetFromEnemy};
}

void ProjectileController::Attack(Ref<TroopController> target, CharacterManager& targetManager,
                                  float randomWiggleX, float knockBackOverride) {
    if (_launchSource) _launchSource->Play();
    // Any value but -1 replaces the template's: 2 switches the knockback on with distance 2, and 0
    // switches it off.
    if (knockBackOverride != -1) {
        _knockBack = knockBackOverride;
        _doKnockback = knockBackOverride > 0;
    }
    Flight flight = GetFlight();
    flight.WiggleX = randomWiggleX;
    const auto face = [this](Vec3 movement) {
        if (_faceForwardOnPath) FaceAlong(*Owner(), _faceForwardDirection, movement);
    };
    // The arrival comes after this call has returned, so the target and the manager are captured
    // as Refs that can be tested then, not as plain references.
    flight.To(Owner(), *target, face).BindTo(this).OnComplete([this, target, manager = Ref(&targetManager)] {
        OnArrival(target, manager);
    });
}

void ProjectileController::SetDamage(double damage, float critMultiplier) {
    // Both 100 and -100 become -100; HitOne deals damage only when it is below 0.
    _damage = -std::abs(damage);
    _critMultiplier = critMultiplier;
}

void ProjectileController::OnArrival(Ref<TroopController> target, const Ref<CharacterManager>& manager) {
    const float x = Owner()->Position().X;
    // If the target is gone by now, the manager's furthest unit, reckoned from this X, takes its
    // place. Either one counts only within 1 in X: with the projectile at 5, a unit at 6 is hit
    // and one at 6.5 isn't. Without a target the attack still goes on, so the impact and an area
    // hit happen all the same.
    if (!target && manager) target = FurthestForward(*manager, x);
    if (target && std::abs(target->Owner()->Position().X - x) > 1) target = nullptr;
    LeaveParticles();
    ExecuteAttack(target, manager);
}

// Detaches the particles, so that they fade at their place.
void ProjectileController::LeaveParticles() {
    for (const auto& particles : Owner()->GetComponentsInChildren<ParticleSystem>()) {
        // Those on the projectile's own object can't be detached from it, and the tagged ones are
        // meant to vanish with it.
        if (particles->Owner()->Tag() == "DestroyWithProjectile" || particles->Owner() == Owner()) continue;
        particles->Loop = false;
        particles->Stop();
        particles->DestroysItself = true;
        particles->Owner()->SetParent(nullptr, true);
    }
}

void ProjectileController::PlayImpact() {
    // Plays only while the source is a direct child. The first call detaches it, so further hits
    // of the same projectile pass over it in silence.
    if (!_impactSource || _impactSource->Owner()->Parent() != Owner()) return;
    // Has to leave the projectile before it plays, because ExecuteAttack may deactivate and
    // destroy the projectile next.
    _impactSource->Owner()->SetParent(nullptr, true);
    _impactSource->Play();
    Destroy(_impactSource->Owner(), 3);
}

void ProjectileController::ExecuteAttack(const Ref<TroopController>& target,
                                         const Ref<CharacterManager>& manager) {
    // Without a manager nothing happens at all: the projectile isn't even destroyed.
    if (!manager) return;
    PlayImpact();
    if (_destroyOnEnemyHit) {
        ShowAlone(_deparentOnEnemyHit);
        Tween::KillAll(Owner());
        Owner()->SetActive(false);
        // HitArea, HitOne and ApplyTemplates still read the owner after this, so the object must
        // last until the end of the call.
        Destroy(Owner());
    } else {
        _faceForwardOnPath = false;
        for (const auto& object : _objectsToEnableOnHit) object->SetActive(true);
    }
    // Raised once per attack with the unit aimed at, also for an area hit, whose other victims
    // aren't reported here.
    OnProjectileHit.Raise(target);
    if (_isAOE)
        HitArea(*manager);
    else
        HitOne(target, _damage);
}

void ProjectileController::HitArea(CharacterManager& manager) {
    const Vec3 place = Owner()->Position();
    const auto distance = [&](const Ref<TroopController>& troop) {
        return std::abs(troop->Owner()->Position().X - place.X);
    };
    // All victims are collected before the first is hit, so a unit that dies on the way changes
    // neither the loop nor the number by which the damage is split.
    std::vector<Ref<TroopController>> victims;
    for (const auto& troop : manager.AllCharacters()) {
        if (troop && distance(troop) <= _aoeRange) victims.push_back(troop);
    }
    if (_maxTargetsInAOE > 0 && static_cast<int>(victims.size()) > _maxTargetsInAOE) {
        // Keeps the nearest ones, and among equal distances those that the manager lists first.
        // With a limit of 3 and distances of 2, 0.5, 1 and 3, the unit at 3 is left out.
        std::ranges::stable_sort(victims, {}, distance);
        victims.resize(static_cast<std::size_t>(_maxTargetsInAOE));
    }
    if (_aoePrefab) Instantiate(_aoePrefab, place)->SetActive(true);
    double damage = _damage;
    // The multiplier counts only when there is something to split: -90 with a multiplier of 1.5
    // gives three victims -45 each, but a single one -90. The test for victims also prevents a
    // division by 0.
    if (_splitDamage && !victims.empty())
        damage *=
            (victims.size() > 1 ? _totalDamageMultiplierIfSplit : 1) / static_cast<double>(victims.size());
    for (const auto& victim : victims) HitOne(victim, damage);
}

void ProjectileController::HitOne(const Ref<TroopController>& target, double damage) {
    if (!target) return;
    const Vec2 from = Vec2::Of(Owner()->Position());
    // A single target gets the effects before the damage, victims of an area after it. The attack
    // may remove the unit, so the target is tested again after it.
    if (!_isAOE) ApplyTemplates(*target);
    if (damage < 0) {
        TroopCombatController::ApplyAttack(target, {.Damage = damage,
                                                    .CritMultiplier = _critMultiplier,
                                                    .Knockback = {.Distance = _doKnockback ? _knockBack : 0,
                                                                  .OnlyTowardsTheirSide = _isAOE,
                                                                  .From = _isAOE ? &from : nullptr}});
    }
    if (_isAOE && target) ApplyTemplates(*target);
    if (_freezeDuration > 0 && target) target->FreezeThis(_freezeDuration);
}

void ProjectileController::ApplyTemplates(TroopController& troop) {
    if (!IsInCombat()) return;
    const auto spell = Owner()->GetComponent<IDOTController>();
    for (const auto& of : _objectsToSpawnAndTryApplyToHitEnemy) {
        const auto copy = Instantiate(of, troop.Owner()->Position(), {}, troop.Owner());
        const auto effect = copy->GetComponent<SimpleDOTController>();
        if (!effect) continue;
        // If the projectile carries a spell's controller, the first template with a
        // SimpleDOTController takes its values from that spell, and the remaining templates aren't
        // spawned. It gets the whole _damage, not the share that HitArea worked out.
        if (spell) {
            effect->Initialize(spell->DotComponent(), _damage, spell->ID(), false);
            effect->Attach(troop);
            return;
        }
        // Listeners meet the effect before it takes over the values of its template and is
        // attached.
        OnDOTSpawned.Raise(*effect);
        effect->Initialize(*of->GetComponent<SimpleDOTController>());
        effect->Attach(troop);
    }
}

}  // namespace ombrik
