// A projectile that flies along a trajectory in a fixed time, and hits everybody near its way.

#include <algorithm>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/projectiles/PositionTracker.h"
#include "battlefield/projectiles/ProjectileService.h"
#include "battlefield/projectiles/Trajectory.h"
#include "battlefield/units/TroopController.h"
#include "framework/BaseGameContext.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// The settings of one kind, which its projectiles read through the asset during their flight. What
// changes in flight is kept in the projectile itself.
struct GenericProjectileData {
    DESCRIBED_RECORD(GenericProjectileData)
    TrajectoryField Trajectory;
    float LifeTime = 1;      // seconds
    float DestroyDelay = 0;  // seconds that it stays after its flight
    // Limits the hits of the whole flight, not those of one frame. With 0 it hits nobody.
    int TotalHitAmount = 1;
    float HitRadius = 0.5f;
    ombrik::FaceDirection FaceDirection = ombrik::FaceDirection::RIGHT;
    TroopSide HitLayer = TroopSide::ENEMY;
    std::shared_ptr<const IPositionTrackerData> EndPosition;
    bool MirrorEndPositionForEnemies = true;
    TroopListParameter HitTargets;  // all that it has hit so far
};
DESCRIBE(GenericProjectileData, Trajectory, LifeTime, DestroyDelay, TotalHitAmount, HitRadius, FaceDirection,
         HitLayer, EndPosition, MirrorEndPositionForEnemies, HitTargets)

class GenericProjectile;
class GenericProjectileSO : public AGenericProjectileData<GenericProjectile, GenericProjectileSO> {
    DESCRIBED_CLASS(GenericProjectileSO, AProjectileData)

public:
    GenericProjectileData Data;
    // The launcher calls Create on it without a check, so content has to name one.
    void OnRead() const { Require(Data.EndPosition, "endPosition"); }
};

// Each update moves it first and looks for hits at the new place, so the last step counts too.
// Having used up its hits doesn't end the flight: it goes on to the end of its life time without
// hitting anyone else.
class GenericProjectile : public ASetProjectile<GenericProjectileSO>, public IUpdate {
    DESCRIBED_CLASS(GenericProjectile, AProjectile)

public:
    using ASetProjectile::ASetProjectile;

    // The start is fixed to where the projectile was spawned, while the end is asked of its
    // tracker in each frame and may move.
    void Launch(std::shared_ptr<const ITrajectory> trajectory, std::shared_ptr<IPositionTracker> end,
                const LiveContext& context) {
        _isFlying = true;
        _isAlly = context.References.Source->IsAlly();
        _trajectory = std::move(trajectory);
        _startPosition = Position();
        _endTracker = std::move(end);
        // The list is still empty when it is handed over; CheckHits fills it during the flight.
        context.Parameters->SetParameter(_settings->Data.HitTargets, _hits);
    }

    void Update(float seconds) override {
        if (!_isFlying) return;
        _time += seconds;
        Move();
        CheckHits();
        // A listener of OnHit may have disposed of the projectile during CheckHits. It then ends
        // here, without OnComplete.
        if (!_isFlying || _time < _settings->Data.LifeTime) return;
        // Cleared before the event and the delay, so that later updates neither move it nor let it
        // hit or complete again while it lingers.
        _isFlying = false;
        OnComplete.Raise();
        DisposeAsync(_settings->Data.DestroyDelay);
    }

private:
    void Move() {
        const GenericProjectileData& data = _settings->Data;
        Vec3 end = _endTracker->GetPosition();
        // Reflects the end about the start: from 2, an end at 5 becomes 2 * 2 - 5 = -1, as far
        // away on the other side.
        if (data.MirrorEndPositionForEnemies && !_isAlly) end.X = 2 * _startPosition.X - end.X;
        // The trajectory gets the share of the life time that has passed: 0.25 seconds of 0.5 give
        // 0.5.
        const Vec3 place = _trajectory->Evaluate(_startPosition, end, _time / data.LifeTime);
        // Taken before the object is moved; afterwards the difference would be zero and FaceAlong
        // would not turn it.
        const Vec3 movement = place - Position();
        GameObject()->SetPosition(place);
        FaceAlong(*GameObject(), data.FaceDirection, movement);
    }
    void CheckHits() {
        const GenericProjectileData& data = _settings->Data;
        const auto isSpent = [&] {
            return !_isFlying || static_cast<int>(_hits->size()) >= data.TotalHitAmount;
        };
        if (isSpent()) return;
        ApplyOnTouched(_isAlly, data.HitLayer, Position(), data.HitRadius, [&](TroopController& troop) {
            // The limit is tested for each unit as well, because one search may touch several.
            // With a limit of 1 and three new units in reach, only the first one visited is hit,
            // which is the last that joined its side.
            if (isSpent() || std::ranges::find(*_hits, &troop) != _hits->end()) return;
            // Entered before the event, so that listeners find this unit among the hits already.
            _hits->emplace_back(&troop);
            OnHit.Raise(&troop);
        });
    }

    bool _isAlly = false;
    std::shared_ptr<const ITrajectory> _trajectory;
    float _time = 0;
    Vec3 _startPosition;
    std::shared_ptr<IPositionTracker> _endTracker;
    const TroopList _hits = std::make_shared<TroopList::element_type>();
};
DESCRIBE(GenericProjectile)

DESCRIBE(GenericProjectileSO, Data)

class GenericProjectileLauncher : public IProjectileLauncherData {
    // Each launch creates a trajectory and an end tracker of its own, while the settings asset is
    // shared by all projectiles of the kind.
    DESCRIBED_CLASS(GenericProjectileLauncher, IProjectileLauncherData)

public:
    std::shared_ptr<AProjectile> SpawnAndLaunch(ProjectileToSpawn spawn,
                                                const LiveContext& context) const override {
        spawn.UsePooling = _usePooling;
        // Created first, because this raises an error if the target is gone.
        auto trajectory = _projectileSO->Data.Trajectory.CreateTrajectory();
        auto end = _projectileSO->Data.EndPosition->Create(context);
        const auto projectile = BaseGameContext::Get<ProjectileService>()->SpawnProjectile<GenericProjectile>(
            *_projectileSO, spawn);
        projectile->Launch(std::move(trajectory), std::move(end), context);
        return projectile;
    }

private:
    Ref<GenericProjectileSO> _projectileSO;
    bool _usePooling = false;
};
DESCRIBE(GenericProjectileLauncher, _projectileSO, _usePooling)

}  // namespace ombrik
