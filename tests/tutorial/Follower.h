#pragma once

#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik {

// Does what the fingers of a lesson show, as a player would. False when there are none.
inline bool FollowFinger() {
    const auto ui = TutorialSystem::Instance()->UI();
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
