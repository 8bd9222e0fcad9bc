/*
 * Turns the drawn pool into a plan with a gear, payment and merge tier for each slot, and perhaps
 * an offer of all gears at once. BuildFullPlan takes one of three paths: forced offers, the shop
 * type system, or the claim-all policy together with a best gear. They share ProjectPoolOntoSlots
 * and expect that the caller has called Generator.Roll before. RestoreVisit doesn't use the pool
 * but rebuilds the slots from saved records.
 */
#include "run/shop/offers/ShopOfferPlanner.h"

#include "common/config/InGameShopConfig.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "persistence/records/LocalSaves.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "run/rules/GameplayService.h"
#include "run/shop/RerollVariants.h"
#include "run/shop/offers/ShopRollContext.h"
#include "run/shop/offers/ShopSlotSaveFormat.h"
#include "run/shop/offers/ShopTypeResolver.h"

namespace ombrik {

namespace {

Ref<ABTesting_DiamondSinksAlternative> DiamondSinks() {
    return GetRemoteConfiguration<ABTesting_DiamondSinksAlternative>();
}

PaymentMode ResolvePayment(SlotKind kind) {
    if (kind == SlotKind::Standard) return PaymentMode::Coins;
    // The price of a best gear is either diamonds or a video, depending on the variant. Standard
    // slots cost coins in both.
    return DiamondSinks()->Enable ? PaymentMode::Diamonds : PaymentMode::RewardedVideo;
}

ClaimAllOffer OfferAll(bool graysOut) {
    return {DiamondSinks()->Enable, DiamondSinks()->ClaimAllPrice, graysOut};
}

bool UsesNewLoadout() { return GetRemoteConfiguration<ABTestingInGameShopRevamp>()->EnableNewLoadoutLogic; }

}  // namespace

// For a new visit, not for a reroll: Generator.BeginReroll leaves the claimed flag alone, so a
// claimed offer of the shop type system doesn't come back within the visit.
void ShopOfferPlanner::BeginVisit() {
    _claimAllResolver.BeginVisit();
    Generator.BeginVisit();
    _shopTypeClaimAllClaimed = false;
}

ShopOfferPlan ShopOfferPlanner::RestoreVisit(const ShopRollContext& context,
                                             const std::vector<SerializedShopSlot>& records, bool offersAll) {
    // BuildRestoredPlan is static and can't set the shop type, so it is worked out again for
    // CurrentShopType.
    ChooseShopType(context);
    ShopOfferPlan plan = BuildRestoredPlan(records, _slotCount);
    if (!offersAll) return plan;
    const auto policy = ClaimAllPolicy::From(*GetRemoteConfiguration<ABTestingClaimAllOverhaul>());
    // This path doesn't go through Resolve, so the resolver has to be told that the offer is
    // there.
    _claimAllResolver.NoteOffered(policy);
    plan.ClaimAll = OfferAll(policy.GraysOutInsteadOfHiding);
    return plan;
}

void ShopOfferPlanner::NoteClaimed() {
    // The policy and the shop type system keep separate records of a claim. Both are set,
    // whichever of them made the offer.
    _claimAllResolver.NoteClaimed();
    _shopTypeClaimAllClaimed = true;
}

ShopOfferPlan ShopOfferPlanner::BuildFullPlan(const ShopRollContext& context, bool withClaimAll) {
    if (Generator.HasForcedOffers()) {
        // A lesson needs its gears as they are: one that comes merged already fits no partner on the board.
        ShopOfferPlan plan = BuildPoolOnlyPlan();
        plan.ManagesClaimAllButtons = plan.RaisesGearsGeneratedEvent = true;
        return plan;
    }
    // Returns before the best gear is rolled, so shops of this system have no slot for a video or
    // diamonds.
    if (GetRemoteConfiguration<InGameShopConfig>()->EnableShopTypeSystem) return BuildShopTypePlan(context);
    const auto overhaul = GetRemoteConfiguration<ABTestingClaimAllOverhaul>();
    const auto policy = ClaimAllPolicy::From(*overhaul);
    auto& config = CurrentMode()->GetAllGearsRVConfig();
    const bool persisting = _claimAllResolver.IsPersisting(policy, withClaimAll);
    // A persisting offer skips the roll altogether, which also leaves the pool and the last shown
    // wave in the config unchanged.
    const BestGearRoll bestGear =
        persisting ? BestGearRoll()
                   : Generator.RollBestGearOffer(context, CurrentMode()->GetBestGeasRVConfig());
    // Needs to know whether there is a best gear, so it comes after that roll.
    const bool offersAll = _claimAllResolver.Resolve(context, config, policy, overhaul->PityIncrement,
                                                     withClaimAll, persisting, bestGear.HasOffer());
    // Curating has to come before the coin roll and the projection, since both refer to gears by
    // their index in the pool.
    if (offersAll && !UsesNewLoadout() && !policy.SkipsCuratedComposition)
        ClaimAllOfferResolver::CuratePool(context, Generator.Pool(), config);
    // The slot of the best gear is excluded. Otherwise the coin roll could pick it and be lost,
    // because the projection looks at the best gear first.
    ShopOfferPlan plan = ProjectPoolOntoSlots(
        bestGear, PreMergeOfferResolver::RollCoinOffer(context, Generator.Pool(), bestGear.PoolIndex));
    if (offersAll) plan.ClaimAll = OfferAll(policy.GraysOutInsteadOfHiding);
    plan.ManagesClaimAllButtons = plan.RaisesGearsGeneratedEvent = true;
    return plan;
}

void ShopOfferPlanner::ChooseShopType(const ShopRollContext& context) {
    _currentShopType = ShopTypeResolver::Resolve(*GetRemoteConfiguration<InGameShopConfig>(),
                                                 context.AnalyticsLevel, context.Wave);
}

ShopOfferPlan ShopOfferPlanner::BuildShopTypePlan(const ShopRollContext& context) {
    ChooseShopType(context);
    const bool offersAll = _currentShopType == ShopType::CLAIM_ALL && !_shopTypeClaimAllClaimed;
    if (offersAll && !UsesNewLoadout())
        ClaimAllOfferResolver::CuratePool(context, Generator.Pool(), CurrentMode()->GetAllGearsRVConfig());
    ShopOfferPlan plan =
        ProjectPoolOntoSlots({}, PreMergeOfferResolver::RollCoinOffer(context, Generator.Pool(), -1));
    if (offersAll) plan.ClaimAll = OfferAll(true);
    plan.ManagesClaimAllButtons = plan.RaisesGearsGeneratedEvent = true;
    return plan;
}

// Two empty rolls have the index -1, which matches no slot, so each offer stays unmerged and costs
// coins. The flags for the buttons and the event stay false unless the caller sets them.
ShopOfferPlan ShopOfferPlanner::BuildPoolOnlyPlan() const { return ProjectPoolOntoSlots({}, {}); }

ShopOfferPlan ShopOfferPlanner::ProjectPoolOntoSlots(BestGearRoll bestGear, PreMergeRoll preMerge) const {
    ShopOfferPlan plan;
    plan.RewardedVideoDisabled = DiamondSinks()->Enable;
    // The plan has a fixed number of slots whatever the pool holds: two gears for three slots
    // leave the last with a null gear.
    for (int i = 0; i < _slotCount; ++i) {
        ShopSlotOffer& offer = plan.Slots.emplace_back();
        offer.Gear = Generator.Pool().GetOrNull(i);
        offer.BasePrice = DiamondSinks()->PurchaseShopPrice;
        if (i == bestGear.PoolIndex) {
            offer.Kind = SlotKind::BestGearRv;
            offer.PreMergeTier = bestGear.PreMergeTier;
        } else if (i == preMerge.PoolIndex) {
            offer.PreMergeTier = preMerge.Tier;
        }
        // Depends on the kind, so it has to follow the branches above.
        offer.Payment = ResolvePayment(offer.Kind);
    }
    return plan;
}

ShopOfferPlan ShopOfferPlanner::BuildRestoredPlan(const std::vector<SerializedShopSlot>& records,
                                                  int slotCount) {
    ShopOfferPlan plan;
    plan.RaisesGearsGeneratedEvent = true;
    plan.RewardedVideoDisabled = DiamondSinks()->Enable;
    // All slots exist from the start, so a dropped record leaves its own slot empty and doesn't
    // move the others: records for slots 0 and 2 leave slot 1 without a gear.
    plan.Slots.resize(static_cast<std::size_t>(slotCount));
    for (const SerializedShopSlot& record : records) {
        // Has to come before the record's index is used on the slots below.
        if (!ShopSlotSaveFormat::IsRestorable(record, slotCount)) {
            Log::Error(Format("Dropped a saved shop offering: slot {0} is outside this shop's {1} slots.",
                              record.SlotIndex, slotCount));
            continue;
        }
        const std::string name = record.GearName.value_or("");
        const auto id = EnumFromName<ItemNames>(name);
        // An unknown name and an id without a gear definition both end as null, and the record is
        // dropped.
        const auto gear = id ? GetItemService()->TryGet(*id).As<ScriptableGear>() : nullptr;
        if (!gear || !gear->HasGearController()) {
            Log::Error(Format("Dropped a saved shop offering: there is no gear \"{0}\".", name));
            continue;
        }
        const SlotKind kind = ShopSlotSaveFormat::ReadKind(record);
        ShopSlotOffer& offer = plan.Slots[static_cast<std::size_t>(record.SlotIndex)];
        // Serves both as the key to look up the player's own gear and as the fallback if that is
        // no longer equipped. The saved power goes to this gear, not to the player's own.
        const auto plain = gear->AsGear(1, 1);
        plain->Power = record.Power;
        const auto own =
            record.IsOwned ? GetGearService()->Deckbuilding().GetSameGearEquiped(*plain) : nullptr;
        // The values are in the order of the fields of ShopSlotOffer, so a change there must be
        // repeated here. A free record stays free whatever its kind. If two records name the same
        // slot, the later one wins.
        offer = {own ? own : plain,
                 kind,
                 record.IsFree ? PaymentMode::Free : ResolvePayment(kind),
                 DiamondSinks()->PurchaseShopPrice,
                 record.MergeTier,
                 record.IsLucky};
    }
    return plan;
}

}  // namespace ombrik
