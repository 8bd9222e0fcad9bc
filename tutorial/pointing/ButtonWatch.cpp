/*
 * Decides whether the wait for a button is over, from a flag that the button's event sets and the
 * time when the button was last seen active.
 */
#include "tutorial/pointing/ButtonWatch.h"

#include "platform/core/Clock.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

ButtonWatch::ButtonWatch(Ref<Button> button) : _button(button), _lastSeen(Clock::UnscaledTime()) {
    if (_button) _click = _button->Clicked.Add([hasClicked = _hasClicked] { *hasClicked = true; });
}

bool ButtonWatch::IsOver() {
    constexpr double mostHidden = 1;  // second
    if (*_hasClicked || !_button) return true;
    if (_button->Owner()->IsActiveInHierarchy()) _lastSeen = Clock::UnscaledTime();
    // Each call that finds the button active starts the second anew, so a brief flicker doesn't
    // end the wait.
    return Clock::UnscaledTime() - _lastSeen > mostHidden;
}

}  // namespace ombrik
