/*
 * Drives a button through the states locked, foreshadowed and unlocked, and carries out the
 * unlocking. While enabled, a driving locker is registered with the service, which asks
 * CheckUnlock and calls TryUnlock. TryUnlock stores the id and either finishes at once or returns
 * a popup whose animation and end both lead to OnUnlockComplete. _isUnlocking spans that time, so
 * that the service's event leaves the button alone until then. LevelFeatureLocker supplies the
 * level conditions and its own answer to a press.
 */
#include "progression/locks/FeatureLocker.h"

#include "common/localization/Localization.h"
#include "framework/popups/Popup.h"
#include "framework/widgets/AccessControlButton.h"
#include "persistence/PlayerLevel.h"
#include "platform/data/Describe.h"
#include "platform/ui/Image.h"
#include "platform/ui/layout/LayoutElement.h"
#include "progression/locks/FeatureUnlockedPopup.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/locks/InfoPopupController.h"

namespace ombrik {

DESCRIBE(FeatureLocker, (_accessButton, Optional), LockId, _lockReason, _canDriveUnlock,
         _hasFeatureUnlockPopup, _useDefaultPopupPosition, _popupPriority, _featureUnlockTextLocKey,
         (_targetImage, Optional), _onUnlocked, (_layoutElement, Optional))
DESCRIBE(LevelFeatureLocker, _unlockLevel, _foreshadowLevel)

void FeatureLocker::OnCreated() {
    if (!_accessButton) _accessButton = Owner()->GetComponent<AccessControlButton>();
    _accessButton->Clicked.Add(this, &FeatureLocker::Clicked);
    UpdateAccessState();
}

void FeatureLocker::OnEnabled() {
    const auto service = GetFeatureUnlockerService();
    // Subscribed before registering, because Register may raise this event at once.
    service->onFeatureUnlock.Add(this, &FeatureLocker::FeatureUnlocked);
    if (_canDriveUnlock) service->Register(this);
}

void FeatureLocker::OnDisabled() {
    const auto service = GetFeatureUnlockerService();
    if (!service) return;
    service->onFeatureUnlock.Remove(this, &FeatureLocker::FeatureUnlocked);
    if (_canDriveUnlock) service->Unregister(this);
}

// Not a plain query: every success sets _isUnlock and raises OnUnlock again, so listeners must
// cope with repeats.
bool FeatureLocker::IsUnlocked() {
    if (!GetFeatureUnlockerService()->IsUnlocked(LockId)) return false;
    _isUnlock = true;
    OnUnlock.Raise(true);
    return true;
}

bool FeatureLocker::HasAccess() const { return _accessButton->HasAccess(); }

void FeatureLocker::SetTakesRoom(bool takesRoom) {
    if (_layoutElement) _layoutElement->SetIgnoresLayout(!takesRoom);
}

void FeatureLocker::UpdateAccessState() {
    AccessState state = AccessState::Locked;
    if (IsUnlocked())
        state = AccessState::Unlocked;
    else if (ShouldTabBeForeshadowed())
        state = AccessState::Foreshadowed;
    _accessButton->SetAccessState(state);
    // Also true when unlocked; it goes with the button taking room in the layout.
    _isForshadowing = state != AccessState::Locked;
    SetTakesRoom(_isForshadowing);
}

// Besides answering, it lets a locked button appear once the foreshadow level is reached. With
// levels 7 and 10, a call at level 7 shows the button and returns false; at level 10 it returns
// true until TryUnlock begins.
bool FeatureLocker::CheckUnlock() {
    if (!_isUnlocking && !HasAccess() && (IsUnlocked() || ShouldTabBeUnlocked())) return true;
    if (_accessButton->AccessState() != AccessState::Foreshadowed && ShouldTabBeForeshadowed())
        UpdateAccessState();
    return false;
}

std::optional<PopupBuilder<FeatureUnlockedPopup>> FeatureLocker::TryUnlock() {
    if (HasAccess() || _isUnlocking) return std::nullopt;
    // Set before the service raises its event, which follows this method, so that the event
    // doesn't change the button ahead of the popup.
    _isUnlocking = true;
    GetFeatureUnlockerService()->StoreUnlock(LockId);
    // The button needs its place in the layout before the popup's picture can fly to it.
    SetTakesRoom(true);
    _isUnlock = true;
    OnUnlock.Raise(true);
    if (!_hasFeatureUnlockPopup) {
        OnUnlockComplete();
        return std::nullopt;
    }
    return RequestUnlockPopup();
}

PopupBuilder<FeatureUnlockedPopup> FeatureLocker::RequestUnlockPopup() {
    auto popup = Popup::New<FeatureUnlockedPopup>();
    popup
        .OnOpen(
            [self = Ref(this)](FeatureUnlockedPopup& opened) { PlayUnlockAnimation(self, &opened).Forget(); })
        .OnEnd([self = Ref(this)] { FinishUnlock(self).Forget(); })
        .SetPriority(_popupPriority);
    return popup;
}

// Waits, because the button has its place among the tabs only after the next layout.
Task<> FeatureLocker::PlayUnlockAnimation(Ref<FeatureLocker> self, Ref<FeatureUnlockedPopup> popup) {
    co_await tasks::NextFrame();
    co_await tasks::NextFrame();
    if (!self) co_return;
    if (!popup) co_return self->OnUnlockComplete();  // it was closed at once
    co_await popup->Activate(Localization::GetTranslation(self->_featureUnlockTextLocKey), self->_targetImage,
                             [self] {
                                 if (self) self->OnUnlockComplete();
                             });
}

// Also called if the popup couldn't be opened.
Task<> FeatureLocker::FinishUnlock(Ref<FeatureLocker> self) {
    co_await tasks::NextFrame();
    if (self) self->OnUnlockComplete();
}

// Reached from the animation and from the popup's end. The first call does the work and the guard
// drops later ones, as well as those after UnlockAnimationTest, which doesn't set _isUnlocking.
void FeatureLocker::OnUnlockComplete() {
    if (!_isUnlocking) return;
    UpdateAccessState();
    _onUnlocked.Raise();
    _isUnlocking = false;
    OnUnlock.Raise(true);  // raised once more, now that the button is unlocked
}

void FeatureLocker::FeatureUnlocked(std::string lockId) {
    // Lockers that only follow an id are refreshed this way; the one being unlocked waits for
    // OnUnlockComplete.
    if (lockId == LockId && !_isUnlocking) UpdateAccessState();
}

void FeatureLocker::Clicked(bool hasAccess) {
    if (!hasAccess) OnLockedTabClicked();
}

void FeatureLocker::OnLockedTabClicked() {
    if (!_lockReason.empty())
        InfoPopupController::Say(Localization::GetTranslation(_lockReason), Owner()->Position());
}

void LevelFeatureLocker::OnLockedTabClicked() {
    if (!_lockReason.empty()) return FeatureLocker::OnLockedTabClicked();
    Popup::New<InfoPopupController>()
        .OnOpen([self = Ref(this)](InfoPopupController& popup) {
            if (!self) return;
            popup.ActivateChapterUnlock(self->_unlockLevel, self->_useDefaultPopupPosition
                                                                ? popup.DefaultPosition()
                                                                : self->Owner()->Position());
        })
        .SetBackdrop(BackdropUsage::None);
}

bool LevelFeatureLocker::ShouldTabBeUnlocked() const { return PlayerLevel() >= _unlockLevel; }

bool LevelFeatureLocker::ShouldTabBeForeshadowed() const {
    // The first test is needed because a level of 0 or more would also pass the comparison with
    // -1.
    return _foreshadowLevel >= 0 && PlayerLevel() >= _foreshadowLevel;
}

}  // namespace ombrik
