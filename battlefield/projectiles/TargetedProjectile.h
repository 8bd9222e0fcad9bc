#pragma once

#include "battlefield/projectiles/AGenericProjectileLauncher.h"
#include "battlefield/projectiles/Trajectory.h"

namespace ombrik {

// The way to the next target.
struct BounceData {
    DESCRIBED_RECORD(BounceData)
    std::shared_ptr<const ATrajectoryData> Trajectory;
    float Duration = 0;  // seconds
};

class TargetedProjectile;
class TargetedProjectileSO : public AGenericProjectileData<TargetedProjectile, TargetedProjectileSO> {
    DESCRIBED_CLASS(TargetedProjectileSO, AProjectileData)

public:
    FlightType Movemement = FlightType::JUMP;
    Easing MotionCurve = Ease::Linear;
    float JumpHeight = 0;
    bool IsSpeedBase = false;  // then Duration is a speed
    float TweenMotionDuration = 0.5f;
    bool ShouldFaceDirection = false;
    ombrik::FaceDirection FaceDirection = ombrik::FaceDirection::RIGHT;
    float RandomWiggleX = 0;
    float AdditionalYOffsetFromEnemy = 0.5f;
    std::vector<Ref<SceneObject>> OnHitVFXs;
};

// Flies to one unit, follows it and hits it on arrival.
class TargetedProjectile : public ASetProjectile<TargetedProjectileSO> {
    DESCRIBED_CLASS(TargetedProjectile, AProjectile)

public:
    using ASetProjectile::ASetProjectile;

    bool TargetsAlly = false;  // the side of its last target

    void Launch(TroopController& target);
    // Sends it on to another target. When called during a hit, it keeps flying instead of ending.
    void Bounce(const BounceData& bounce, TroopController& target);
    void Dispose() override;

private:
    void Launch(TroopController& target, Tween motion);
    void Face(Vec3 movement);
    void Hit(const Ref<TroopController>& target);

    Tween _motion;
};

class TargetedProjectileLauncher : public AGenericProjectileLauncher<TargetedProjectile> {
    DESCRIBED_CLASS(TargetedProjectileLauncher, IProjectileLauncherData)

public:
    TroopParameter Target;

private:
    void Launch(TargetedProjectile& projectile, const LiveContext& context) const override;
};

}  // namespace ombrik
