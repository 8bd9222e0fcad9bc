/*
 * Decides by chance whether all gears of a shop are offered together, and can put together a
 * matching set of gears. Resolve either carries on an offer that persists or rolls for a new one;
 * the roll updates the last showing and the pity in the config that is passed in. If the policy
 * lets offers persist, a success is remembered for the visit, so that a reroll of the shop doesn't
 * take the offer away.
 */
#include "run/shop/offers/ClaimAllOfferResolver.h"

#include <algorithm>

#include "common/utility/MiscUtility.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "platform/data/Random.h"
#include "run/shop/RerollVariants.h"
#include "run/shop/VideoGearOffers.h"
#include "run/shop/offers/ShopCandidatePool.h"
#include "run/shop/offers/ShopRollContext.h"

namespace ombrik {

ClaimAllPolicy ClaimAllPolicy::From(const ABTestingClaimAllOverhaul& config) {
    const bool isNew = config.Enable;
    // The values follow the order of the fields. The third is true in both cases, so with a policy
    // from here the grid space doesn't matter to Resolve.
    return {isNew, isNew, true, isNew, isNew};
}

bool ClaimAllOfferResolver::Resolve(const ShopRollContext& context, ABTestingGetAllGearsRVConfig& config,
                                    const ClaimAllPolicy& policy, float pityIncrement, bool withClaimAll,
                                    bool persisting, bool bestGearWasOffered) {
    bool isOffered = persisting;
    // A persisting offer skips the roll, and so changes neither the pity nor the wave of the last
    // showing.
    if (withClaimAll && !bestGearWasOffered && !persisting) {
        constexpr int neededSpace = 3;
        isOffered = Roll(context, config, policy, pityIncrement) &&
                    (policy.IgnoresGridSpaceRequirement || context.HasEnoughSpaceOnGrid(neededSpace));
    }
    if (isOffered && policy.PersistsAcrossRerolls) _activeThisVisit = true;
    return isOffered;
}

bool ClaimAllOfferResolver::Roll(const ShopRollContext& context, ABTestingGetAllGearsRVConfig& config,
                                 const ClaimAllPolicy& policy, float pityIncrement) {
    if (!config.CanHaveClaimAllGears(context.AnalyticsLevel, context.Wave)) return false;
    float chance = context.GetHealthPressureChance(config);
    if (policy.UsesPity) chance += config.GetAccumulatedPity();
    // A chance of 10 with a pity of 15 makes 25: a draw of 40 fails and adds pityIncrement, a draw
    // of 20 succeeds and sets the pity back to 0.
    if (chance < Random::Shared().Float(0, 100)) {
        if (policy.UsesPity) config.AddPity(pityIncrement);
        return false;
    }
    config.UpdateLastClaimAll(context.Wave);
    if (policy.UsesPity) config.ResetPity();
    return true;
}

void ClaimAllOfferResolver::CuratePool(const ShopRollContext& context, ShopCandidatePool& pool,
                                       const ABTestingGetAllGearsRVConfig& config) {
    Random& random = Random::Shared();
    const auto& lists = *GetGearService()->Settings;
    const auto draw = [&](const std::vector<Ref<ScriptableGear>>& gears) {
        return MiscUtility::GetRandom(gears, random)->AsGear(1, 1);
    };
    auto expensive = GetGearService()->Deckbuilding().CurrentDeck()->GetDeck();
    std::ranges::stable_sort(expensive, std::greater(), [](const auto& gear) { return gear->Cost(); });
    // The costliest four at most; a smaller deck gives fewer.
    expensive.resize(std::min<std::size_t>(expensive.size(), 4));

    // At 0.8, about four of five offers get two gears of production, the others one. They take the
    // first places of the pool.
    const int productionGears = config.ProductionToNonProductionGearPercentage >= random.Float(0, 1) ? 2 : 1;
    for (int i = 0; i < pool.Count(); ++i) {
        if (i < productionGears) {
            const bool isNormal = config.NormalToMultiplierGearPercentage >= random.Float(0, 1);
            pool[i] = draw(isNormal ? lists.CollectAllNormalProductionGear
                                    : lists.CollectAllMultiplierProductionGear);
        } else if (config.CoreToDeckGearPercentage >= random.Float(0, 1) || expensive.empty()) {
            // Also the way out when the deck is empty, as there would be nothing to draw below.
            pool[i] = draw(lists.CollectAllCoreGear);
            // The gear was just made at level 1 and rank 1, so it gets its power from the context.
            // Gears of the deck keep their own.
            pool[i]->Power = context.MaxGearPower;
        } else {
            pool[i] = MiscUtility::GetRandom(expensive, random);
        }
    }
}

}  // namespace ombrik
