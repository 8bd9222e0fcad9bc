#pragma once

#include "platform/core/Ref.h"
#include "platform/core/Task.h"

namespace ombrik {

class AppUpdatePopup;
class SceneObject;

// Asks for an update during the start, if the remote configuration requires or recommends one for this
// version. A recommended update is offered only once.
class UpdateChecker {
public:
    // Ends when the game may continue. If the player has to update, it never ends.
    static Task<> CheckForUpdate(Ref<AppUpdatePopup> popupTemplate, Ref<SceneObject> container);
};

}  // namespace ombrik
