#pragma once

#include "battlefield/projectiles/ProjectileService.h"
#include "framework/BaseGameContext.h"

namespace ombrik {

// Base of the launchers of one kind of projectile. Their DESCRIBE lines name `_projectileData, _usePooling` and their own.
template <class TProjectile>
class AGenericProjectileLauncher : public IProjectileLauncherData {
public:
    std::shared_ptr<AProjectile> SpawnAndLaunch(ProjectileToSpawn spawn,
                                                const LiveContext& context) const override {
        spawn.UsePooling = _usePooling;
        const auto projectile =
            BaseGameContext::Get<ProjectileService>()->SpawnProjectile<TProjectile>(*_projectileData, spawn);
        Launch(*projectile, context);
        return projectile;
    }

protected:
    virtual void Launch(TProjectile& projectile, const LiveContext& context) const = 0;

    Ref<AProjectileData> _projectileData;
    bool _usePooling = false;
};

}  // namespace ombrik
