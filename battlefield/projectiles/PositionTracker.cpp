/*
 * Trackers that turn authored data into a position whenever GetPosition is called. Their fields
 * are set up when the tracker is created, which is when units are looked up, random values drawn
 * and fixed places remembered; vector parameters are read again at each call. So the moment of
 * creation decides which unit is meant, and the moment of the call where it is now, if the tracker
 * follows it. One tracker can also wrap another and shift its answer.
 */
#include "battlefield/projectiles/PositionTracker.h"

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "common/names/ItemNames.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(IPositionTrackerData)

Ref<SceneObject> AimPointOf(const TroopController& troop) {
    // Falls back to the unit's own object when it has no references or no aim point, so callers
    // needn't deal with a missing point.
    const auto point = troop.References ? troop.References->TargetPointProjectile : nullptr;
    return point ? point : troop.Owner();
}

namespace {

// With `isFollowed`, the position of an object, or the last one if it has been destroyed. Otherwise the first one.
class TrackedPoint {
public:
    // Reads the position at once, so the object must exist at this moment; later it may vanish.
    explicit TrackedPoint(Ref<SceneObject> object) : _object(object), _position(object->Position()) {}
    Vec3 Get(bool isFollowed) {
        // Each followed call stores what it finds. Once the object is gone, the answer is
        // therefore the place at the last call, not the place where it was destroyed.
        if (isFollowed && _object) _position = _object->Position();
        return _position;
    }

private:
    Ref<SceneObject> _object;
    Vec3 _position;
};

}  // namespace

class SourcePosition : public ATargetTracker<SourcePositionData> {
public:
    using Live::Live;
    Vec3 GetPosition() override {
        Vec3 offset = _data->Offset + Get(_data->AdditionalOffset);
        // Turns the sum of both offsets, and only in X: 2 and an additional 1 become -3 for an
        // enemy, while Y and Z stay.
        if (_shouldMirror) offset.X = -offset.X;
        return _point.Get(_data->TrackPosition) + offset;
    }

private:
    // The order of these fields matters, since the next two read _troop and members are
    // initialized in the order of their declaration. The performer's view has to be a
    // TroopController, as it is used without a test.
    const Ref<TroopController> _troop = _references.SourceView.As<TroopController>();
    const bool _shouldMirror = _data->ShouldMirrorForEnemy && !_troop->IsAlly();
    TrackedPoint _point{AimPointOf(*_troop)};
};
LIVE_CLASS(SourcePosition, SourcePositionData, TrackPosition, ShouldMirrorForEnemy, Offset, AdditionalOffset)

class TargetPositionData : public IPositionTrackerData {
    AUTHORED_CLASS(TargetPositionData, IPositionTrackerData)
    bool TrackPosition = false;
    TroopParameter Troop;
    Vec3 Offset;
};
class TargetPosition : public ATargetTracker<TargetPositionData> {
public:
    using Live::Live;
    Vec3 GetPosition() override { return _point.Get(_data->TrackPosition) + _data->Offset; }

private:
    // The parameter is read once, at creation, and has to yield a unit. If it names another unit
    // later, this tracker stays with the first.
    TrackedPoint _point{AimPointOf(*Get(_data->Troop))};
};
LIVE_CLASS(TargetPosition, TargetPositionData, Troop, TrackPosition, Offset)

// Follows a unit until it is destroyed, and then stays there. A structure is too large to aim at, so its
// place is used from the start.
class TargetOrVector3PositionData : public IPositionTrackerData {
    AUTHORED_CLASS(TargetOrVector3PositionData, IPositionTrackerData)
    TroopParameter Troop;
    Vector3Parameter Position;
};
class TargetOrVector3Position : public ATargetTracker<TargetOrVector3PositionData> {
public:
    using Live::Live;
    // Without an object, or once it is gone, the Position parameter answers, with the value that
    // it has at this call.
    Vec3 GetPosition() override { return _object ? _object->Position() : Get(_data->Position); }

private:
    // Decided once, at creation: a missing unit or a gear structure leaves this null for good.
    const Ref<SceneObject> _object = [this]() -> Ref<SceneObject> {
        const auto troop = Get(_data->Troop);
        return troop && troop->ItemID() != ItemNames::GearStructure ? AimPointOf(*troop) : nullptr;
    }();
};
LIVE_CLASS(TargetOrVector3Position, TargetOrVector3PositionData, Troop, Position)

class DistancePositionData : public IPositionTrackerData {
    AUTHORED_CLASS(DistancePositionData, IPositionTrackerData)
    bool FromSource = false;
    bool UseRangeMultiplierStat = false;
    OptionalVector3Parameter From, Offset, Direction;
    OptionalFloatParameter Distance;
};
class DistancePosition : public ATargetTracker<DistancePositionData> {
public:
    using Live::Live;
    Vec3 GetPosition() override {
        const Vec3 from = _data->FromSource ? _source : Get(_data->From);
        // The direction isn't normalized, so its length counts too: from X 1, with direction (2,
        // 0, 0), distance 3 and range multiplier 1.5, the result is 1 + 2 * 4.5 = 10, plus the
        // offset.
        return from + Get(_data->Direction) * (Get(_data->Distance) * _rangeMultiplier) + Get(_data->Offset);
    }

private:
    // The performer's place and the range stat are fixed at creation, unlike the parameters, so
    // his later moves don't shift the result.
    const Vec3 _source = _data->FromSource ? _references.SourceView->Transform()->Position() : Vec3{};
    const float _rangeMultiplier =
        _data->UseRangeMultiplierStat ? static_cast<float>(Stat(StatNames::ATTACK_RANGE)) : 1;
};
LIVE_CLASS(DistancePosition, DistancePositionData, FromSource, UseRangeMultiplierStat, From, Offset,
           Direction, Distance)

// Moves another position a little aside at random.
class WigglePositionData : public IPositionTrackerData {
    AUTHORED_CLASS(WigglePositionData, IPositionTrackerData)
    float Wiggle = 0;
    std::shared_ptr<const IPositionTrackerData> Tracker;
    void OnRead() const { Require(Tracker, "tracker"); }
};
class WigglePosition : public ATargetTracker<WigglePositionData> {
public:
    using Live::Live;
    Vec3 GetPosition() override { return _positionTracker->GetPosition() + _wiggle; }

private:
    // Drawn once per tracker, so repeated calls agree on the same shift. A Wiggle of 2 gives an X
    // between -1 and 1.
    const Vec3 _wiggle{Random::Shared().Float(-_data->Wiggle / 2, _data->Wiggle / 2), 0, 0};
    // Gets the same references and parameters as this tracker. OnRead demands the inner data, so
    // they are used here without a test.
    const std::shared_ptr<IPositionTracker> _positionTracker =
        _data->Tracker->Create({_references, _parameters});
};
LIVE_CLASS(WigglePosition, WigglePositionData, Wiggle, Tracker)

class WorldSpawnPositionData : public IPositionTrackerData {
    AUTHORED_CLASS(WorldSpawnPositionData, IPositionTrackerData)
    OptionalVector3Parameter SpawnPosition;
};
class WorldSpawnPosition : public ATargetTracker<WorldSpawnPositionData> {
public:
    using Live::Live;
    Vec3 GetPosition() override { return Get(_data->SpawnPosition); }
};
LIVE_CLASS(WorldSpawnPosition, WorldSpawnPositionData, SpawnPosition)

}  // namespace ombrik
