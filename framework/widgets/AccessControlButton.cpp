/*
 * Turns clicks on a button into an event that says whether access is granted, and shows the
 * objects that fit the access state. Each change of state goes through SetAccessState, which
 * settles what is allowed before UpdateLook applies it.
 */
#include "framework/widgets/AccessControlButton.h"

#include "common/GameState.h"
#include "platform/data/Describe.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(AccessControlButton, (_button, Optional), _accessState, _allowForeshadowed, _open, _close,
         _foreshadowed, Clicked)

void AccessControlButton::OnCreated() {
    _button->Clicked.Add(this, [this] {
        // A locked button raises the event too, with false, so listeners can respond to the
        // attempt.
        if (!AreIgnored()) Clicked.Raise(HasAccess());
    });
    UpdateLook();
}

bool AccessControlButton::AreIgnored() { return GamePhase::Current() == GameState::PregameLoading; }

void AccessControlButton::SetAccessState(ombrik::AccessState state) {
    const bool canForeshadow = _allowForeshadowed && !_foreshadowed.empty();
    if (state == ombrik::AccessState::Foreshadowed && !canForeshadow) state = ombrik::AccessState::Locked;
    _accessState = state;
    UpdateLook();
}

void AccessControlButton::SetAllowForeshadowed(bool isAllowed) {
    _allowForeshadowed = isAllowed;
    // Withdrawing the permission turns Foreshadowed into Locked. Granting it again doesn't bring
    // Foreshadowed back, as the state was overwritten.
    SetAccessState(_accessState);
}

void AccessControlButton::UpdateLook() const {
    SetShown(_open, _accessState == ombrik::AccessState::Unlocked);
    SetShown(_close, _accessState == ombrik::AccessState::Locked);
    SetShown(_foreshadowed, _accessState == ombrik::AccessState::Foreshadowed);
}

}  // namespace ombrik
