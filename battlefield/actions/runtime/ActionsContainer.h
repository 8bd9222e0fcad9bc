#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "battlefield/actions/runtime/Action.h"

namespace ombrik {

// Actions that others have added to a unit's hits. Whoever adds one takes it away again.
class ActionsContainer {
public:
    using Data = std::shared_ptr<const IActionData>;

    const ActionDataList& Actions() const { return _actions; }  // in the order in which they were added
    // `source` is only compared.
    void AddAction(const void* source, Data action);
    void AddActions(const void* source, const ActionDataList& actions);
    void RemoveAction(const void* source, const Data& action);
    void RemoveActions(const void* source, const ActionDataList& actions);

private:
    ActionDataList _actions;
    std::vector<const void*> _sources;  // of the actions, in the same order
};

}  // namespace ombrik
