#pragma once

#include <memory>
#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class GearController;
class GearPeg;

namespace FTUE {

// Narrows the gear board to the moves that a lesson teaches. It stands for its own locks: those of others
// stay as they are.
//
// Spinners stay frozen when it lets go: nobody moves them anyway.
class TutorialBoardLock : public Object {
    DESCRIBED_CLASS(TutorialBoardLock, Object)

public:
    void LockAll();  // every peg with its gear, and the place where gears are put aside
    // Offers of the shop, for example; null ones are passed over.
    void LockGears(const std::vector<Ref<GearController>>& gears);

    // Exceptions. What isn't there needs none.
    void AllowDragOf(const Ref<GearController>& gear);  // it can be merged too
    void AllowDragOf(const Ref<GearPeg>& peg);
    void AllowDropOn(const Ref<GearPeg>& peg);
    void AllowMergeOf(const Ref<GearPeg>& peg);  // into its gear, which stays where it is

    void Relock();
    void ReleaseAll();

private:
    void Freeze(GearController& gear);

    std::vector<Ref<GearPeg>> _pegs;
    std::vector<Ref<GearController>> _gears;
};

}  // namespace FTUE

}  // namespace ombrik
