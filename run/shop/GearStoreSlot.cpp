/*
 * Keeps one gear on offer in the shop, shows its price, and sets up the gear's purchase module to
 * charge in the chosen currency. AddGear takes a gear in, decides on its discount and starts with
 * a price in coins; SetPaymentMode or SetFree may then change how it is paid. Each of these paths
 * ends in ShowPrice, which reads the cost back from the gear, so the cost has to be set before the
 * price is shown. RemoveGear undoes what AddGear did to the gear and leaves the slot empty.
 * OnGearChanged is raised at the end of both, when the slot's state is complete.
 */
#include "run/shop/GearStoreSlot.h"

#include "board/gear/GearController.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "common/components/FadeGroup.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/screens/GameplayScreen.h"
#include "items/currencies/CurrencyService.h"
#include "items/skills/CurrencyService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(GearStoreSlot, _scaleMultiplier, _targetRestingPosition, _anim, _displayCostText, _yesAffordParent,
         _noAffordParent, _purchaseRootParent, _freeRootParent, _gemStatus, _discountTag,
         _rewardedADButtonController, _fadeGroup)

void GearStoreSlot::OnCreated() {
    // Read before the slot is animated, since Attach divides by it and a scale caught in
    // mid-animation would give gears the wrong size.
    _restingScale = Owner()->LocalScale();
    GameWorldStatsManager::Instance()->OnCoinsChanged.Add(this, [this](float) { RefreshAffordability(); });
    GetWallet()->GetOnAmountChanged(ItemNames::Diamonds).Add(this, [this](double) {
        RefreshAffordability();
    });
    // A gear may have been added before this runs, and its price must stay visible.
    if (!_gearDisplay) SetStatusToNull();
}

// Adding and removing an offer

void GearStoreSlot::AddGear(GearController& gear) {
    Discard();  // a gear whose video failed returns to its slot, even if there is another offer by now
    _gearDisplay = &gear;
    Fade(1, 0);  // the last offer may have been removed while the slot was hidden
    Attach(gear);
    GearPlacementModule& placement = gear.PlacementModule();
    placement.SetDisableAutoMotion(true);
    placement.SetTrackingTransform(Owner());  // the shop moves when the window changes its shape
    const Vec3 place = _targetRestingPosition->Position();
    placement.SetRestingPosition({place.X, place.Y});
    placement.JumpToPosition();
    // Both connections belong to this gear, not to the slot. RemoveGear cuts them, so a gear that
    // lives on elsewhere no longer moves this slot's animator.
    _failedPurchase = gear.PurchaseModule().OnFailedPurchased.Add(
        this, [this](GearController&) { _anim->SetTrigger("Failed Purchase"); });
    _selection = placement.OnSelectionStatusChanged.Add(
        this, [this](GearController&, bool isHeld) { _anim->SetBool("Gear Held", isHeld); });

    // A decision made by SetNextLuck counts for one gear only. The exchange empties it, and the
    // gear after that is left to chance again.
    const auto decided = std::exchange(_nextLuck, std::nullopt);
    const bool isLucky = decided ? *decided : IsLucky(gear);
    // The cost is halved before SetPaymentMode, because ShowPrice reads it from the gear. The tag
    // is set before it too, and payment in coins leaves the tag as it is.
    gear.PurchaseModule().SetCost(gear.PurchaseModule().Cost() / (isLucky ? 2 : 1));
    _discountTag->SetActive(isLucky);
    _anim->SetTrigger(isLucky ? "Luck" : "Arrive");
    SetPaymentMode(PaymentMode::Coins, _basePrice);
    OnGearChanged.Raise(*this);
}

// Cancels the slot's own scale: in a slot scaled to 2 the gear gets 0.5, and 2 * 0.5 = 1. Neither
// X nor Y of the resting scale may be zero.
void GearStoreSlot::Attach(GearController& gear) const {
    gear.Owner()->SetParent(Owner());
    gear.Owner()->SetLocalScale({1 / _restingScale.X, 1 / _restingScale.Y, 1});
}

// Adds up percentages from the gear, the player's skill and the mode. A sum of 25 wins on rolls 0
// to 24, and a sum of 100 or more wins on each roll below 100. At zero or less no random number is
// drawn.
bool GearStoreSlot::IsLucky(const GearController& gear) const {
    int chance = gear.Luck() + static_cast<int>(GetCurrencyService()->GetSkillPower(SkillID::Luck));
    const auto& mode = CurrentMode();
    if (const auto discount = mode ? mode->TryGetModuleOfType<IGearDiscountModeModule>() : nullptr)
        chance += discount->ComputeExtraDiscountChance();
    return chance > 0 && Random::Shared().Below(100) < chance;
}

bool GearStoreSlot::HasDiscount() const { return _discountTag->IsActive(); }

