/*
 * Passes changes of a component's own flag on to the scene tree, and keeps handles to the routines
 * it started so that they can be stopped together.
 */
#include "platform/scene/Component.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SceneTree.h"

namespace ombrik {

DESCRIBE(Component, (_isEnabled, "enabled"))

std::string Component::Name() const { return _owner ? _owner->Name() : GetType().Name(); }

void Component::SetEnabled(bool enabled) {
    if (enabled == _isEnabled) return;
    _isEnabled = enabled;
    SceneTree::RefreshComponent(*this);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (_isDestroyed || !_owner || !_owner->IsActiveInHierarchy()) {
        Log::Error("A routine of " + GetType().Name() + " cannot start: its object is not active.", this);
        return {};
    }
    // With four of four places taken and three routines ended, the new handle gets the second
    // place and nothing is allocated.
    if (_routines.size() == _routines.capacity()) {
        std::erase_if(_routines, [](const RoutineHandle& each) { return !each.IsRunning(); });
    }
    // Known before it begins: its first steps may already end the object.
    const auto runner = Routines::Add(std::move(routine));
    _routines.emplace_back(runner);
    runner->Resume();
    return RoutineHandle(runner);
}

void Component::StopAllRoutines() {
    // The list is emptied first: stopping runs destructors of the routines' locals, and those may
    // start or stop routines of this component.
    for (const RoutineHandle& routine : std::exchange(_routines, {})) routine.Stop();
}

}  // namespace ombrik
