#pragma once

#include "platform/core/Event.h"
#include "platform/core/Ref.h"
#include "run/shop/PaymentMode.h"
#include "run/shop/offers/PaidSlotOffer.h"

namespace ombrik {

class GearController;
class GearStoreSlot;
class InGameShopConfig;

// The fourth slot of some shops. It sells a strong gear: the first for a video, the next for more and more diamonds.
class PaidSlotController {
public:
    PaidSlotController() = default;
    PaidSlotController(Ref<GearStoreSlot> slot, bool isPremiumShop)
        : _slot(slot), _isPremiumShop(isPremiumShop) {}

    void ResetForNewWave(const InGameShopConfig& config);
    // Does nothing if there is an offer already.
    void Populate(const InGameShopConfig& config, bool isShowcaseShop, bool skipRvAsFirstPurchase);
    void Clear();  // removes an unsold offer

private:
    void Purchased(int priceIncrement);

    Ref<GearStoreSlot> _slot;
    bool _isPremiumShop = false;
    int _currentDiamondPrice = 0;
    bool _hasBeenClaimedThisWave = false;
    int _showcasePurchasesThisWave = 0;
    PaymentMode _lastAppliedPayment = PaymentMode::RewardedVideo;
    PaidSlotOffer _currentOffer;
    ScopedConnection _purchase, _videoPurchase;
};

}  // namespace ombrik
