#include "run/shop/GearStoreSlot.h"

#include "board/gear/GearController.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "common/components/FadeGroup.h"
#include "platform/data/Describe.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "run/bookkeeping/GameWorldStatsManager.h"

namespace ombrik {

DESCRIBE(GearStoreSlot, _scaleMultiplier, _targetRestingPosition, _anim, _displayCostText, _yesAffordParent,
         _noAffordParent, _purchaseRootParent, (_freeRootParent, Optional),
         (_rewardedADButtonController, Optional), _fadeGroup)

void GearStoreSlot::OnCreated() {
    GameWorldStatsManager::Instance()->OnCoinsChanged.Add(
        this, std::function<void(float)>([this](float) { RefreshAffordability(); }));
    SetStatusToNull();
}

void GearStoreSlot::AddGear(GearController& gear) {
    _gearDisplay = &gear;
    gear.Owner()->SetParent(Owner());
    GearPurchaseModule& purchase = gear.PurchaseModule();
    purchase.SetCost(purchase.Cost());
    GearPlacementModule& placement = gear.PlacementModule();
    placement.SetDisableAutoMotion(true);
    placement.SetTrackingTransform(nullptr);
    const Vec3 place = _targetRestingPosition->Position();
    placement.SetRestingPosition({place.X, place.Y});
    placement.JumpToPosition();
    _failedPurchase = purchase.OnFailedPurchased.Add(this, &GearStoreSlot::PurchaseFailed);
    _selection = placement.OnSelectionStatusChanged.Add(this, &GearStoreSlot::SelectionChanged);
    SetPaymentMode(PaymentMode::Coins, 0);
    OnGearChanged.Raise(*this);
}

void GearStoreSlot::RemoveGear(GearController& gear) {
    if (_gearDisplay != &gear) return;
    _failedPurchase.Disconnect();
    _selection.Disconnect();
    gear.PlacementModule().SetDisableAutoMotion(false);
    if (!gear.Destroyed()) gear.Owner()->SetParent(nullptr);
    _gearDisplay = nullptr;
    _payment = PaymentMode::Coins;
    SetStatusToNull();
    OnGearChanged.Raise(*this);
}

void GearStoreSlot::SetPaymentMode(PaymentMode payment, int basePrice) {
    _payment = payment;
    _basePrice = basePrice;
    if (!_gearDisplay) return;
    const bool isVideo = payment == PaymentMode::RewardedVideo;
    GearPurchaseModule& purchase = _gearDisplay->PurchaseModule();
    purchase.RewardedADButtonForPurchase = isVideo ? _rewardedADButtonController : nullptr;
    _displayCostText->SetText(std::to_string(purchase.CurrentCost()));
    _purchaseRootParent->SetActive(!isVideo);
    if (_freeRootParent) _freeRootParent->SetActive(isVideo);
    RefreshAffordability();
}

void GearStoreSlot::SetStatusToNull() {
    _purchaseRootParent->SetActive(false);
    if (_freeRootParent) _freeRootParent->SetActive(false);
    _anim->SetBool("Gear Held", false);
}

void GearStoreSlot::RefreshAffordability() {
    if (!_gearDisplay) return;
    const bool isAffordable =
        _payment != PaymentMode::Coins ||
        GameWorldStatsManager::Instance()->Coins() >= _gearDisplay->PurchaseModule().CurrentCost();
    _yesAffordParent->SetActive(isAffordable);
    _noAffordParent->SetActive(!isAffordable);
}

void GearStoreSlot::Fade(float alpha, float duration) { _fadeGroup->Fade(alpha, duration); }

void GearStoreSlot::PurchaseFailed(GearController&) { _anim->SetTrigger("Failed Purchase"); }
void GearStoreSlot::SelectionChanged(GearController&, bool isHeld) { _anim->SetBool("Gear Held", isHeld); }

}  // namespace ombrik
