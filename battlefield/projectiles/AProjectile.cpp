/*
 * Holds what projectiles share: the context that they pass on, their disposal and the search for
 * the units that they touch. A projectile ends through Dispose, at once or after a delay, and
 * OnDestroy tells the listeners. The search goes through the crowd of each wanted side and leaves
 * it to the caller what a hit does.
 */
#include "battlefield/projectiles/AProjectile.h"

#include <algorithm>
#include <utility>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopController.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ProjectileContext, BounceBuffer, CloneBuffer, Scale)
DESCRIBE(AProjectile)
DESCRIBE(AProjectileData)
DESCRIBE(IProjectileLauncherData)

std::shared_ptr<ProjectileContext> ProjectileContext::Fuse(const ProjectileContext& other) const {
    // Counts add up and scales multiply: (1, 0, 2) and (2, 1, 0.5) give (3, 1, 1).
    return std::make_shared<ProjectileContext>(BounceBuffer + other.BounceBuffer,
                                               CloneBuffer + other.CloneBuffer, Scale * other.Scale);
}
std::string ProjectileContext::ToText() const {
    return Format("ProjectileContext {{ BounceBuffer = {0}, CloneBuffer = {1}, Scale = {2} }}", BounceBuffer,
                  CloneBuffer, Scale);
}
bool ProjectileContext::operator==(const ProjectileContext& other) const {
    return BounceBuffer == other.BounceBuffer && CloneBuffer == other.CloneBuffer && Scale == other.Scale;
}

AProjectile::AProjectile(Ref<SceneObject> object, std::shared_ptr<ProjectileContext> context)
    : Context(context ? std::move(context) : std::make_shared<ProjectileContext>()), _object(object) {}

Vec3 AProjectile::Position() const { return _object->Position(); }

void AProjectile::Dispose() {
    // Makes a second call do nothing, such as a delayed one that comes due after a direct one, so
    // OnDestroy is raised just once.
    if (std::exchange(_isDisposed, true)) return;
    _isFlying = false;
    OnDestroy.Raise(*this);
}

void AProjectile::DisposeAsync(float delay) {
    if (delay > 0)
        Tween::DelayedCall(delay, [this] { Dispose(); }).SetRealTime().BindTo(this);
    else
        Dispose();
}

void AProjectile::ApplyOnTouched(bool sourceIsAlly, TroopSide sides, Vec3 point, float radius,
                                 const std::function<void(TroopController&)>& hit) {
    for (const TroopSide side : {TroopSide::ALLY, TroopSide::ENEMY}) {
        // Turns a side as the source sees it into one of the battlefield. For a source that isn't
        // an ally, ALLY gives false == true, which is false: the manager of its own side.
        const auto manager = TroopHelper::GetCharacterManager(sourceIsAlly == (side == TroopSide::ALLY));
        if (!Has(sides, side) || !manager) continue;
        std::vector<CrowdEntry> touched;
        for (const CrowdEntry& entry : manager->NearEdges(point.X, radius)) {
            if (entry.Unit && entry.Unit->IsAlive() && TroopHelper::GetDistance(point, *entry.Unit) <= radius)
                touched.push_back(entry);
        }
        std::ranges::sort(touched, std::greater(), &CrowdEntry::Index);
        // The units were gathered before the first hit, and a hit may kill others among them, so
        // each is checked again.
        for (const CrowdEntry& entry : touched) {
            if (entry.Unit && entry.Unit->IsAlive()) hit(*entry.Unit);
        }
    }
}

}  // namespace ombrik
