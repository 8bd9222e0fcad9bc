/*
 * Puts this object's locks on the gear board and lifts them again. LockAll closes the pegs,
 * freezes their gears, blocks merges and locks the deadzone, while LockGears freezes gears that
 * are handed in. What they locked is remembered in _pegs and _gears, and ReleaseAll works from
 * these lists. The Allow methods come after the locking, because they take away a lock that must
 * already be there.
 */
#include "tutorial/firstlevel/TutorialBoardLock.h"

#include <algorithm>

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/input/GearDeadzone.h"
#include "board/modules/GearLockModule.h"
#include "common/localization/Localization.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"

namespace ombrik::FTUE {

DESCRIBE(TutorialBoardLock)

void TutorialBoardLock::Freeze(GearController& gear) {
    gear.LockModule().AddLock(this, LockType::CompleteFreeze, false, true);
}

void TutorialBoardLock::LockAll() {
    const auto board = GearGridController::Instance();
    // Without a board the list is empty, and just the deadzone gets a lock.
    _pegs = board ? board->GetAllPegs() : std::vector<Ref<GearPeg>>();
    for (const auto& peg : _pegs) {
        peg->AddPegLock(this);
        if (const auto gear = peg->GearDisplay()) {
            Freeze(*gear);
            gear->LockModule().AddMergeBlocker(this);  // also if it was locked before
        }
    }
    for (const auto& aside : Scenes::FindAll<GearDeadzone>()) aside->AddLock(this);
}

void TutorialBoardLock::LockGears(const std::vector<Ref<GearController>>& gears) {
    for (const auto& gear : gears) {
        // A gear that is listed already is skipped, so one freed by AllowDragOf stays free if it
        // is passed again. {A, null, A} freezes A once.
        if (!gear || std::ranges::find(_gears, gear) != _gears.end()) continue;
        _gears.push_back(gear);
        Freeze(*gear);
    }
}

void TutorialBoardLock::AllowDragOf(const Ref<GearController>& gear) {
    if (gear) gear->LockModule().RemoveLock(this);
}

void TutorialBoardLock::AllowDragOf(const Ref<GearPeg>& peg) {
    if (peg) AllowDragOf(peg->GearDisplay());
}

void TutorialBoardLock::AllowDropOn(const Ref<GearPeg>& peg) {
    if (peg) peg->RemovePegLock(this);
}

void TutorialBoardLock::AllowMergeOf(const Ref<GearPeg>& peg) {
    if (peg && peg->GearDisplay()) peg->GearDisplay()->LockModule().RemoveMergeBlocker(this);
}

std::string TutorialBoardLock::WhyClosed() const { return Localization::GetTranslation("l_lesson_first"); }

void TutorialBoardLock::Relock() {
    // This drops the exceptions too. Gears given to LockGears are forgotten and have to be passed
    // again.
    ReleaseAll();
    LockAll();
}

void TutorialBoardLock::ReleaseAll() {
    // The lists are emptied before the loops, so a second call finds no pegs or gears.
    for (const auto& peg : std::exchange(_pegs, {})) {
        if (!peg) continue;
        peg->RemovePegLock(this);
        const auto gear = peg->GearDisplay();
        if (!gear || gear->As<GearSpinnerController>()) continue;
        gear->LockModule().RemoveLock(this);
        gear->LockModule().RemoveMergeBlocker(this);
    }
    for (const auto& gear : std::exchange(_gears, {})) {
        if (gear) gear->LockModule().RemoveLock(this);
    }
    for (const auto& aside : Scenes::FindAll<GearDeadzone>(true)) aside->RemoveLock(this);
}

}  // namespace ombrik::FTUE
