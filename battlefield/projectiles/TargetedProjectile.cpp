/*
 * Moves a projectile to a unit with a tween and turns the end of that tween into a hit. A first
 * launch and a bounce both end in the private Launch, which replaces the running tween and ties
 * Hit to the completion of the new one. Hit raises the events, and a listener may call Bounce from
 * there. The flag _isFlying then decides whether the projectile flies on or is disposed of.
 */
#include "battlefield/projectiles/TargetedProjectile.h"

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/projectiles/PositionTracker.h"
#include "battlefield/units/TroopController.h"
#include "common/pooling/ResourceManager.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(BounceData, Trajectory, Duration)
DESCRIBE(TargetedProjectileSO, Movemement, MotionCurve, JumpHeight, IsSpeedBase, TweenMotionDuration,
         ShouldFaceDirection, FaceDirection, RandomWiggleX, AdditionalYOffsetFromEnemy, OnHitVFXs)
DESCRIBE(TargetedProjectile)
DESCRIBE(TargetedProjectileLauncher, _projectileData, _usePooling, Target)

void TargetedProjectile::Launch(TroopController& target) {
    const TargetedProjectileSO& settings = *_settings;
    const Flight flight{.Movement = settings.Movemement,
                        .MotionCurve = settings.MotionCurve,
                        .JumpHeight = settings.JumpHeight,
                        .IsSpeedBased = settings.IsSpeedBase,
                        .Duration = settings.TweenMotionDuration,
                        .AdditionalYOffset = settings.AdditionalYOffsetFromEnemy,
                        .WiggleX = settings.RandomWiggleX};
    Launch(target, flight.To(GameObject(), target, [this](Vec3 movement) { Face(movement); }));
}

void TargetedProjectile::Bounce(const BounceData& bounce, TroopController& target) {
    if (IsDisposed()) return;
    // The end point is read once here, so a bounce goes to where the aim point was at its start,
    // even if the unit walks on.
    const Tween motion =
        TrajectoryExtensions::CreateTween(bounce.Trajectory->CreateTrajectory(), GameObject(), Position(),
                                          AimPointOf(target)->Position(), bounce.Duration);
    // Keeps the position of the previous update, because Face needs the step and not the place.
    motion.OnUpdate([this, last = Position()]() mutable {
        Face(Position() - last);
        last = Position();
    });
    ++Context->BounceBuffer;
    Launch(target, motion);
}

void TargetedProjectile::Launch(TroopController& target, Tween motion) {
    // The old tween has to stop first, or two of them would move the same object.
    _motion.Kill();
    _isFlying = true;
    TargetsAlly = target.IsAlly();
    _motion = std::move(motion);
    _motion.OnComplete([this, target = Ref(&target)] { Hit(target); });
}

void TargetedProjectile::Face(Vec3 movement) {
    if (_settings->ShouldFaceDirection && Display::IsOpen())
        FaceAlong(*GameObject(), _settings->FaceDirection, movement);
}

void TargetedProjectile::Hit(const Ref<TroopController>& target) {
    // Keeps the projectile alive to the end of this method, even if a listener gives up the last
    // other reference to it.
    const auto self = shared_from_this();
    // Cleared before the events, so that if it is true after them, a listener has launched the
    // projectile again.
    _isFlying = false;
    if (Display::IsOpen()) {
        for (const auto& effect : _settings->OnHitVFXs) ResourceManager::SpawnFromPool(effect, Position());
    }
    OnHit.Raise(target);
    OnComplete.Raise();
    if (!_isFlying) Dispose();
}

void TargetedProjectile::Dispose() {
    _motion.Kill();  // otherwise it would move the object in its next use
    if (GameObject()) GameObject()->SetActive(false);
    AProjectile::Dispose();
}

void TargetedProjectileLauncher::Launch(TargetedProjectile& projectile, const LiveContext& context) const {
    const auto target = context.Parameters->GetParameter(Target);
    // Without a target or a source view the projectile is given back at once, since no tween would
    // ever end it.
    if (target && !context.References.IsSourceViewNull())
        projectile.Launch(*target);
    else
        projectile.Dispose();
}

}  // namespace ombrik
