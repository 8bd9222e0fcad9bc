#pragma once

#include <optional>

#include "platform/core/Event.h"
#include "platform/core/Ref.h"
#include "run/shop/PaymentMode.h"
#include "run/shop/offers/PaidSlotOffer.h"
#include "run/shop/offers/ShopOfferPlan.h"

namespace ombrik {

class GearStoreSlot;
class InGameShopConfig;
struct PaidSlotMemory;

// The fourth slot of some shops. It sells a strong gear: the first for a video, the next for more and more diamonds.
class PaidSlotController {
public:
    // A run that goes on calls Recall earlier, since the shop isn't there before its first visit.
    void Initialize(Ref<GearStoreSlot> slot, bool isPremiumShop) {
        _slot = slot;
        _isPremiumShop = isPremiumShop;
    }

    void BeginVisit(const InGameShopConfig& config, bool goesOn);
    // Does nothing if there is an offer already.
    void Populate(const InGameShopConfig& config, bool isShowcaseShop, bool skipRvAsFirstPurchase);
    void Clear();  // removes an unsold offer

    // For an unfinished run, whose next visit goes on.
    PaidSlotMemory Remember() const;
    void Recall(const PaidSlotMemory& memory);

private:
    void Purchased(int priceIncrement);

    Ref<GearStoreSlot> _slot;
    bool _isPremiumShop = false;
    int _currentDiamondPrice = 0;
    bool _hasBeenClaimedThisWave = false;
    int _showcasePurchasesThisWave = 0;
    PaymentMode _lastAppliedPayment = PaymentMode::RewardedVideo;
    PaidSlotOffer _currentOffer;
    std::optional<ShopSlotOffer> _keptOffer;  // without a gear: it is sold
    ScopedConnection _purchase, _videoPurchase;
};

}  // namespace ombrik
