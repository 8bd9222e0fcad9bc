/*
 * Fills the fourth slot with a strong gear and works out whether it costs a video or diamonds.
 * BeginVisit sets the counts and the price back, Populate puts a gear into the empty slot, and
 * Purchased updates the counts that the next Populate reads. Clear takes away an unsold gear but
 * leaves counts and price alone, so a reroll doesn't make the next gear cheaper. Remember and
 * Recall carry the same state over an interruption; Recall has to come before BeginVisit, which
 * then keeps it.
 */
#include "run/shop/PaidSlotController.h"

#include "board/gear/GearController.h"
#include "board/modules/GearPurchaseModule.h"
#include "common/config/InGameShopConfig.h"
#include "common/names/ItemNames.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/Gear.h"
#include "persistence/records/LocalSaves.h"
#include "run/shop/GearStoreSlot.h"
#include "run/shop/ShopSlotPresenter.h"
#include "run/shop/offers/PlayerLoadoutService.h"
#include "run/shop/offers/PreMergeOfferResolver.h"
#include "run/shop/offers/ShopOfferPlanner.h"

namespace ombrik {

void PaidSlotController::BeginVisit(const InGameShopConfig& config, bool goesOn) {
    // Only an offer stored by Recall, even one without a gear, saves the counts from being reset.
    // Continuing a visit without it starts afresh.
    if (goesOn && _keptOffer) return;
    _hasBeenClaimedThisWave = false;
    _showcasePurchasesThisWave = 0;
    _currentDiamondPrice = config.PaidSlotBaseDiamondPrice;
    _keptOffer.reset();
}

PaidSlotMemory PaidSlotController::Remember() const {
    return {.Offer = _slot ? ShopSlotPresenter::Serialize(*_slot, 0) : std::nullopt,
            .IsShowcase = _currentOffer.Source == PaidSlotSource::SHOWCASE,
            .HasSold = _hasBeenClaimedThisWave,
            .ShowcaseSold = _showcasePurchasesThisWave,
            .DiamondPrice = _currentDiamondPrice};
}

// A missing offer together with HasSold means that the slot was emptied by a sale. It becomes an
// offer without a gear, at which Populate stops, so the sold gear isn't replaced when the run goes
// on.
void PaidSlotController::Recall(const PaidSlotMemory& memory) {
    if (!memory.Offer && !memory.HasSold) return;  // kept by an older version, or by another type of shop
    _hasBeenClaimedThisWave = memory.HasSold;
    _showcasePurchasesThisWave = memory.ShowcaseSold;
    _currentDiamondPrice = memory.DiamondPrice;
    _currentOffer = {.Source = memory.IsShowcase ? PaidSlotSource::SHOWCASE : PaidSlotSource::DECK};
    _keptOffer = memory.Offer ? ShopOfferPlanner::BuildRestoredPlan({*memory.Offer}, 1).Slots.front()
                              : ShopSlotOffer();
}

void PaidSlotController::Populate(const InGameShopConfig& config, bool isShowcaseShop,
                                  bool skipRvAsFirstPurchase) {
    if (!_slot || _slot->GearDisplay()) return;
    // Used once: the next Populate, after a reroll for example, selects a new gear. Only the gear
    // is taken from the kept offer, as Recall has already set the source.
    const auto kept = std::exchange(_keptOffer, std::nullopt);
    if (kept)
        _currentOffer.Gear = kept->Gear;
    else
        _currentOffer = GetPlayerLoadoutService()->SelectPaidSlotGear(
            isShowcaseShop && _showcasePurchasesThisWave < config.PaidSlotShowcasePurchaseCap);
    if (!_currentOffer.Gear) return;
    const auto gear = _currentOffer.Gear->GearSettings->InstantiateGear(_currentOffer.Gear, nullptr);
    // The slot must hold the gear before the payment is set, because SetFree does nothing without
    // one.
    gear->SetCurrentGearHolder(_slot);
    if (_isPremiumShop)
        PreMergeOfferResolver::TryApplyPremiumTier(*gear, PreMergeOfferResolver::PREMIUM_MERGE_TIER);
    // This gear was paid for before the interruption. Returning here leaves out the purchase
    // handlers, so it can't be counted or raise the price a second time.
    if (kept && kept->Payment == PaymentMode::Free) return _slot->SetFree();

    const std::string name = NameOf(_currentOffer.Gear->Id()), source = _currentOffer.AnalyticsSource();
    GearPurchaseModule& purchase = gear->PurchaseModule();
    _slot->SetRewardedVideoId("PurchaseShopFourthSlot_" + source + "_" + name);
    purchase.GemPurchaseLocation = TransactionLocation::PurchaseShopFourthSlot;
    purchase.GemPurchaseAnalyticsProperties.Set("gear_id", name);
    purchase.GemPurchaseAnalyticsProperties.Set("source", source);

    // With a base price of 30 and an increment of 20, the first gear costs a video, the next 30
    // diamonds and the one after that 50. If the video is skipped, the first costs 30 already.
    const bool costsDiamonds = skipRvAsFirstPurchase || _hasBeenClaimedThisWave;
    _lastAppliedPayment = costsDiamonds ? PaymentMode::Diamonds : PaymentMode::RewardedVideo;
    _slot->SetPaymentMode(_lastAppliedPayment, costsDiamonds ? _currentDiamondPrice : 0);
    if (costsDiamonds) purchase.GemCost = _currentDiamondPrice;
    // The increment is copied, since the purchase may come long after the reference to the config
    // has gone.
    const auto onPurchase = [this, increment = config.PaidSlotDiamondPriceIncrement](GearController&) {
        Purchased(increment);
    };
    _purchase = purchase.OnPurchased.Add(onPurchase);
    _videoPurchase = purchase.OnRewardedVideoPurchased.Add(onPurchase);
}

// Both purchase events lead here, and the first one drops both connections, so a gear counts once.
// A video doesn't raise the price in diamonds.
void PaidSlotController::Purchased(int priceIncrement) {
    _hasBeenClaimedThisWave = true;
    if (_currentOffer.Source == PaidSlotSource::SHOWCASE) ++_showcasePurchasesThisWave;
    if (_lastAppliedPayment == PaymentMode::Diamonds) _currentDiamondPrice += priceIncrement;
    _purchase = {};
    _videoPurchase = {};
}

void PaidSlotController::Clear() {
    if (!_slot) return;
    _slot->SetRewardedVideoId("");
    // After a sale the slot is empty, and there is nothing to reject.
    if (!_slot->GearDisplay()) return;
    _purchase = {};
    _videoPurchase = {};
    // The offer is handed back before it is reset, and the handlers are gone before the gear is
    // destroyed.
    GetPlayerLoadoutService()->RejectPaidSlotOffer(_currentOffer);
    _currentOffer = {};
    _slot->Discard();
}

}  // namespace ombrik
