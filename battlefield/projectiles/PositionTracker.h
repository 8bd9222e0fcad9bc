#pragma once

#include "battlefield/actions/runtime/Live.h"

namespace ombrik {

// A position that is asked for when it is needed: of the performer, a unit or a place. Projectiles start or end there.
class IPositionTracker : public LiveObject {
public:
    virtual ~IPositionTracker() = default;
    virtual Vec3 GetPosition() = 0;

protected:
    explicit IPositionTracker(const LiveContext& context) : LiveObject(context) {}
};
template <class TData>
using ATargetTracker = Live<IPositionTracker, TData>;

class IPositionTrackerData : public AuthoredData<IPositionTracker> {
    DESCRIBED_CLASS(IPositionTrackerData, Described)
};

// At the performer, or where he was at the beginning.
class SourcePositionData : public IPositionTrackerData {
    AUTHORED_CLASS(SourcePositionData, IPositionTrackerData)
    bool TrackPosition = false;
    bool ShouldMirrorForEnemy = true;  // for enemies the offsets point the other way
    Vec3 Offset;
    OptionalVector3Parameter AdditionalOffset;
};

// The point of a unit at which projectiles aim.
Ref<SceneObject> AimPointOf(const TroopController& troop);

}  // namespace ombrik
