#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Starts a routine on the component and makes it something to await. When the routine is stopped, the task never
// ends.
inline Task<> RunAsTask(Component& component, Routine routine) {
    return component.StartRoutine(std::move(routine)).AsTask();
}

}  // namespace ombrik
