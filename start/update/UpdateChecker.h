#pragma once

#include "platform/core/Ref.h"
#include "platform/core/Task.h"

namespace ombrik {

class AppUpdatePopup;
class SceneObject;

// During the start-up: asks for an update when the remote configuration wants one for this version. An update
// that is not forced is offered once.
class UpdateChecker {
public:
    // Done when the game may go on; never, when the player has to update.
    static Task<> CheckForUpdate(Ref<AppUpdatePopup> popupTemplate, Ref<SceneObject> container);
};

}  // namespace ombrik
