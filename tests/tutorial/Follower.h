#pragma once

#include "framework/widgets/Dialog.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/Fingertip.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik {

// Does what a lesson shows, like a player: closes its dialogs and follows its fingers. False if there is
// nothing to do.
inline bool FollowFinger() {
    const auto ui = TutorialSystem::Instance()->UI();
    const auto confirm = ui->Dialog()->Owner()->GetComponentInChildren<Button>();
    if (confirm && confirm->Owner()->IsActiveInHierarchy()) {
        Input::Tap(PlaceOnScreen(*confirm->Owner()));
        return true;
    }
    if (ui->WorldFinger()->IsShown()) {
        Input::Drag(ui->WorldFinger()->Start(), ui->WorldFinger()->End(), 12);
        return true;
    }
    for (const FingerType type : {FingerType::Show, FingerType::Click, FingerType::Idle}) {
        const auto finger = ui->GetFinger(type);
        if (!finger || !finger->IsActiveInHierarchy()) continue;
        Input::Tap(Vec2::Of(finger->Position()));
        return true;
    }
    return false;
}

}  // namespace ombrik
