#pragma once

#include "run/shop/offers/ShopOfferPlan.h"

namespace ombrik {

class GearController;
class ShopCandidatePool;
struct ShopRollContext;

// An offer that is sold as a merged gear.
struct PreMergeRoll {
    int PoolIndex = -1;  // -1: none
    int Tier = ShopSlotOffer::NO_PRE_MERGE;
};

// Decides which gears the shop sells merged, and for which price.
class PreMergeOfferResolver {
public:
    static constexpr int PREMIUM_MERGE_TIER = 2;

    // Chooses at most one of the gears that are sold for coins.
    static PreMergeRoll RollCoinOffer(const ShopRollContext& context, const ShopCandidatePool& pool,
                                      int excludePoolIndex);
    static bool CanBeMerged(const Gear& gear);
    static int DrawTier(const Gear& gear);  // at least 2; only for gears that can be merged

    static int ComputeCost(int baseCost, int surchargeTier, int appliedTier);
    static bool CanIncreaseMergeTier(const GearController& gear, int newTier);
    static bool TryApplyPremiumTier(GearController& gear, int tier);  // true if its tier has risen
};

}  // namespace ombrik