void GearStoreSlot::RemoveGear(GearController& gear) {
    // A late call for a gear that has already been replaced must not empty the slot of its
    // successor.
    if (_gearDisplay != &gear) return;
    _failedPurchase.Disconnect();
    _selection.Disconnect();
    gear.PlacementModule().SetTrackingTransform(nullptr);
    gear.PlacementModule().SetDisableAutoMotion(false);
    // A destroyed gear has no object left to move. A living one leaves the slot's hierarchy and
    // gets back the scale that Attach changed.
    if (!gear.Destroyed()) {
        gear.Owner()->SetParent(nullptr);
        gear.Owner()->SetLocalScale({1, 1, 1});
    }
    _gearDisplay = nullptr;
    // An empty slot must not go on looking like a free one: the shop takes a fourth slot paid as
    // Free for a gear that the player already owns.
    _payment = PaymentMode::Coins;
    EnforceCounters(false);
    SetStatusToNull();
    OnGearChanged.Raise(*this);
}

void GearStoreSlot::Discard() {
    // A copy, so that the gear can still be destroyed if giving up its holder empties
    // _gearDisplay.
    const auto old = _gearDisplay;
    if (!old) return;
    old->SetCurrentGearHolder(nullptr);
    Destroy(old->Owner());
}

// The price

void GearStoreSlot::SetPaymentMode(PaymentMode payment, int basePrice) {
    // Stored even without a gear, but AddGear goes back to coins. A payment meant for a certain
    // gear must therefore be set after that gear has arrived.
    _payment = payment;
    _basePrice = basePrice;
    if (!_gearDisplay) return;
    if (payment != PaymentMode::Coins) _discountTag->SetActive(false);
    GearPurchaseModule& purchase = _gearDisplay->PurchaseModule();
    purchase.RewardedADButtonForPurchase =
        payment == PaymentMode::RewardedVideo ? _rewardedADButtonController : nullptr;
    // Despite its name, this flag is set for diamonds and not for videos. Only then does basePrice
    // become the cost; in coins the gear keeps its own, perhaps halved, cost.
    purchase.IsRVGear = payment == PaymentMode::Diamonds;
    if (purchase.IsRVGear) purchase.SetCost(basePrice);
    EnforceCounters(true);
    ShowPrice();
}

void GearStoreSlot::SetFree() {
    if (!_gearDisplay) return;
    // The cost goes first, since SetPaymentMode shows it at once. The shop also recognises a gear
    // that is already paid for by its cost of 0.
    _gearDisplay->PurchaseModule().SetCost(0);
    SetPaymentMode(PaymentMode::Free, 0);
}

// Needs a gear in the slot, as does ShowPrice.
void GearStoreSlot::RefreshCostDisplay(int cost) {
    _gearDisplay->PurchaseModule().SetCost(cost);
    _discountTag->SetActive(false);
    ShowPrice();
}

void GearStoreSlot::RestoreRewardedVideoPayment() {
    SetPaymentMode(_rewardedVideoDisabled ? PaymentMode::Diamonds : PaymentMode::RewardedVideo, _basePrice);
}

void GearStoreSlot::SetRewardedVideoId(const std::string& id) {
    _rewardedADButtonController->SetIdOverride(id);
}

void GearStoreSlot::ShowPrice() {
    const int cost = _gearDisplay->PurchaseModule().CurrentCost();
    if (_payment == PaymentMode::Free)
        _displayCostText->SetText(Localization::GetTranslation("l_free"));
    else
        _displayCostText->SetText(
            Format("<sprite={0}> {1}", _payment == PaymentMode::Diamonds ? 0 : 1, cost));
    // A free gear uses the same root as a priced one, with a word instead of a number. Only a
    // video switches to the other root.
    _purchaseRootParent->SetActive(_payment != PaymentMode::RewardedVideo && !_gemStatus);
    _freeRootParent->SetActive(_payment == PaymentMode::RewardedVideo);
    RefreshAffordability();
}

void GearStoreSlot::SetStatusToNull() {
    _purchaseRootParent->SetActive(false);
    _freeRootParent->SetActive(false);
    _discountTag->SetActive(false);
    _anim->SetBool("Gear Held", false);
}

// Runs whenever coins or diamonds change, even while the slot is empty. Videos and free gears cost
// no currency here, so they stay affordable.
void GearStoreSlot::RefreshAffordability() {
    if (!_gearDisplay) return;
    const int cost = _gearDisplay->PurchaseModule().CurrentCost();
    bool isAffordable = true;
    if (_payment == PaymentMode::Coins) isAffordable = GameWorldStatsManager::Instance()->Coins() >= cost;
    if (_payment == PaymentMode::Diamonds) isAffordable = GetWallet()->GetAmount(ItemNames::Diamonds) >= cost;
    _yesAffordParent->SetActive(isAffordable);
    _noAffordParent->SetActive(!isAffordable);
}

// Shows the counters of the currencies in which the offer is paid.
void GearStoreSlot::EnforceCounters(bool isOn) {
    const auto screen = GameplayScreen::Current();
    if (!screen) return;
    if (isOn && _payment == PaymentMode::Diamonds)
        screen->AddDiamondDisplayEnforcer(this);
    else
        screen->RemoveDiamondDisplayEnforcer(this);
    if (isOn && _payment == PaymentMode::RewardedVideo && GetWallet()->GetAmount(ItemNames::SkipTicket) >= 1)
        screen->AddSkipTicketDisplayEnforcer(this);
    else
        screen->RemoveSkipTicketDisplayEnforcer(this);
}

void GearStoreSlot::Fade(float alpha, float duration) { _fadeGroup->Fade(alpha, duration); }

}  // namespace ombrik
