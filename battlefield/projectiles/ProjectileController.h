#pragma once

#include <vector>

#include "battlefield/projectiles/Flight.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AudioSourceVariable;
class CharacterManager;
class SimpleDOTController;

// What a spell throws: it flies to a unit and then hits it, or everybody around. Whoever creates one says at once whom to
// attack and how hard:
//
//     projectile->Attack(target, *enemies);
//     projectile->SetDamage(100, 1);
//
class ProjectileController : public Component {
    DESCRIBED_CLASS(ProjectileController, Component)

public:
    AuthoredEvent<Ref<TroopController>> OnProjectileHit;  // null when there is nobody left to hit
    Event<SimpleDOTController&> OnDOTSpawned;

    // A knockback of -1 keeps that of the template.
    virtual void Attack(Ref<TroopController> target, CharacterManager& targetManager, float randomWiggleX = 0,
                        float knockBackOverride = -1);
    virtual void SetDamage(double damage, float critMultiplier);  // whatever its sign
    void SetAOE(float size) { _aoeRange = size * 0.5f; }
    double Damage() const { return _damage; }
    float CritMultiplier() const { return _critMultiplier; }

    void OnCreated() override;
    void OnDestroyed() override;

protected:
    // Hits now.
    virtual void ExecuteAttack(const Ref<TroopController>& target, const Ref<CharacterManager>& manager);
    Flight GetFlight() const;

    bool _destroyOnEnemyHit = true;
    bool _doKnockback = false;
    float _knockBack = 0;
    double _damage = 0;  // below 0: harm
    float _tweenMotionTime = 0.5f;

private:
    void OnArrival(Ref<TroopController> target, const Ref<CharacterManager>& manager);
    void HitArea(CharacterManager& manager);
    void HitOne(const Ref<TroopController>& target, double damage);
    void ApplyTemplates(TroopController& troop);
    void PlayImpact();
    void LeaveParticles();

    Easing _motionCurve;
    Ref<AudioSourceVariable> _impactSource, _launchSource;
    FlightType _thisMovementType{};
    float _jumpHeight = 0;
    float _additionalYOffsetFromEnemy = 0.5f;
    bool _speedBasedMotion = false;
    bool _faceForwardOnPath = false;
    std::vector<Ref<SceneObject>> _objectsToEnableOnHit;  // if the projectile stays after the hit
    std::vector<Ref<SceneObject>> _deparentOnEnemyHit;    // what it leaves behind when it goes
    std::vector<Ref<SceneObject>> _objectsToSpawnAndTryApplyToHitEnemy;
    FaceDirection _faceForwardDirection = FaceDirection::RIGHT;
    bool _isAOE = false;
    float _aoeRange = 0;  // to each side
    Ref<SceneObject> _aoePrefab;
    bool _splitDamage = false;
    float _totalDamageMultiplierIfSplit = 1;
    int _maxTargetsInAOE = 3;  // 0: no limit
    float _freezeDuration = 0;
    float _critMultiplier = 1;
};

}  // namespace ombrik
