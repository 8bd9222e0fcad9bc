// Stays where it is while its animation plays, and hits whom the animated part touches.

#include <set>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/projectiles/ProjectileService.h"
#include "battlefield/units/TroopController.h"
#include "framework/BaseGameContext.h"
#include "platform/core/Clock.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Its time runs from its creation, not from its launch, and lasts as long as the animation that is
// current at that moment. Until Launch is called, updates do nothing.
class AnimatedProjectile : public AProjectile, public IUpdate {
    DESCRIBED_CLASS(AnimatedProjectile, AProjectile)

public:
    AnimatedProjectile(Ref<SceneObject> object, std::shared_ptr<ProjectileContext> context)
        : AProjectile(object, std::move(context)) {
        const auto animator = GameObject()->GetComponent<Animator>();
        // Without an animator the end time stays 0, so the first update after the launch looks for
        // hits once and then completes.
        if (animator) _lifetime = Clock::Time() + animator->CurrentLength();
    }
    void Launch(bool isAlly, TroopSide hitLayer, float hitRadius) {
        _isFlying = true;
        _isAlly = isAlly;
        _hitLayer = hitLayer;
        _hitRadius = hitRadius;
    }

    void Update(float) override {
        if (!_isFlying) return;
        // The place is read anew in each frame from the first child, which the object therefore
        // needs. The object's own position plays no part in the hits.
        const Vec3 place = GameObject()->Child(0)->Position();
        ApplyOnTouched(_isAlly, _hitLayer, place, _hitRadius, [this](TroopController& troop) {
            // The insertion succeeds only the first time, so a unit that is touched for twenty
            // frames is hit once. The flag is tested for each unit because a listener of OnHit may
            // dispose of the projectile in the middle of the search.
            if (_isFlying && _hits.insert(troop.InstanceId()).second) OnHit.Raise(&troop);
        });
        // Tested again after the hits: if one of them disposed of the projectile, OnComplete must
        // not follow.
        if (!_isFlying || Clock::Time() < _lifetime) return;
        OnComplete.Raise();
        Dispose();
    }

private:
    double _lifetime = 0;  // until when
    bool _isAlly = false;
    TroopSide _hitLayer{};
    float _hitRadius = 0;
    std::set<int> _hits;  // by their ids
};
DESCRIBE(AnimatedProjectile)

struct AnimatedProjectileData : IProjectileData {
    std::shared_ptr<AProjectile> CreateProjectile(Ref<SceneObject> object,
                                                  std::shared_ptr<ProjectileContext> context) override {
        return std::make_shared<AnimatedProjectile>(object, std::move(context));
    }
};

class AnimatedProjectileLauncher : public IProjectileLauncherData {
    DESCRIBED_CLASS(AnimatedProjectileLauncher, IProjectileLauncherData)

public:
    std::shared_ptr<AProjectile> SpawnAndLaunch(ProjectileToSpawn spawn,
                                                const LiveContext& context) const override {
        // A local is enough here, as it has no settings and the projectile that it creates gets no
        // pointer to it.
        AnimatedProjectileData data;
        const auto projectile =
            BaseGameContext::Get<ProjectileService>()->SpawnProjectile<AnimatedProjectile>(data, spawn);
        projectile->Launch(context.References.Source->IsAlly(), _hitLayer,
                           _hitRadiusInput.GetValue(*context.Parameters));
        return projectile;
    }

private:
    TroopSide _hitLayer = TroopSide::ENEMY;
    OptionalFloatParameter _hitRadiusInput;
};
DESCRIBE(AnimatedProjectileLauncher, _hitLayer, _hitRadiusInput)

}  // namespace ombrik
