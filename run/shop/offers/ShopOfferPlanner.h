#pragma once

#include <vector>

#include "common/names/ShopType.h"
#include "run/shop/offers/ClaimAllOfferResolver.h"
#include "run/shop/offers/PreMergeOfferResolver.h"
#include "run/shop/offers/ShopOfferGenerator.h"
#include "run/shop/offers/ShopOfferPlan.h"

namespace ombrik {

struct SerializedShopSlot;

// Turns the drawn gears into a plan: the offer of each slot and its price.
class ShopOfferPlanner {
public:
    explicit ShopOfferPlanner(int slotCount) : _slotCount(slotCount) {}

    void BeginVisit();
    void NoteClaimed();  // call it when all gears were bought at once

    ShopOfferPlan BuildFullPlan(const ShopRollContext& context, bool withClaimAll);
    ShopOfferPlan BuildPoolOnlyPlan() const;  // offers only for coins
    // For a visit that goes on. `offersAll`: all gears at once, too.
    ShopOfferPlan RestoreVisit(const ShopRollContext& context, const std::vector<SerializedShopSlot>& records,
                               bool offersAll);
    static ShopOfferPlan BuildRestoredPlan(const std::vector<SerializedShopSlot>& records, int slotCount);

    ShopType CurrentShopType() const { return _currentShopType; }  // of this visit
    ShopOfferGenerator Generator;

private:
    void ChooseShopType(const ShopRollContext& context);
    ShopOfferPlan BuildShopTypePlan(const ShopRollContext& context);
    ShopOfferPlan ProjectPoolOntoSlots(BestGearRoll bestGear, PreMergeRoll preMerge) const;

    int _slotCount;
    ClaimAllOfferResolver _claimAllResolver;
    ShopType _currentShopType = ShopType::REGULAR;
    bool _shopTypeClaimAllClaimed = false;
};

}  // namespace ombrik
