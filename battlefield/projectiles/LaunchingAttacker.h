#pragma once

#include "battlefield/projectiles/ProjectileController.h"

namespace ombrik {

// A projectile that hits everybody whom it sweeps over, and may fly back to its sender, hitting them again.
class LaunchingAttacker : public ProjectileController {
    DESCRIBED_CLASS(LaunchingAttacker, ProjectileController)

public:
    Ref<SceneObject> SendingTransform;

    // `knockBackOverride` is ignored: the knockback is always that of the template.
    void Attack(Ref<TroopController> target, CharacterManager& targetManager, float randomWiggleX = 0,
                float knockBackOverride = -1) override;
    void SetDamage(double damage, float critMultiplier) override;
    void SetDamageMultiplierPerHit(double multiplier) { _damageMultiplierPerHit = multiplier; }

    void OnFirstFrame() override;
    void LateUpdate() override;

private:
    Ref<SceneObject> Moving() const { return _overrideTransform ? _overrideTransform : Owner(); }
    Vec3 EndOfWay(Vec3 target);
    void StartReturn(const Ref<TroopController>& target);
    void Hit(const Ref<TroopController>& troop);
    bool HasHit(const Ref<TroopController>& troop) const;
    bool IsSwept(const TroopController& troop) const;
    void Return();

    bool _faceTargetOnLaunch = false;
    bool _zeroOutY = true;  // height doesn't count
    bool _doUseMotionCurve = true;
    double _damageMultiplierPerHit = 1;
    double _minimumDamagePerHitMultiplierOfBase = 0;
    Ref<SceneObject> _overrideTransform;  // moves in place of its own object
    bool _pinEnemy = false;               // who is hit is taken along
    float _distanceAttack = 0;
    float _hitDistance = 1;
    bool _returnToSender = false;
    float _returnSpeed = 0, _returnAcceleration = 4;
    bool _doLimitDistance = true;
    float _overshootDistance = 0;

    Ref<CharacterManager> _managerUsed;
    bool _isReturning = false;
    double _minimumDamage = 0;
    Vec3 _returnPosition;
    Vec2 _trackingLastPosition;
    std::vector<Ref<TroopController>> _hitHealthControllers;  // on this leg of the flight
};

}  // namespace ombrik
