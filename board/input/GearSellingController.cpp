/*
 * Shows the selling place while a moveable gear that costs nothing more and sits on a peg is held,
 * together with its price. HeldGearChanged switches the place on and off, SetHoveringStatus tells
 * the animator when the hover changes, and OnSell starts a tween that leaves time for the exit
 * before CompleteHide switches the content off.
 */
#include "board/input/GearSellingController.h"

#include "board/gear/GearController.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/physics/Collider.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearSellingController, _displayCostText, _anim, _content, _contentToHide, _hideDuration)

void GearSellingController::HeldGearChanged(const Ref<GearController>& gear) {
    if (_locked) return;
    if (!gear || !gear->LockModule().Moveable()) {
        _anim->SetBool("Active", false);
        _displayCostText->SetText("");
        // After a sale the running tween switches the content off itself; doing it here would cut
        // the exit short.
        if (!_hiding.IsActive()) Toggle(false);
        return;
    }
    if (gear->PurchaseModule().CurrentCost() != 0 || !gear->CurrentPeg()) return;
    // A tween left from the last sale would otherwise switch the content off under this gear.
    _hiding.Kill();
    _anim->SetBool("Hidden", false);
    Toggle(true);
    _anim->SetBool("Active", true);
    _displayCostText->SetText(Format("{0}<sprite=1>", gear->PurchaseModule().SellValue()));
}

void GearSellingController::SetHoveringStatus(bool status) {
    if (_sellingStatus == status) return;
    _sellingStatus = status;
    _anim->SetBool("Hovering", status);
}

void GearSellingController::OnSell() {
    SetHoveringStatus(false);
    StartHiding();
}

void GearSellingController::StartHiding() {
    _hiding.Kill();
    _anim->SetBool("Hidden", true);
    _hiding = Tween::DelayedCall(_hideDuration, [this] { CompleteHide(); });
    _hiding.BindTo(this);
}

void GearSellingController::CompleteHide() {
    _anim->SetBool("Hidden", false);
    Toggle(false);
}

void GearSellingController::Toggle(bool isOn) {
    _content->SetActive(isOn);
    Owner()->GetComponent<Collider>()->SetEnabled(isOn);
    for (const auto& object : _contentToHide) object->SetActive(!isOn);
}

void GearSellingController::SetLocked(bool isLocked) {
    // Must come before the flag, as HeldGearChanged does nothing once locked.
    if (isLocked) HeldGearChanged(nullptr);
    _locked = isLocked;
}

}  // namespace ombrik
