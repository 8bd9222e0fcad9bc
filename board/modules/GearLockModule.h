#pragma once

#include <utility>
#include <vector>

#include "board/gear/AGearModule.h"
#include "board/gear/MotionBlockDirection.h"
#include "board/grid/LockType.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class GearPeg;

// Who locks, blocks or freezes. It stays equal to itself after the object's end, so nobody else can lift the lock.
using BlockSource = Ref<Object>;

// All that keeps a gear from moving, merging, turning or working. Each source takes back what it has added.
class GearLockModule : public AGearModule {
public:
    explicit GearLockModule(GearController& gear) : AGearModule(gear) {}

    Announcement<GearController&> OnTempLocksCleared;
    Announcement<bool> OnFrozenStatusChanged;

    bool IsFrozen() const { return !_allFreezeEnforcers.empty(); }
    bool CanRotate() const { return _allRotationBlockers.empty(); }
    bool Mergeable() const { return _allMergeBlockers.empty(); }
    bool Moveable() const { return _allLocks.empty(); }
    // The first lock that outlives the present moment: effects freeze a gear completely for half a second.
    LockType LastingLock() const;
    // It stays where it is put: it is no partner for swaps and merges, and can't be sold.
    bool Static() const { return _static; }
    void SetStaticStatus(bool staticStatus);
    const std::vector<std::pair<BlockSource, LockType>>& AllLocks() const { return _allLocks; }
    const std::vector<BlockSource>& FreezeEnforcers() const { return _allFreezeEnforcers; }

    void AddLock(const BlockSource& source, LockType lockType, bool allowGearBlockGFX, bool addMergeBlocker);
    void RemoveLock(const BlockSource& source);
    void RemoveTempLocks();
    void ClearAllLocks();
    void AddMergeBlocker(const BlockSource& source);
    void RemoveMergeBlocker(const BlockSource& source);
    void AddRotationBlocker(const BlockSource& source);
    void RemoveRotationBlocker(const BlockSource& source);
    void AddFreezeEnforcer(const BlockSource& source);
    void RemoveFreezeEnforcer(const BlockSource& source);
    void AddMovementBlocker(MotionBlockDirection direction);
    void RemoveMovementBlocker(MotionBlockDirection direction);
    // Leaves all that lasts to the gear that takes its place.
    void HandOverTo(GearLockModule& successor);

    // The pegs around its own that nobody else may use.
    std::vector<Ref<GearPeg>> GetLockPegs() const;
    void SetPegLocks();
    void ClearPegLocks();

private:
    std::vector<BlockSource> _allFreezeEnforcers;
    std::vector<std::pair<BlockSource, LockType>> _allLocks;
    std::vector<BlockSource> _allMergeBlockers;
    std::vector<BlockSource> _allRotationBlockers;
    bool _static = false;
};

}  // namespace ombrik
