/*
 * Puts the gears of a ShopOfferPlan into the slots, and turns the slots back into records for
 * saving. Entry i of the plan belongs to slot i; where one list is longer, its surplus is left
 * alone. Spawn has to come before ApplyPreMergeTiers and ApplyPremiumPreMerge, which change gears
 * already in their slots and skip empty ones. The methods are const, yet they change the slots
 * that the presenter refers to.
 */
#include "run/shop/ShopSlotPresenter.h"

#include <algorithm>

#include "board/gear/GearController.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "common/names/ItemNames.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/Gear.h"
#include "items/gears/GearService.h"
#include "persistence/records/LocalSaves.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "run/shop/GearStoreSlot.h"
#include "run/shop/offers/PreMergeOfferResolver.h"
#include "run/shop/offers/ShopOfferPlan.h"
#include "run/shop/offers/ShopSlotSaveFormat.h"

namespace ombrik {

Ref<SceneObject> ShopSlotPresenter::GetSlotTransform(int index) const {
    return index >= 0 && index < Count() ? _slots[static_cast<std::size_t>(index)]->Owner() : nullptr;
}

std::vector<Ref<GearController>> ShopSlotPresenter::GetCurrentGears() const {
    std::vector<Ref<GearController>> gears;
    for (const auto& slot : _slots) gears.push_back(slot->GearDisplay());
    return gears;
}

bool ShopSlotPresenter::IsEmpty() const {
    return std::ranges::none_of(_slots, [](const auto& slot) { return bool(slot->GearDisplay()); });
}

void ShopSlotPresenter::Spawn(const ShopOfferPlan& plan) const {
    for (std::size_t i = 0; i < std::min(_slots.size(), plan.Slots.size()); ++i) {
        const ShopSlotOffer& offer = plan.Slots[i];
        _slots[i]->SetRewardedVideoDisabled(plan.RewardedVideoDisabled);
        // A slot that still has a gear keeps it, so Spawn fills gaps and doesn't replace offers.
        // The video setting above reaches such a slot all the same.
        if (_slots[i]->GearDisplay() || !offer.Gear) continue;
        _slots[i]->SetNextLuck(offer.IsLucky);
        offer.Gear->GearSettings->InstantiateGear(offer.Gear, nullptr)->SetCurrentGearHolder(_slots[i]);
        if (offer.Payment == PaymentMode::Free)
            _slots[i]->SetFree();
        else if (offer.Payment != PaymentMode::Coins)
            _slots[i]->SetPaymentMode(offer.Payment, offer.BasePrice);
    }
}

void ShopSlotPresenter::ApplyPreMergeTiers(const ShopOfferPlan& plan) const {
    for (std::size_t i = 0; i < std::min(_slots.size(), plan.Slots.size()); ++i) {
        const ShopSlotOffer& offer = plan.Slots[i];
        const auto gear = _slots[i]->GearDisplay();
        if (!gear || !offer.HasPreMerge()) continue;
        gear->MergeModule().InitializeMergeTier(offer.PreMergeTier);
        // The coin price depends on the tier, so it is computed anew; a slot with another payment
        // keeps what it shows.
        if (offer.Payment == PaymentMode::Coins)
            _slots[i]->RefreshCostDisplay(PreMergeOfferResolver::ComputeCost(
                gear->GearData.Cost, offer.PreMergeTier, offer.PreMergeTier));
    }
}

void ShopSlotPresenter::ApplyPremiumPreMerge(int tier) const {
    for (const auto& slot : _slots) {
        const auto gear = slot->GearDisplay();
        // The tier is tried before the payment is checked, so gears that aren't sold for coins get
        // it too. The gear's own tier is then read back for the price, not assumed to equal
        // `tier`.
        if (gear && PreMergeOfferResolver::TryApplyPremiumTier(*gear, tier) &&
            slot->Payment() == PaymentMode::Coins)
            slot->RefreshCostDisplay(PreMergeOfferResolver::ComputeCost(gear->GearData.Cost, tier,
                                                                        gear->MergeModule().MergeTier()));
    }
}

void ShopSlotPresenter::DiscardAll(const std::function<void(const Ref<ScriptableGear>&)>& unsold) const {
    for (const auto& slot : _slots) {
        // Has to come before Discard, while the slot still holds the gear. `unsold` may be empty;
        // then the gears go without notice.
        if (unsold && slot->GearDisplay()) unsold(slot->GearDisplay()->ScriptableGear);
        slot->Discard();
    }
}

void ShopSlotPresenter::PlaceOrFreeAll() const {
    for (const auto& slot : _slots) {
        const auto gear = slot->GearDisplay();
        if (!gear) continue;
        // Comes before the move, so that the gear goes to the board with no price on it.
        slot->SetFree();
        gear->PurchaseModule().BringToBoard();
        // Each gear draws its own delay of up to 0.25, so they don't all set off together.
        gear->PlacementModule().SetDelayMotion(Random::Looks().Float(0, 0.25f));
    }
}

// Empty slots leave no record, so each record carries its slot's index: gears in slots 0 and 2
// give two records, with 0 and 2.
std::vector<SerializedShopSlot> ShopSlotPresenter::Serialize() const {
    std::vector<SerializedShopSlot> records;
    for (int i = 0; i < Count(); ++i) {
        if (auto record = Serialize(*_slots[static_cast<std::size_t>(i)], i)) records.push_back(*record);
    }
    return records;
}

std::optional<SerializedShopSlot> ShopSlotPresenter::Serialize(const GearStoreSlot& slot, int index) {
    const auto gear = slot.GearDisplay();
    if (!gear) return std::nullopt;
    const GearPurchaseModule& purchase = gear->PurchaseModule();
    // Either mark is enough. A record tells just two kinds apart, so every other gear is saved as
    // Standard.
    const bool isPremium = purchase.IsRVGear || purchase.RewardedADButtonForPurchase;
    // The values are matched by position. Swapping two of the bools would still compile, but save
    // them under each other's meaning.
    return SerializedShopSlot{
        index,
        NameOf(gear->Data->Id()),
        ToInt(gear->Data->Power),
        isPremium,
        ShopSlotSaveFormat::ToSavedKind(isPremium ? SlotKind::BestGearRv : SlotKind::Standard),
        gear->MergeModule().MergeTier(),
        slot.HasDiscount(),
        slot.Payment() == PaymentMode::Free,
        GetGearService()->Deckbuilding().FindEquipedIndex(gear->Data) >= 0};
}

}  // namespace ombrik
