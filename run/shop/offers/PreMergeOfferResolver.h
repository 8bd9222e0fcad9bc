#pragma once

#include "run/shop/offers/ShopOfferPlan.h"

namespace ombrik {

class GearController;
class ShopCandidatePool;
struct ShopRollContext;

// An offer of the pool that comes merged already.
struct PreMergeRoll {
    int PoolIndex = -1;  // none
    int Tier = ShopSlotOffer::NO_PRE_MERGE;
};

// Decides which gears the shop sells already merged, and at what price.
class PreMergeOfferResolver {
public:
    static constexpr int PREMIUM_MERGE_TIER = 2;

    // At most one of those sold for coins.
    static PreMergeRoll RollCoinOffer(const ShopRollContext& context, const ShopCandidatePool& pool,
                                      int excludePoolIndex);
    static bool CanBeMerged(const Gear& gear);
    static int DrawTier(const Gear& gear);  // from 2 on; only for one that can be merged

    static int ComputeCost(int baseCost, int surchargeTier, int appliedTier);
    static bool CanIncreaseMergeTier(const GearController& gear, int newTier);
    static bool TryApplyPremiumTier(GearController& gear, int tier);  // true when it has risen
};

}  // namespace ombrik
