/*
 * Creates projectiles, keeps them in a map by their ids and has them updated until they are done.
 * Spawning takes an object from the pool or makes a new one, lets the data build the projectile
 * around it, registers it for updates and listens to its OnDestroy. That event leads to
 * DespawnProjectile, which undoes these steps and hands the object to the pool.
 */
#include "battlefield/projectiles/ProjectileService.h"

#include "common/pooling/PoolSystem.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ProjectileService, _updateService)

namespace {

// Listeners may hold the projectile, which holds them: this breaks the circle.
void ForgetListeners(AProjectile& projectile) {
    projectile.OnHit.RemoveAll();
    projectile.OnComplete.RemoveAll();
    projectile.OnDestroy.RemoveAll();
}

}  // namespace

ProjectileService::~ProjectileService() {
    for (const auto& [id, projectile] : _projectiles) ForgetListeners(*projectile);
}

std::shared_ptr<AProjectile> ProjectileService::SpawnProjectile(IProjectileData& data,
                                                                const ProjectileToSpawn& spawn) {
    const auto object = spawn.UsePooling
                            ? PoolSystem::Spawn(spawn.Template, spawn.Position, spawn.Rotation, spawn.Parent)
                            : Instantiate(spawn.Template, spawn.Position, spawn.Rotation, spawn.Parent);
    // Starts from the template's scale and not from the object's own, so a pooled object doesn't
    // grow with each use: a template of 2 with a context of 1.5 gives 3 every time.
    if (spawn.Context) object->SetLocalScale(spawn.Template->LocalScale() * spawn.Context->Scale);
    const auto projectile = data.CreateProjectile(object, spawn.Context);
    _projectiles.emplace(projectile->InstanceId(), projectile);
    _updateService->Register(&*projectile);
    projectile->OnDestroy.Add(this, &ProjectileService::DespawnProjectile);
    return projectile;
}

std::shared_ptr<AProjectile> ProjectileService::SpawnProjectileAtParent(IProjectileData& data,
                                                                        ProjectileToSpawn spawn) {
    if (!spawn.Parent) {
        Log::Error(Format("[{0}] Cannot spawn projectile: parent transform is null", Name()));
        return nullptr;
    }
    // Replaces whatever place and rotation the caller gave; `spawn` is a copy, so his own stays as
    // it was.
    spawn.Position = spawn.Parent->Position();
    spawn.Rotation = spawn.Parent->Rotation();
    return SpawnProjectile(data, spawn);
}

void ProjectileService::DespawnProjectile(AProjectile& projectile) {
    // Taking the entry out first makes a second call for the same projectile end at the next line,
    // while `taken` keeps it alive until this function returns.
    const auto taken = _projectiles.extract(projectile.InstanceId());  // its own functions may still run
    if (!taken) return;
    _updateService->Unregister(&projectile);
    ForgetListeners(projectile);
    PoolSystem::Despawn(projectile.GameObject());
}

void ProjectileService::DespawnAll() {
    // Loops over a copy, since disposing of a projectile can bring about DespawnProjectile, which
    // removes entries from the real map.
    for (const auto& [id, projectile] : std::map(_projectiles)) projectile->Dispose();
    _projectiles.clear();
}

Task<> ProjectileService::ShutdownAsync() {
    DespawnAll();
    return Task<>::Completed();
}

}  // namespace ombrik
