/*
 * Chooses which gears the shop sells already merged, at which tier and for what price.
 * RollCoinOffer returns just a pool index and a tier, so the pool itself isn't changed. The
 * functions are static and keep no state; chances and surcharges are read from the remote
 * configuration on each call.
 */
#include "run/shop/offers/PreMergeOfferResolver.h"

#include <cmath>

#include "board/gear/GearController.h"
#include "board/modules/GearMergeModule.h"
#include "common/config/InGameShopConfig.h"
#include "framework/RemoteConfigService.h"
#include "items/balancing/DataProvider.h"
#include "items/config/RunSettings.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/Gear.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "run/shop/offers/ShopCandidatePool.h"
#include "run/shop/offers/ShopRollContext.h"

namespace ombrik {

PreMergeRoll PreMergeOfferResolver::RollCoinOffer(const ShopRollContext& context,
                                                  const ShopCandidatePool& pool, int excludePoolIndex) {
    // The new loadout logic turns off merged offers for coins.
    if (GetRemoteConfiguration<ABTestingInGameShopRevamp>()->EnableNewLoadoutLogic) return {};
    const float chance = GetRemoteConfiguration<InGameShopConfig>()->GetPreMergeChance(context.Wave);
    if (chance <= 0) return {};
    // Each mergeable gear gets a draw of its own and the first hit ends the loop, so earlier slots
    // are favoured: with a chance of 0.5, the first two candidates win with 0.5 and 0.25.
    for (int i = 0; i < pool.Count(); ++i) {
        if (i != excludePoolIndex && CanBeMerged(*pool[i]) && Random::Shared().Float(0, 1) <= chance)
            return {i, DrawTier(*pool[i])};
    }
    return {};
}

bool PreMergeOfferResolver::CanBeMerged(const Gear& gear) {
    return !gear.GearSettings->MergeTiers.empty() &&
           GetDataProvider()->Gears().TryGet<GearComponent>(gear.Id());
}

int PreMergeOfferResolver::DrawTier(const Gear& gear) {
    // The lower bound skips 1, which stands for an offer that isn't merged.
    return Random::Shared().Int(2, static_cast<int>(gear.GearSettings->MergeTiers.size()) + 2);
}

int PreMergeOfferResolver::ComputeCost(int baseCost, int surchargeTier, int appliedTier) {
    const float surcharge = GetRemoteConfiguration<InGameShopConfig>()->GetPreMergeSurcharge(surchargeTier);
    // Each tier doubles the price: a base of 10, a surcharge of 0.5 and an applied tier of 3 give
    // 1.5 * 4 * 10 = 60.
    return RoundToInt((surcharge + 1) * std::exp2(static_cast<float>(appliedTier - 1)) *
                      static_cast<float>(baseCost));
}

bool PreMergeOfferResolver::CanIncreaseMergeTier(const GearController& gear, int newTier) {
    // The definition may be null, so it is tested first. A gear that has reached the tier already
    // is refused.
    return gear.ScriptableGear && !gear.ScriptableGear->MergeTiers.empty() && gear.GearData.IsMergeable &&
           gear.MergeModule().MergeTier() < newTier;
}

bool PreMergeOfferResolver::TryApplyPremiumTier(GearController& gear, int tier) {
    if (!CanIncreaseMergeTier(gear, tier)) return false;
    gear.MergeModule().InitializeMergeTier(tier);
    return true;
}

}  // namespace ombrik
