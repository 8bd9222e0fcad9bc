/*
 * Holds the state for drawing a shop's gears, from which the planner makes its slots. BeginVisit
 * or BeginReroll comes first, then NoteUnsold for gears that were left over, then Roll, and
 * RollBestGearOffer last if it is wanted. The pool, the unsold gears and the reroll flag live on
 * between these calls, so their order matters.
 */
#pragma once

#include <memory>
#include <vector>

#include "platform/core/Ref.h"
#include "run/shop/offers/ShopCandidatePool.h"
#include "run/shop/offers/ShopOfferPlan.h"

namespace ombrik {

class ABTestingGetBestGearRVConfig;
class ScriptableGear;
class ScriptableLevel;
struct ShopRollContext;

// An offer for a video or diamonds.
struct BestGearRoll {
    bool HasOffer() const { return PoolIndex >= 0; }

    // Index in the pool, which is also the slot. -1 means that there is no offer.
    int PoolIndex = -1;
    int PreMergeTier = ShopSlotOffer::NO_PRE_MERGE;
};

// Draws the gears for the shop.
class ShopOfferGenerator {
public:
    using Definitions = std::vector<Ref<ScriptableGear>>;

    void BeginVisit() { Begin(false); }
    void BeginReroll() { Begin(true); }
    // Call it after BeginReroll, which empties the list.
    void NoteUnsold(const Ref<ScriptableGear>& gear) { _unsoldBeforeReroll.push_back(gear); }
    // For tutorials: these gears are offered until ClearForcedOffers.
    void SetForcedOffers(Definitions gears) { _forcedOffers = std::move(gears); }
    void ClearForcedOffers() { _forcedOffers.clear(); }
    bool HasForcedOffers() const { return !_forcedOffers.empty(); }

    // Replaces the whole pool, so the index in an earlier BestGearRoll no longer applies.
    void Roll(const ShopRollContext& context, const ScriptableLevel& level);
    // May replace one gear of the pool by a better one.
    BestGearRoll RollBestGearOffer(const ShopRollContext& context, ABTestingGetBestGearRVConfig& config);
    // Writable, so that the planner can hand it on to be curated after the draw.
    ShopCandidatePool& Pool() { return _pool; }
    const ShopCandidatePool& Pool() const { return _pool; }

private:
    using Pointer = std::shared_ptr<Gear>;

    void Begin(bool isReroll);
    std::vector<Pointer> GetStoreCollection(const ShopRollContext& context,
                                            const ScriptableLevel& level) const;
    bool ShouldSpawnPremiumGear(const ShopRollContext& context,
                                const ABTestingGetBestGearRVConfig& config) const;
    BestGearRoll TryPreMerge(const ShopRollContext& context, const ABTestingGetBestGearRVConfig& config,
                             int index);

    ShopCandidatePool _pool;
    Definitions _unsoldBeforeReroll;
    // Not touched by Begin, so forced offers outlast visits and rerolls.
    Definitions _forcedOffers;
    bool _isReroll = false;
};

}  // namespace ombrik
