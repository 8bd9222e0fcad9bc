#include "framework/popups/ShowUntilTap.h"

#include "framework/popups/Popup.h"
#include "platform/scene/SetShown.h"

namespace ombrik {

void ShowUntilTap(const Ref<SceneObject>& toolTip) {
    SetShown(toolTip, true);
    Popup::New<EmptyPopup>()
        .OnClose([toolTip](EmptyPopup&) { SetShown(toolTip, false); })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
