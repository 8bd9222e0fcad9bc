#pragma once

#include "battlefield/actions/runtime/Action.h"
#include "battlefield/projectiles/PositionTracker.h"
#include "battlefield/projectiles/TargetedProjectile.h"
#include "battlefield/targeting/ITargeting.h"

namespace ombrik {

using OptionalProjectileContextParameter = AGenericOptionalParameter<std::shared_ptr<ProjectileContext>>;

// Fires a volley. What happens when a projectile starts, hits and arrives are lists of actions, each on a blackboard of
// the projectile.
class ProjectileActionData : public AActionData {
    AUTHORED_CLASS(ProjectileActionData, AActionData)

    std::shared_ptr<const IProjectileLauncherData> ProjectileLauncher;
    bool RotateProjectileIfEnemy = false;  // by a half turn
    bool CanBeClonedOrBounced = true;
    std::vector<Ref<SceneObject>> Prefabs;     // in turn
    std::vector<Ref<SceneObject>> NmyPrefabs;  // for enemies; if empty, they use Prefabs
    ActionDataList ActionsOnHit, ActionsOnStart, ActionsOnComplete;
    std::shared_ptr<const ITargeting> Targeting;  // runs before the volley; without a target nothing is fired
    OptionalIntParameter ProjectileFiredAmount{1};
    OptionalFloatParameter ProjectileDelay{0.1f};  // between two projectiles, in seconds
    OptionalProjectileContextParameter OriginContext;
    OptionalProjectileContextParameter SelfContext{std::make_shared<ProjectileContext>()};
    std::shared_ptr<const IPositionTrackerData> Spawning = std::make_shared<SourcePositionData>();
    GameObjectParameter ProjectileOutput;
    IntParameter ProjectileSpawnedCounter;
    Vector3Parameter ProjectileHitPositionOutput, ProjectileSpawnPositionOutput, ProjectileEndPositionOutput;
    TroopParameter TargetHitOutput;

    void OnRead() const;
};

}  // namespace ombrik
