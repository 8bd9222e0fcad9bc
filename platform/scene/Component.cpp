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
    if (!_owner || !_owner->IsActiveInHierarchy()) {
        Log::Error("A routine of " + GetType().Name() + " cannot start: its object is not active.", this);
        return {};
    }
    _hasRoutines = true;
    return Routines::Start(std::move(routine), InstanceId());
}

void Component::StopAllRoutines() {
    if (std::exchange(_hasRoutines, false)) Routines::StopAll(InstanceId());
}

}  // namespace ombrik
