#pragma once

#include <map>
#include <memory>

#include "battlefield/projectiles/AProjectile.h"
#include "framework/Inject.h"
#include "framework/UpdateService.h"

namespace ombrik {

// Owns all projectiles of the battle, from their start until they are taken back.
class ProjectileService : public Service, public IShutdown, public ISceneAwareService {
    DESCRIBED_CLASS(ProjectileService, Service)

public:
    ~ProjectileService() override;
    std::shared_ptr<AProjectile> SpawnProjectile(IProjectileData& data, const ProjectileToSpawn& spawn);
    // Raises an InvalidOperationError when the data make another kind of projectile.
    template <class T>
    std::shared_ptr<T> SpawnProjectile(IProjectileData& data, const ProjectileToSpawn& spawn) {
        auto projectile = std::dynamic_pointer_cast<T>(SpawnProjectile(data, spawn));
        if (!projectile) throw InvalidOperationError("These data make another kind of projectile.");
        return projectile;
    }
    // Spawns it where its parent is. Returns null, with an error in the log, when there is no parent.
    std::shared_ptr<AProjectile> SpawnProjectileAtParent(IProjectileData& data, ProjectileToSpawn spawn);
    void DespawnAll();
    std::size_t Count() const { return _projectiles.size(); }

    Task<> ShutdownAsync() override;
    void OnBeforeSceneUnloaded(const std::string&) override { DespawnAll(); }

private:
    void DespawnProjectile(AProjectile& projectile);

    std::map<int, std::shared_ptr<AProjectile>> _projectiles;  // by id: the newest is last
    Inject<UpdateService> _updateService;
};

}  // namespace ombrik
