/*
 * Decides whether a lobby button is open and switches its objects, layout and input to match.
 * Evaluate asks the save first, then the lock service or the player's level, and ends in Unlock,
 * OnUnlocked or ShowLocked. OnUnlocked is for a new unlock: it writes the save at once, may
 * present the feature in a popup, and opens the button in OnUnlockedEnd. Unlock just applies the
 * open state, so it also serves buttons that were opened in an earlier session. After
 * LockThisForever, Evaluate and OnEnabled do nothing.
 */
#include "progression/spare/LockedTabButtonController.h"

#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/widgets/PointerListeners.h"
#include "persistence/PlayerLevel.h"
#include "persistence/WorldMetaLockService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/layout/LayoutElement.h"
#include "progression/locks/FeatureUnlockedPopup.h"
#include "progression/locks/InfoPopupController.h"

namespace ombrik {

DESCRIBE(LockedTabButtonController, useLockID, numberLevelsToUnlock, lockID, forceUnlockAfterNumberOfLevels,
         uniqueIDForUnlockDisplay, lockedParent, unlockedParent, (button, Optional),
         overrideLockReasonDisplay, overrideLockType, localizationKeyForLockOverride, overrideLevel,
         _shouldShowFeatureUnlockPopup, _featureUnlockTextLocKey, (unlockedFeatureTargetImage, Optional),
         (overrideUnlockedFeatureTargetSprite, Optional), _onFeatureUnlockPopupCloseCallback,
         additionalLockItems, deactivateWhenLocked, (_layoutElement, Optional))

namespace {

Ref<WorldMetaLockService> Locks() { return BaseGameContext::Get<WorldMetaLockService>(); }

}  // namespace

// Whether it is due

void LockedTabButtonController::OnFirstFrame() {
    // Until it is open the button takes no room in the layout. OnEnabled may have opened it
    // already, and then its place must stay.
    if (!_isUnlock) SetIgnoreLayout(true);
    Evaluate();
}

void LockedTabButtonController::OnEnabled() {
    // ItemUnlocked gives up its subscription even when it can't open an inactive button, so the
    // opening is made up for here.
    if (!_lockForever && !IsUnlocked() && IsFeatureOpen()) OnUnlocked();  // while this object was inactive
}

bool LockedTabButtonController::IsUnlocked() const {
    return GetData<UIUnlockSave>()->IsUnlocked(uniqueIDForUnlockDisplay);
}

bool LockedTabButtonController::IsFeatureOpen() const { return useLockID && Locks()->IsUnlocked(lockID); }

void LockedTabButtonController::Evaluate() {
    // The popup is up, but Unlock hasn't run. The save already says unlocked, so going on would
    // open the button behind the popup.
    const bool isRevealing = _didShowPopup && !_isUnlock;
    if (_lockForever || isRevealing) return;
    if (IsUnlocked()) return Unlock();
    if (useLockID) {
        constexpr int always = -99;
        // With a lock id the level set for the button is overwritten. An open feature gets -99,
        // which passes the level test below. Otherwise the forced level counts: with 30, a player
        // at level 12 stays locked out, and the default, the largest int, is practically out of
        // reach.
        numberLevelsToUnlock = IsFeatureOpen() ? always : forceUnlockAfterNumberOfLevels;
        auto& event = Locks()->OnItemUnlocked;
        // Evaluate can run many times, but one subscription is enough.
        if (!event.Has(this, &LockedTabButtonController::ItemUnlocked))
            event.Add(this, &LockedTabButtonController::ItemUnlocked);
    }
    if (PlayerLevel() >= numberLevelsToUnlock)
        OnUnlocked();
    else
        ShowLocked();
}

void LockedTabButtonController::ItemUnlocked(const UnlockDetail& detail) {
    if (detail.Key != lockID) return;
    Locks()->OnItemUnlocked.Remove(this, &LockedTabButtonController::ItemUnlocked);
    if (Owner()->IsActiveInHierarchy()) OnUnlocked();
}

// Opening

void LockedTabButtonController::OnUnlocked() {
    // Saved before the popup, so if the game ends meanwhile only the presentation is lost and the
    // next Evaluate opens the button directly.
    GetData<UIUnlockSave>()->Unlock(uniqueIDForUnlockDisplay);
    // The popup comes at most once for each instance, and not for a button that is out of sight.
    if (!_shouldShowFeatureUnlockPopup || _didShowPopup || !Owner()->IsActiveInHierarchy())
        return OnUnlockedEnd();
    _didShowPopup = true;
    // Keeps the locked look until the popup is done.
    ShowParents(false);
    Popup::New<FeatureUnlockedPopup>()
        .OnOpen([self = Ref(this)](FeatureUnlockedPopup& popup) {
            FeatureUnlockPopupAnim(self, &popup).Forget();
        })
        .SetPriority(1);
}

// Waits, because the button has its place only after the next layout.
Task<> LockedTabButtonController::FeatureUnlockPopupAnim(Ref<LockedTabButtonController> self,
                                                         Ref<FeatureUnlockedPopup> popup) {
    co_await tasks::NextFrame();
    co_await tasks::NextFrame();
    if (self && popup)
        co_await popup->Activate(
            Localization::GetTranslation(self->_featureUnlockTextLocKey), self->unlockedFeatureTargetImage,
            [self] {
                if (self) self->_onFeatureUnlockPopupCloseCallback.Raise();
            },
            self->overrideUnlockedFeatureTargetSprite);
    // Also runs when the popup is gone before it could be activated. Otherwise the button would
    // stay locked, as Evaluate returns early while a reveal is pending.
    if (self) self->OnUnlockedEnd();
}

void LockedTabButtonController::OnUnlockedEnd() {
    Unlock();
    // A button opened by its forced level hasn't been unlocked in the service yet, so the feature
    // is unlocked there too.
    if (useLockID) Locks()->Unlock(lockID);
    Destroy(std::exchange(trigger, nullptr));
    if (button) button->SetInteractable(true);
}

void LockedTabButtonController::Unlock() {
    ShowExtras(true);
    ShowParents(true);
    // Set before the event, so listeners that ask IsUnlock get the new answer.
    _isUnlock = true;
    OnUnlock.Raise(true);
    SetIgnoreLayout(false);
}

// Closed

void LockedTabButtonController::LockThisForever() {
    _lockForever = true;
    _isUnlock = false;
    OnUnlock.Raise(false);
    Destroy(std::exchange(trigger, nullptr));
    // Code that runs later finds null here and leaves the button alone.
    Destroy(std::exchange(button, nullptr));
    ShowParents(false);
    ShowExtras(false);
    SetIgnoreLayout(true);
}

void LockedTabButtonController::ShowLocked() {
    ShowParents(false);
    ShowExtras(false);
    if (!button) return;
    button->SetInteractable(false);
    // Evaluate may come here repeatedly, and one trigger does for all presses.
    if (trigger) return;
    trigger = button->Owner()->AddComponent<Clickable>();
    trigger->Clicked.Add(this, &LockedTabButtonController::OnPressedLocked);
}

void LockedTabButtonController::OnPressedLocked() {
    // After a tap at 10.0 one at 10.3 is dropped and one at 10.6 counts, since dropped taps don't
    // move the time. It starts at minus infinity, so the first tap counts.
    if (_lockForever || Clock::Time() - _lastClickTime < 0.5) return;  // caused by the same tap
    _lastClickTime = Clock::Time();
    if (const std::string reason = LockReason(); !reason.empty())
        InfoPopupController::Say(reason, Owner()->Position());
}

std::string LockedTabButtonController::LockReason() const {
    // The override changes just the text: with overrideLevel 20 the hint is made for level 20,
    // while the button still opens at numberLevelsToUnlock.
    if (!overrideLockReasonDisplay) return InfoPopupController::ComputeLevelString(numberLevelsToUnlock);
    if (overrideLockType == OverrideLockType::CustomString)
        return Localization::GetTranslation(localizationKeyForLockOverride);
    return InfoPopupController::ComputeLevelString(overrideLevel);
}

void LockedTabButtonController::ShowParents(bool isUnlocked) {
    lockedParent->SetActive(!isUnlocked);
    unlockedParent->SetActive(isUnlocked);
}

// Both lists are treated alike, so additionalLockItems too are visible only while the button is
// unlocked.
void LockedTabButtonController::ShowExtras(bool isShown) {
    for (const auto* list : {&additionalLockItems, &deactivateWhenLocked}) {
        for (const auto& object : *list) object->SetActive(isShown);
    }
}

void LockedTabButtonController::SetIgnoreLayout(bool ignores) {
    if (_layoutElement) _layoutElement->SetIgnoresLayout(ignores);
}

}  // namespace ombrik
