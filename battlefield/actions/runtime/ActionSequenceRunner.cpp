/*
 * Makes actions from authored data for a SequenceRunner and remembers which of them still have
 * effects to undo. Cancelled actions are filed with the executed ones and failed ones apart, since
 * Cleanup leaves the failed ones to CleanupAll. An action that is still current during a cleanup
 * is only marked, and undone when it is disposed of.
 */
#include "battlefield/actions/runtime/ActionSequenceRunner.h"

#include "platform/core/Log.h"
#include "platform/data/Type.h"

namespace ombrik {

namespace {

ActionList CreateThoseThatCanBe(const ActionDataList& datas, const LiveContext& context,
                                const std::string& name) {
    ActionList actions;
    actions.reserve(datas.size());
    for (const auto& data : datas) {
        try {
            // Null entries are passed over without a log line.
            if (data) actions.push_back(data->Create(context));
        } catch (const std::exception& error) {
            Log::Error("Error: " + name + "/" + data->GetType().Name() + ".\n" + error.what());
        }
    }
    return actions;
}

}  // namespace

ActionSequenceRunner::ActionSequenceRunner(const ActionDataList& datas, const LiveContext& context,
                                           const std::string& name, std::function<void()> onSequenceFinished)
    : ActionSequenceRunner(CreateThoseThatCanBe(datas, context, name), name, std::move(onSequenceFinished)) {}

void ActionSequenceRunner::PostAction() {
    // A marked action is undone in DisposeCurrentItem; listing it here too would undo it twice.
    if (CurrentActiveItem() != _toCleanAtItsEnd) {
        _executedActions.push_back(std::static_pointer_cast<AActionBase>(CurrentActiveItem()));
    }
}

void ActionSequenceRunner::Cleanup() {
    for (const auto& action : std::exchange(_executedActions, {})) action->Cleanup();
    _toCleanAtItsEnd = std::static_pointer_cast<AActionBase>(CurrentActiveItem());
}

void ActionSequenceRunner::CleanupAll() {
    Cleanup();
    for (const auto& action : std::exchange(_failedActions, {})) action->Cleanup();
}

void ActionSequenceRunner::DisposeCurrentItem() {
    const auto item = std::static_pointer_cast<AActionBase>(CurrentActiveItem());
    // An unfinished item was either cancelled or has failed, and its token tells which.
    if (item && item != _toCleanAtItsEnd && !item->IsSequenceFinished)
        (item->Cancellation.IsCancelled() ? _executedActions : _failedActions).push_back(item);
    SequenceRunner::DisposeCurrentItem();
    // The mark keeps the action alive past the base call, and is cleared so that it can't apply to
    // a later item.
    if (const auto action = std::exchange(_toCleanAtItsEnd, nullptr)) action->Cleanup();
}

}  // namespace ombrik
