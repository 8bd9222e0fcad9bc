#include "framework/popups/ShowUntilTap.h"

#include "framework/popups/Popup.h"
#include "platform/input/Input.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/EventSystem.h"

namespace ombrik {

namespace {

Ref<SceneObject> UnderPointer() {
    const auto hits = EventSystem::RaycastAll(Input::PointerPosition());
    return hits.empty() ? nullptr : hits.front();
}

}  // namespace

void ShowUntilTap(const Ref<SceneObject>& toolTip) {
    SetShown(toolTip, true);
    const Ref<SceneObject> explained = UnderPointer();
    Popup::New<EmptyPopup>()
        .OnClose([toolTip, explained](EmptyPopup&) {
            SetShown(toolTip, false);
            if (!Input::IsPointerReleased()) return;  // the back key
            const Ref<SceneObject> tapped = UnderPointer();
            // A tap on the backdrop ends the tooltip, but doesn't also close the popup that has it.
            const bool isBackdrop = tapped && tapped->Parent() == PopupSystem::Current()->Owner();
            if (tapped && tapped != explained && !isBackdrop) EventSystem::Click(tapped);
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
