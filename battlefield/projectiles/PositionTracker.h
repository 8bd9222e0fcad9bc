#pragma once

#include "battlefield/actions/runtime/Live.h"

namespace ombrik {

// Where something is now: who acts, a unit, a place. Projectiles start there or fly there.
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

// At who acts, or where he was at the beginning.
class SourcePositionData : public IPositionTrackerData {
    AUTHORED_CLASS(SourcePositionData, IPositionTrackerData)
    bool TrackPosition = false;
    bool ShouldMirrorForEnemy = true;  // the offsets lead forwards
    Vec3 Offset;
    OptionalVector3Parameter AdditionalOffset;
};

// The point of a unit at which projectiles aim.
Ref<SceneObject> AimPointOf(const TroopController& troop);

}  // namespace ombrik
