#pragma once

#include <vector>

#include "board/pieces/PieceText.h"
#include "platform/core/Ref.h"

namespace ombrik {

class GearController;
class GearPeg;

namespace FTUE {

// Restricts the gear board to the moves that a lesson teaches. It only adds and removes its own locks, not
// those of other code.
//
// Spinners stay frozen after the release, since the player can't move them anyway.
class TutorialBoardLock : public Object, public IPegCloser {
    DESCRIBED_CLASS(TutorialBoardLock, Object)

public:
    void LockAll();  // locks all pegs with their gears, and the deadzone
    // For example the shop's offers. Null is ignored.
    void LockGears(const std::vector<Ref<GearController>>& gears);

    // Exceptions from the lock. Null is ignored.
    void AllowDragOf(const Ref<GearController>& gear);  // it can also be merged
    void AllowDragOf(const Ref<GearPeg>& peg);
    void AllowDropOn(const Ref<GearPeg>& peg);
    void AllowMergeOf(const Ref<GearPeg>& peg);  // others can be merged into its gear, which can't be moved

    void Relock();
    void ReleaseAll();
    std::string WhyClosed() const override;

private:
    void Freeze(GearController& gear);

    std::vector<Ref<GearPeg>> _pegs;
    std::vector<Ref<GearController>> _gears;
};

}  // namespace FTUE

}  // namespace ombrik
