/*
 * Decides when the actions of a sequence are cleaned up: those that PostAction sees, or that end
 * early by cancellation, wait for Cleanup, while other unfinished ones wait for CleanupAll.
 */
#include "actions/runtime/ActionSequenceRunner.h"

namespace ombrik {

void ActionSequenceRunner::PostAction() {
    if (CurrentActiveItem() != _toCleanAtItsEnd) {
        _executedActions.push_back(std::static_pointer_cast<AActionBase>(CurrentActiveItem()));
    }
}

void ActionSequenceRunner::Cleanup() {
    for (const auto& action : std::exchange(_executedActions, {})) action->Cleanup();
    // The active action may still be running, so it is cleaned only when it is disposed of.
    _toCleanAtItsEnd = std::static_pointer_cast<AActionBase>(CurrentActiveItem());
}

void ActionSequenceRunner::CleanupAll() {
    Cleanup();
    for (const auto& action : std::exchange(_failedActions, {})) action->Cleanup();
}

void ActionSequenceRunner::DisposeCurrentItem() {
    const auto item = std::static_pointer_cast<AActionBase>(CurrentActiveItem());
    if (item && item != _toCleanAtItsEnd && !item->IsSequenceFinished)
        (item->Cancellation.IsCancelled() ? _executedActions : _failedActions).push_back(item);
    SequenceRunner::DisposeCurrentItem();
    if (const auto action = std::exchange(_toCleanAtItsEnd, nullptr)) action->Cleanup();
}

}  // namespace ombrik
