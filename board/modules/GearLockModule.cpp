/*
 * Keeps lists of who locks a gear, freezes it or blocks its merging and turning, so that an effect
 * lasts until its last source is gone. AddOnce and Remove serve the plain lists and tell the board
 * of changes; AddLock and RemoveLock handle pairs of source and type and can carry a merge blocker
 * along. HandOverTo passes the lasting state to a successor.
 */
#include "board/modules/GearLockModule.h"

#include <algorithm>

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearLockDisplayController.h"
#include "board/input/GearPlacementModule.h"
#include "common/pooling/ResourceManager.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

bool AddOnce(std::vector<BlockSource>& sources, const BlockSource& source) {
    if (std::ranges::find(sources, source) != sources.end()) return false;
    sources.push_back(source);
    GearGridController::BoardHasChanged();
    return true;
}

bool Remove(std::vector<BlockSource>& sources, const BlockSource& source) {
    GearGridController::BoardHasChanged();
    return std::erase(sources, source) > 0;
}

void StopHighlighting(GearController& gear) {
    if (const auto board = GearGridController::Instance()) board->RemoveHighlighter(&gear);
}

}  // namespace

// With a CompleteFreeze first and a TempLocked second the answer is TempLocked; with the freeze
// alone it is NotLocked.
LockType GearLockModule::LastingLock() const {
    const auto lasts = [](const auto& lock) { return lock.second != LockType::CompleteFreeze; };
    const auto lock = std::ranges::find_if(_allLocks, lasts);
    return lock == _allLocks.end() ? LockType::NotLocked : lock->second;
}

void GearLockModule::SetStaticStatus(bool staticStatus) {
    _static = staticStatus;
    StopHighlighting(Gear);
}

void GearLockModule::AddLock(const BlockSource& source, LockType lockType, bool allowGearBlockGFX,
                             bool addMergeBlocker) {
    if (lockType == LockType::NotLocked) return;
    // A source holds one lock at a time: if it has TempLocked and asks for CompleteFreeze,
    // TempLocked stays.
    if (std::ranges::find(_allLocks, source, &std::pair<BlockSource, LockType>::first) != _allLocks.end())
        return;
    // Taken before the insertion, so that only the first lock spawns a display.
    const bool isFirst = _allLocks.empty();
    _allLocks.emplace_back(source, lockType);
    if (allowGearBlockGFX && isFirst) {
        if (const auto display = ResourceManager::Instance()
                                     ? ResourceManager::SpawnFromPool("GearBlocker", Gear.Position())
                                     : nullptr)
            display->GetComponent<GearLockDisplayController>()->Initialize(Gear);
    }
    // Ends a drag in progress, as a locked gear may not stay in the hand.
    Gear.PlacementModule().SetSelected(false);
    if (addMergeBlocker) AddMergeBlocker(source);
    StopHighlighting(Gear);
}

void GearLockModule::RemoveLock(const BlockSource& source) {
    const auto lock = std::ranges::find(_allLocks, source, &std::pair<BlockSource, LockType>::first);
    if (lock == _allLocks.end()) return;
    // Goes before the erase, because source may refer to the very entry that is erased.
    RemoveMergeBlocker(source);
    _allLocks.erase(lock);
}

void GearLockModule::RemoveTempLocks() {
    // Runs backwards, so that erasing entry 2 leaves entries 0 and 1 in place. The source is
    // copied because its entry is gone before RemoveLock returns.
    for (auto i = _allLocks.size(); i-- > 0;) {
        if (i < _allLocks.size() && _allLocks[i].second == LockType::TempLocked)
            RemoveLock(BlockSource(_allLocks[i].first));
    }
    OnTempLocksCleared.Raise(Gear);
}

void GearLockModule::ClearAllLocks() {
    _allLocks.clear();
    OnTempLocksCleared.Raise(Gear);
}

void GearLockModule::AddMergeBlocker(const BlockSource& source) {
    if (AddOnce(_allMergeBlockers, source)) StopHighlighting(Gear);
}
void GearLockModule::RemoveMergeBlocker(const BlockSource& source) { Remove(_allMergeBlockers, source); }
void GearLockModule::AddRotationBlocker(const BlockSource& source) { AddOnce(_allRotationBlockers, source); }
void GearLockModule::RemoveRotationBlocker(const BlockSource& source) {
    Remove(_allRotationBlockers, source);
}

void GearLockModule::AddFreezeEnforcer(const BlockSource& source) {
    // Raised only on the step from 0 to 1. With two sources, true comes with the first and false
    // when both are gone.
    if (AddOnce(_allFreezeEnforcers, source) && _allFreezeEnforcers.size() == 1)
        OnFrozenStatusChanged.Raise(true);
}
void GearLockModule::RemoveFreezeEnforcer(const BlockSource& source) {
    if (Remove(_allFreezeEnforcers, source) && _allFreezeEnforcers.empty())
        OnFrozenStatusChanged.Raise(false);
}

void GearLockModule::AddMovementBlocker(MotionBlockDirection direction) {
    auto& blocked = Gear.baseReferenceContainer->AllMotionBlockDirections;
    // Directions are flags without sources: two adds of the same one are undone by a single
    // removal.
    blocked = blocked | direction;
    GearGridController::BoardHasChanged();
}
void GearLockModule::RemoveMovementBlocker(MotionBlockDirection direction) {
    auto& blocked = Gear.baseReferenceContainer->AllMotionBlockDirections;
    blocked = blocked & ~direction;
    GearGridController::BoardHasChanged();
}

void GearLockModule::HandOverTo(GearLockModule& successor) {
    successor.SetStaticStatus(_static);
    for (const auto& source : _allRotationBlockers) successor.AddRotationBlocker(source);
    for (const auto& source : _allFreezeEnforcers) successor.AddFreezeEnforcer(source);
    // Comes first, so that the loop finds no temporary lock to pass on. The others go over without
    // a display but with a merge blocker.
    RemoveTempLocks();
    for (const auto& [source, type] : _allLocks) successor.AddLock(source, type, false, true);
}

std::vector<Ref<GearPeg>> GearLockModule::GetLockPegs() const {
    std::vector<Ref<GearPeg>> pegs;
    const auto& offsets = Gear.baseReferenceContainer->AdditionalPegLocks;
    const auto board = GearGridController::Instance();
    if (offsets.empty() || !board || !Gear.CurrentPeg()) return pegs;
    for (const Cell offset : offsets) {
        // Offset {1, 0} from cell {2, 3} gives the peg at {3, 3}; an offset without a peg is left
        // out.
        if (const auto peg = board->TryGetPegFromIndex(Gear.CurrentPeg()->Cell + offset)) pegs.push_back(peg);
    }
    return pegs;
}

void GearLockModule::SetPegLocks() {
    for (const auto& peg : GetLockPegs()) peg->AddPegLock(&Gear);
}
void GearLockModule::ClearPegLocks() {
    // The pegs are worked out anew from the present one, so this has to run before the gear leaves
    // it, or the wrong pegs would be unlocked.
    for (const auto& peg : GetLockPegs()) peg->RemovePegLock(&Gear);
}

}  // namespace ombrik
