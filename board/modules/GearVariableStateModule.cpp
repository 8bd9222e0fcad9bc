/*
 * Finds out whether a gear is attached to a working chain and sets its grey and its locks by that.
 */
#include "board/modules/GearVariableStateModule.h"

#include <utility>

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearLockModule.h"

namespace ombrik {

void GearVariableStateModule::LateTick() {
    // The flag is cleared before the check, so a request made during it is kept for the next tick.
    if (std::exchange(_pendingVariableStateCheck, false)) CheckVariableStates();
}

void GearVariableStateModule::CheckVariableStates() {
    if (!Gear.CurrentPeg()) return;
    const bool isAttached = IsAttachedToSpinner();
    Gear.targetGrayscale = isAttached ? 0 : 1;
    if (isAttached) Gear.LockModule().RemoveTempLocks();
}

bool GearVariableStateModule::IsAttachedToSpinner() const {
    const auto board = GearGridController::Instance();
    if (!board || !Gear.CurrentPeg() || Gear.LockModule().IsFrozen()) return false;
    const GearChain& chain = board->ChainOf(*Gear.CurrentPeg(), ChainKind::Turning);
    // A spawner without any contact isn't enough, and the gear stays grey.
    return chain.HasSpawner && !chain.Contacts.empty();
}

}  // namespace ombrik
