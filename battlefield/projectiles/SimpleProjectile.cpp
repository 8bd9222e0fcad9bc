// A projectile that flies straight on at a fixed speed, and hits everybody near its way.

#include <set>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/projectiles/AGenericProjectileLauncher.h"
#include "battlefield/units/TroopController.h"
#include "platform/core/Clock.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class SimpleProjectile;
class SimpleProjectileSO : public AGenericProjectileData<SimpleProjectile, SimpleProjectileSO> {
    DESCRIBED_CLASS(SimpleProjectileSO, AProjectileData)

public:
    bool ShouldFaceDirection = false;
    // The type is written with its namespace because the field has the same name and would hide
    // it.
    ombrik::FaceDirection FaceDirection = ombrik::FaceDirection::RIGHT;
    float HitRadius = 0;
    float Speed = 0;
    float LifeTime = 0;      // seconds
    float DestroyDelay = 0;  // seconds that it stays after its flight
};

// Stays where it is until Launch. From then on each Update moves it, reports the units that it
// touches through OnHit, and ends the flight once its time is over or its hits are used up. It
// deals no damage itself: that is left to the listeners.
class SimpleProjectile : public ASetProjectile<SimpleProjectileSO>, public IUpdate {
    DESCRIBED_CLASS(SimpleProjectile, AProjectile)

public:
    using ASetProjectile::ASetProjectile;

    // The direction isn't normalized, so its length multiplies the speed: (2, 0, 0) at a speed of
    // 3 covers 6 per second. With a hitAmount of 0 it makes a single step, hits nobody and ends in
    // the first Update.
    void Launch(bool isAlly, TroopSide hitLayer, Vec3 direction, int hitAmount) {
        _isAlly = isAlly;
        _hitLayer = hitLayer;
        _direction = direction;
        _hitAmount = hitAmount;
        _endLifetime = Clock::Time() + _settings->LifeTime;
        _isFlying = true;
    }

    void Update(float seconds) override {
        if (!_isFlying) return;
        const Vec3 movement = _direction * (_settings->Speed * seconds);
        GameObject()->SetPosition(Position() + movement);
        if (_settings->ShouldFaceDirection) FaceAlong(*GameObject(), _settings->FaceDirection, movement);
        if (_hitAmount > 0) {
            ApplyOnTouched(_isAlly, _hitLayer, Position(), _settings->HitRadius,
                           [this](TroopController& troop) {
                               // Several units may be touched in one pass, so the hits left are
                               // checked for each: with 1 left and two units in reach, only the
                               // first counts. The insertion stands last, so a unit is noted only
                               // when it really uses up a hit, and never uses up a second one.
                               if (!_isFlying || _hitAmount < 1 || !_hits.insert(troop.InstanceId()).second)
                                   return;
                               --_hitAmount;
                               OnHit.Raise(&troop);
                           });
        }
        if (!_isFlying || (Clock::Time() < _endLifetime && _hitAmount > 0)) return;
        // Cleared before the listeners are called, so that further updates during the DestroyDelay
        // neither move the projectile nor complete it again.
        _isFlying = false;
        OnComplete.Raise();
        DisposeAsync(_settings->DestroyDelay);
    }

private:
    bool _isAlly = false;
    TroopSide _hitLayer{};
    Vec3 _direction;
    int _hitAmount = 0;  // hits left
    double _endLifetime = 0;
    std::set<int> _hits;  // by their ids
};
DESCRIBE(SimpleProjectileSO, ShouldFaceDirection, FaceDirection, HitRadius, Speed, LifeTime, DestroyDelay)
DESCRIBE(SimpleProjectile)

class SimpleProjectileLauncher : public AGenericProjectileLauncher<SimpleProjectile> {
    DESCRIBED_CLASS(SimpleProjectileLauncher, IProjectileLauncherData)

private:
    // The inputs are read once, at the launch, so later changes to the parameters don't steer a
    // projectile in flight.
    void Launch(SimpleProjectile& projectile, const LiveContext& context) const override {
        projectile.Launch(context.References.Source->IsAlly(), _hitLayer,
                          _directionInput.GetValue(*context.Parameters),
                          _hitAmountInput.GetValue(*context.Parameters));
    }

    TroopSide _hitLayer = TroopSide::ENEMY;
    OptionalVector3Parameter _directionInput;
    OptionalIntParameter _hitAmountInput;
};
DESCRIBE(SimpleProjectileLauncher, _projectileData, _usePooling, _hitLayer, _directionInput, _hitAmountInput)

}  // namespace ombrik
