#pragma once

#include <functional>
#include <memory>
#include <string>

#include "battlefield/actions/runtime/Live.h"
#include "battlefield/projectiles/Flight.h"
#include "battlefield/units/TroopHelper.h"
#include "framework/IService.h"
#include "platform/content/Asset.h"

namespace ombrik {

// What a projectile hands on to the projectiles that it creates.
struct ProjectileContext : public Described {
    DESCRIBED_CLASS(ProjectileContext, Described)

public:
    int BounceBuffer = 0;  // how often it has bounced
    int CloneBuffer = 0;   // how often it was copied
    float Scale = 1;

    ProjectileContext() = default;
    ProjectileContext(int bounces, int clones, float scale)
        : BounceBuffer(bounces), CloneBuffer(clones), Scale(scale) {}
    std::shared_ptr<ProjectileContext> Fuse(const ProjectileContext& other) const;
    std::string ToText() const;
    bool operator==(const ProjectileContext& other) const;
};

// Something that flies by itself, and tells whom it hits and when it has arrived. Then the ProjectileService,
// which owns it, takes it back. Content says how it flies (an AProjectileData) and who starts it (a launcher).
class AProjectile : public Object, public std::enable_shared_from_this<AProjectile> {
    DESCRIBED_CLASS(AProjectile, Object)

public:
    AProjectile(Ref<SceneObject> object, std::shared_ptr<ProjectileContext> context);

    Event<Ref<TroopController>> OnHit;  // null when the unit has gone meanwhile
    Event<> OnComplete;
    Event<AProjectile&> OnDestroy;

    const Ref<SceneObject>& GameObject() const { return _object; }
    Vec3 Position() const;
    const std::shared_ptr<ProjectileContext> Context;

    // Ends the projectile at once. OnHit and OnComplete aren't raised.
    virtual void Dispose();
    bool IsDisposed() const { return _isDisposed; }
    // Disposes of it after that many seconds of real time.
    void DisposeAsync(float delay);

protected:
    // Calls `hit` for each living unit of those sides, as seen from the source, that is within the radius. Height does not
    // count. The units of each side are visited from the last that joined to the first.
    static void ApplyOnTouched(bool sourceIsAlly, TroopSide sides, Vec3 point, float radius,
                               const std::function<void(TroopController&)>& hit);

    bool _isFlying = false;  // from its launch to its arrival

private:
    const Ref<SceneObject> _object;
    bool _isDisposed = false;
};

// How a projectile flies.
class IProjectileData {
public:
    virtual ~IProjectileData() = default;
    virtual std::shared_ptr<AProjectile> CreateProjectile(Ref<SceneObject> object,
                                                          std::shared_ptr<ProjectileContext> context) = 0;
};
class AProjectileData : public Asset, public IProjectileData {
    DESCRIBED_CLASS(AProjectileData, Asset)
};

// A kind of projectile, and the asset that says how those of the kind fly.
template <class TSettings>
class ASetProjectile : public AProjectile {
public:
    ASetProjectile(Ref<TSettings> settings, Ref<SceneObject> object,
                   std::shared_ptr<ProjectileContext> context)
        : AProjectile(object, std::move(context)), _settings(settings) {}

protected:
    const Ref<TSettings> _settings;
};
template <class TProjectile, class TSelf>
class AGenericProjectileData : public AProjectileData {
public:
    std::shared_ptr<AProjectile> CreateProjectile(Ref<SceneObject> object,
                                                  std::shared_ptr<ProjectileContext> context) override {
        return std::make_shared<TProjectile>(static_cast<TSelf*>(this), object, std::move(context));
    }
};

// What a projectile begins with.
struct ProjectileToSpawn {
    Ref<SceneObject> Template;
    std::shared_ptr<ProjectileContext> Context;  // null: a new one
    Vec3 Position;
    Quaternion Rotation;
    Ref<SceneObject> Parent;
    bool UsePooling = false;
};

// Spawns a projectile and sends it off. It reads its targets and values from the blackboard.
class IProjectileLauncherData : public Described {
    DESCRIBED_CLASS(IProjectileLauncherData, Described)

public:
    virtual std::shared_ptr<AProjectile> SpawnAndLaunch(ProjectileToSpawn spawn,
                                                        const LiveContext& context) const = 0;
};

}  // namespace ombrik
