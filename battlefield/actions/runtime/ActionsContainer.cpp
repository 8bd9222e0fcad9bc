/*
 * Keeps two parallel vectors in step, the actions and who added them: an add pushes to both, and a
 * removal erases the same index from both. Duplicates are allowed, and each add needs its own
 * removal.
 */
#include "battlefield/actions/runtime/ActionsContainer.h"

#include <algorithm>

#include "platform/core/Log.h"

namespace ombrik {

void ActionsContainer::AddAction(const void* source, Data action) {
    _actions.push_back(std::move(action));
    _sources.push_back(source);
}

void ActionsContainer::AddActions(const void* source, const ActionDataList& actions) {
    for (const Data& action : actions) AddAction(source, action);
}

// Both action and source must match, and the first such entry goes. If one source added an action
// twice, one call leaves one.
void ActionsContainer::RemoveAction(const void* source, const Data& action) {
    for (std::size_t i = 0; i < _actions.size(); ++i) {
        if (_actions[i] != action || _sources[i] != source) continue;
        _actions.erase(_actions.begin() + static_cast<std::ptrdiff_t>(i));
        _sources.erase(_sources.begin() + static_cast<std::ptrdiff_t>(i));
        return;
    }
    Log::Error("Tried to remove an action that was never added");
}

void ActionsContainer::RemoveActions(const void* source, const ActionDataList& actions) {
    // An unknown source is logged once here instead of once per action; an empty list is no error.
    if (!actions.empty() && std::ranges::find(_sources, source) == _sources.end()) {
        Log::Error("Tried to remove actions that were never added");
        return;
    }
    for (const Data& action : actions) RemoveAction(source, action);
}

}  // namespace ombrik
