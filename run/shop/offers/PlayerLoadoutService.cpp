/*
 * Chooses the gears that a shop offers, from the player's deck and the core gears.
 * GenerateShopGears draws each slot from a weighted list of candidates, while ABGachaGenerateGears
 * uses up a shuffled pool of the deck that lasts from shop to shop, and adds core gears. That pool
 * and its shuffle count belong together: they are reset, remembered and recalled as a pair. The
 * paid slot has two pools of its own, which shrink when an offer is rejected and fill up again
 * once empty. InitializeAsync must have run first, since it loads the core gear rates and the
 * showcase gears.
 */
#include "run/shop/offers/PlayerLoadoutService.h"

#include <algorithm>
#include <cmath>

#include "board/gear/GearController.h"
#include "common/names/ItemNames.h"
#include "common/utility/MiscUtility.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/RaritySO.h"
#include "items/config/RunSettings.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "persistence/records/LocalSaves.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"

namespace ombrik {

DESCRIBE(PlayerLoadoutService, _remoteConfigService, _gearService, _itemService)

Ref<PlayerLoadoutService> GetPlayerLoadoutService() { return BaseGameContext::Get<PlayerLoadoutService>(); }

namespace {

using Pointer = PlayerLoadoutService::Pointer;
using Definitions = PlayerLoadoutService::Definitions;

bool Has(const Definitions& gears, const Ref<ScriptableGear>& gear) {
    return std::ranges::find(gears, gear) != gears.end();
}

// By cost, then by production requirement; gears equal in both keep their order.
void SortByCost(std::vector<Pointer>& gears) {
    std::ranges::stable_sort(gears, {}, [](const Pointer& gear) {
        return std::pair(gear->Cost(), gear->ProductionRequirement());
    });
}

// A gear without a rarity ranks as 0.
int RarityOf(const Pointer& gear) { return gear->Rarity() ? gear->Rarity()->Order : 0; }

std::vector<Pointer> Shuffled(std::vector<Pointer> gears) {
    MiscUtility::Shuffle(gears);
    return gears;
}

// The index must lie within the list. The rest keeps its order, which matters for a pool that is
// taken from the front.
Pointer TakeAt(std::vector<Pointer>& gears, int index) {
    const auto place = gears.begin() + index;
    Pointer taken = *place;
    gears.erase(place);
    return taken;
}

// Draws the index of a gear. Cheaper ones are likelier.
int DrawCheap(const std::vector<Pointer>& gears) {
    std::vector<MiscUtility::Weighted<int>> entries;
    // Costs of 1 and 4 give weights of 1 and 0.25, so the first is four times as likely. The lower
    // bound of 1 avoids a division by zero for a gear that costs nothing.
    for (const Pointer& gear : gears)
        entries.emplace_back(1 / static_cast<float>(std::max(1, gear->Cost())),
                             static_cast<int>(entries.size()));
    return MiscUtility::GetWeightedRandomResult(entries).second;
}

// Tries three rounds, each less strict: gears neither offered now nor left unsold before, then
// those not offered now, then any candidate. So repeats appear before a slot stays empty, and null
// means that there are no candidates. A gear listed several times is likelier to be drawn.
Pointer DrawGear(const std::vector<Pointer>& candidates, const Definitions& offered,
                 const Definitions& unsold) {
    const auto draw = [&](auto isAllowed) -> Pointer {
        std::vector<Pointer> allowed;
        std::ranges::copy_if(candidates, std::back_inserter(allowed), isAllowed);
        return allowed.empty() ? nullptr : MiscUtility::GetRandom(allowed);
    };
    const auto isNew = [&](const Pointer& gear) { return !Has(offered, gear->GearSettings); };
    if (auto gear =
            draw([&](const Pointer& each) { return isNew(each) && !Has(unsold, each->GearSettings); }))
        return gear;
    if (auto gear = draw(isNew)) return gear;
    return draw([](const Pointer&) { return true; });
}

struct GearTier {
    int Rank, Level;
    double Power;
};

// All ranks and levels that a gear of this rarity can reach.
std::vector<GearTier> GetTiers(const GearUpgradeSystem& upgrades, const Ref<RaritySO>& rarity) {
    std::vector<GearTier> tiers;
    GearSerializer gear;
    for (gear.Rank = 1; gear.Rank <= upgrades.GetMaxRank(rarity); ++gear.Rank) {
        // The level starts again at 1 for each rank, and the limit is asked for anew because it
        // may depend on the rank.
        for (gear.Level = 1; gear.Level <= upgrades.GetMaxLevel(gear, rarity); ++gear.Level)
            tiers.push_back({gear.Rank, gear.Level, upgrades.GetPower(gear, rarity)});
    }
    return tiers;
}

}  // namespace

Task<> PlayerLoadoutService::InitializeAsync() {
    const auto config = _remoteConfigService->GetRemoteConfiguration<InGameShopConfig>();
    _coreQuantityRates = config->GetCoreQuantityRates();
    for (const std::string& name : config->PaidSlotShowcaseGears) {
        const auto id = EnumFromName<ItemNames>(name);
        const auto gear = id ? _itemService->TryGet(*id).As<ScriptableGear>() : nullptr;
        // Names that match no item, or an item that isn't a gear with a controller, are left out,
        // so a wrong remote value doesn't stop the start.
        if (gear && gear->HasGearController()) _showcaseGears.push_back(gear);
    }
    return Service::InitializeAsync();
}

// Works on a copy, so the deck itself keeps the gears without a controller. Duplicates stay in.
std::vector<Pointer> PlayerLoadoutService::DeckGears() const {
    auto gears = _gearService->Deckbuilding().CurrentDeck()->GetDeck();
    std::erase_if(gears, [](const Pointer& gear) { return !gear->GearSettings->HasGearController(); });
    return gears;
}

// Of several gears with the same definition, the first in the deck stays.
std::vector<Pointer> PlayerLoadoutService::DifferentDeckGears() const {
    std::vector<Pointer> different;
    Definitions seen;
    for (const Pointer& gear : DeckGears()) {
        if (Has(seen, gear->GearSettings)) continue;
        seen.push_back(gear->GearSettings);
        different.push_back(gear);
    }
    return different;
}

std::vector<Pointer> PlayerLoadoutService::GetCoreGearsByTier(int maxTier, bool isPremium) const {
    std::vector<Pointer> gears;
    for (const auto& gear : _gearService->CoreGear()) {
        const auto type = gear->ThisSpawningType;
        // Premium and regular shops have separate spawning types and tiers, so a gear can be open
        // to one and closed to the other at the same maxTier.
        const bool isSold =
            type == SpawningType::Both || type == (isPremium ? SpawningType::Premium : SpawningType::Regular);
        const auto tier = isPremium ? gear->SpawningTierPremium : gear->SpawningTierRegular;
        if (isSold && static_cast<int>(tier) <= maxTier && gear->HasGearController())
            gears.push_back(gear->AsGear(1, 1));
    }
    return gears;
}

// Offers drawn from all candidates

PlayerLoadoutService::ShopGears PlayerLoadoutService::GenerateShopGears(int currentWave, int maxTier,
                                                                        bool isPremium,
                                                                        const Definitions& unsoldPreviously,
                                                                        bool isReroll) {
    // A reroll at wave 0 doesn't come here but goes through the normal draw.
    if (currentWave == 0 && !isReroll) return FillFirstShopOfLevel();
    Definitions exempt, unsold = unsoldPreviously, offered;
    if (_remoteConfigService->GetRemoteConfiguration<ABTestingInGameShopRevamp>()
            ->ProductionGearsDuplicatesAllowed) {
        // Exempt gears are neither noted as offered nor held back as unsold, so they can fill
        // several slots of one shop.
        exempt = {_itemService->Get<ScriptableGear>(ItemNames::GearProductionOne),
                  _itemService->Get<ScriptableGear>(ItemNames::GearProductionTwo)};
        std::erase_if(unsold, [&](const auto& gear) { return Has(exempt, gear); });
    }
    auto candidates = BuildCandidatePool(maxTier, isPremium);
    ApplyProductionPoolAmounts(candidates);
    ShopGears slots(SHOP_SLOT_COUNT);
    for (Pointer& slot : slots) {
        slot = DrawGear(candidates, offered, unsold);
        // The candidates don't change within the loop, so a null here means that the list is
        // empty. The remaining slots stay null, and callers must expect that.
        if (!slot) break;
        if (!Has(exempt, slot->GearSettings)) offered.push_back(slot->GearSettings);
    }
    return Shuffled(slots);
}

std::vector<Pointer> PlayerLoadoutService::BuildCandidatePool(int maxTier, bool isPremium) const {
    auto candidates = DifferentDeckGears();
    std::vector<Pointer> additions;
    if (!isPremium) {
        additions = GetCoreGearsByTier(maxTier, false);
    } else if (const auto gear = _itemService->TryGet(ItemNames::GearProductionThree).As<ScriptableGear>();
               gear && gear->HasGearController()) {
        // A premium shop adds this one gear instead of the core gears.
        additions = {gear->AsGear(1, 1)};
    }
    for (const Pointer& gear : additions) {
        // The player's own gear wins over the fresh one at level 1, so he doesn't get a weaker
        // copy of what he has.
        if (std::ranges::find(candidates, gear->GearSettings, &Gear::GearSettings) == candidates.end())
            candidates.push_back(gear);
    }
    return candidates;
}

// Repeats gears of production as often as the remote values say, which makes them likelier to be drawn. The
// limit spares memory; more copies would hardly change the chance.
void PlayerLoadoutService::ApplyProductionPoolAmounts(std::vector<Pointer>& candidates) const {
    const auto config = _remoteConfigService->GetRemoteConfiguration<ABTestingInGameShopRevamp>();
    constexpr int MOST_COPIES = 1000;
    std::vector<Pointer> weighted;
    for (const Pointer& gear : candidates) {
        int amount = 1;
        if (gear->Id() == ItemNames::GearProductionOne) amount = config->ProductionOnePoolAmount;
        if (gear->Id() == ItemNames::GearProductionTwo) amount = config->ProductionTwoPoolAmount;
        // An amount of 3 next to five other gears gives 3 chances in 8. Zero or less takes the
        // gear out of the draw.
        weighted.insert(weighted.end(), static_cast<std::size_t>(std::clamp(amount, 0, MOST_COPIES)), gear);
    }
    candidates = std::move(weighted);
}

PlayerLoadoutService::ShopGears PlayerLoadoutService::FillFirstShopOfLevel() const {
    auto cheap = DifferentDeckGears();
    // Any of the deck is removed, and a fresh one goes to the front after sorting. That way there
    // is exactly one, and the cut below can't drop it.
    std::erase_if(cheap, [](const Pointer& gear) { return gear->Id() == ItemNames::GearProductionOne; });
    SortByCost(cheap);
    cheap.insert(cheap.begin(),
                 _itemService->Get<ScriptableGear>(ItemNames::GearProductionOne)->AsGear(1, 1));
    // Keeps the cheapest gears behind it. If the deck has too few different ones, this fills up
    // with null instead.
    cheap.resize(SHOP_SLOT_COUNT);
    return Shuffled(cheap);
}

// Offers drawn from the pool

PlayerLoadoutService::ShopGears PlayerLoadoutService::ABGachaGenerateGears(int currentWave, int maxTier,
                                                                           bool isPremium,
                                                                           const Definitions& existingGears) {
    ShopGears slots(SHOP_SLOT_COUNT);
    // The slots that the deck doesn't fill are meant for core gears. At wave 0 that is one, which
    // takes the gear of production below.
    const int amount = SHOP_SLOT_COUNT - CalculateCoreGearQuantity(currentWave);
    const int filled = FillGearsWithDeckPool(currentWave, isPremium, slots, amount);
    if (currentWave == 0) {
        slots.back() = _itemService->Get<ScriptableGear>(ItemNames::GearProductionOne)->AsGear(1, 1);
    } else {
        // Starts at the number really filled, so core gears also step in if the deck gave fewer
        // than wanted.
        FillWithCoreGears(maxTier, isPremium, existingGears, slots, filled);
        if (isPremium) RemoveDuplicate(slots);
    }
    return Shuffled(slots);
}

int PlayerLoadoutService::CalculateCoreGearQuantity(int currentWave) const {
    if (currentWave == 0) return 1;
    auto draw = static_cast<float>(Random::Shared().Below(100));
    // Walks through the weights and subtracts each one passed. With weights of 50 and 30, a draw
    // of 70 misses the first, leaves 20 and hits the second; a draw of 90 leaves 40, misses both
    // and gives 0.
    for (const CoreGearQuantityRate& rate : _coreQuantityRates) {
        if (draw <= rate.Weight) return rate.Amount;
        draw -= rate.Weight;
    }
    return 0;
}

// The count tells the first pass through the deck from later ones, so the pool should be refilled
// through here.
void PlayerLoadoutService::RefillGearShopPool() {
    ++_shuffleCount;
    _gearShopPool = Shuffled(DeckGears());
}

int PlayerLoadoutService::FillGearsWithDeckPool(int currentWave, bool isPremium, ShopGears& slots,
                                                int amount) {
    // Read before any refill, so it holds for the whole call. The shop that makes the first
    // shuffle takes from the front, the following ones prefer cheap gears while the count is 1,
    // and later passes take the shuffled order from the front.
    const bool isFirstPass = _shuffleCount == 1;
    if (currentWave == 0 && _gearShopPool.empty()) {
        RefillGearShopPool();
        // Together with taking from the front, this gives the first shop the cheapest gears.
        SortByCost(_gearShopPool);
    }
    for (int i = 0; i < amount; ++i) {
        if (_gearShopPool.empty()) RefillGearShopPool();
        // Still empty after a refill: the deck has no usable gears. The caller learns how many
        // slots are filled.
        if (_gearShopPool.empty()) return i;
        Pointer& slot = slots[static_cast<std::size_t>(i)];
        if (isPremium) {
            const auto deck = Shuffled(DeckGears());
            // Takes the rarest of the whole deck, not just of the pool. The first of equals wins,
            // so the shuffle before is what varies the choice. Several slots can get the same gear
            // here; from wave 1 on, RemoveDuplicate looks for replacements.
            slot = *std::ranges::max_element(deck, {}, RarityOf);
            std::erase(_gearShopPool, slot);
        } else {
            slot = TakeAt(_gearShopPool, isFirstPass ? DrawCheap(_gearShopPool) : 0);
        }
    }
    return amount;
}

void PlayerLoadoutService::FillWithCoreGears(int maxTier, bool isPremium, const Definitions& existingGears,
                                             ShopGears& slots, int from) const {
    std::vector<MiscUtility::Weighted<Pointer>> production;
    std::vector<Pointer> others;
    for (const Pointer& gear : GetCoreGearsByTier(maxTier, isPremium)) {
        if (gear->GearSettings->ThisGearType() == GearType::Producer) {
            const auto count = std::ranges::count(existingGears, gear->GearSettings);
            // The more of a producer there are in existingGears, the rarer it gets: none gives a
            // weight of 1, one gives 1/4, two give 1/7.
            production.emplace_back(1 / (3 * static_cast<float>(count) + 1), gear);
        } else {
            others.push_back(gear);
        }
    }
    const float producerRate =
        _remoteConfigService->GetRemoteConfiguration<InGameShopConfig>()->ProducerRates;
    for (std::size_t i = static_cast<std::size_t>(from); i < slots.size(); ++i) {
        // With a rate of 60, about 40 of 100 draws want another gear. If the wanted kind has run
        // out, the other one fills in; if both are empty, the slot stays as it is.
        const bool wantsOther = Random::Shared().Double() * 100 > producerRate;
        if (!production.empty() && !(wantsOther && !others.empty()))
            slots[i] = MiscUtility::GetWeightedRandomResult(production).second;
        else if (!others.empty())
            slots[i] = TakeAt(others, Random::Shared().Below(static_cast<int>(others.size())));
    }
}

// Leaves the first of equal gears and replaces later ones by the rarest gear not seen yet, from
// the deck or else from RvCoreGear. If neither has one, the duplicate stays. A replacement may
// equal a gear further on, which is then replaced in its turn.
void PlayerLoadoutService::RemoveDuplicate(ShopGears& slots) const {
    Definitions seen;
    const auto rarestNewOne = [&](std::vector<Pointer> gears) -> Pointer {
        std::erase_if(gears, [&](const Pointer& gear) { return Has(seen, gear->GearSettings); });
        // For an empty list this is the end, which must not be dereferenced.
        const auto rarest = std::ranges::max_element(gears, {}, RarityOf);
        return rarest == gears.end() ? nullptr : *rarest;
    };
    for (Pointer& slot : slots) {
        if (!slot) continue;
        if (Has(seen, slot->GearSettings)) {
            Pointer other = rarestNewOne(Shuffled(DeckGears()));
            if (!other) {
                std::vector<Pointer> best;
                for (const auto& gear : _gearService->Settings->RvCoreGear)
                    best.push_back(gear->AsGear(1, 1));
                other = rarestNewOne(best);
            }
            if (other) slot = other;
        }
        seen.push_back(slot->GearSettings);
    }
}

void PlayerLoadoutService::ResetGearShopPool() {
    _gearShopPool.clear();
    // The next shuffle counts as the first pass again, with its preference for cheap gears.
    _shuffleCount = 0;
}

// Stores ids instead of the gears, so Recall gets them from the deck as it is then. It adds to
// NotOffered without clearing it, so pass a fresh record.
void PlayerLoadoutService::Remember(ShopMemory& memory) const {
    memory.Shuffles = _shuffleCount;
    for (const Pointer& gear : _gearShopPool) memory.NotOffered.push_back(gear->Id());
}

void PlayerLoadoutService::Recall(const ShopMemory& memory) {
    _shuffleCount = memory.Shuffles;
    _gearShopPool.clear();
    const auto deck = DeckGears();
    for (const ItemNames id : memory.NotOffered) {
        const auto gear = std::ranges::find(deck, id, &Gear::Id);
        // Keeps the remembered order, as later passes take from the front. Ids no longer in the
        // deck are dropped.
        if (gear != deck.end()) _gearShopPool.push_back(*gear);
    }
}

// The slot for videos and diamonds

PaidSlotOffer PlayerLoadoutService::SelectPaidSlotGear(bool isShowcaseShop) {
    if (isShowcaseShop) {
        // Without a showcase gear, the offer falls back to the deck.
        if (Pointer gear = TrySelectShowcaseGear()) return {gear, PaidSlotSource::SHOWCASE};
    }
    // Choosing doesn't remove a gear, so the same one can come again until it is rejected. When
    // the last one has been rejected, the whole deck is open again.
    if (_paidSlotPool.empty()) _paidSlotPool = DeckGears();
    if (_paidSlotPool.empty()) return {};
    return {MiscUtility::GetRandom(_paidSlotPool), PaidSlotSource::DECK};
}

// A gear that the player may not own yet. It is as strong as his own of that kind, or as the best one of his deck.
Pointer PlayerLoadoutService::TrySelectShowcaseGear() {
    const auto deck = _gearService->Deckbuilding().CurrentDeck()->GetDeck();
    if (_showcasePool.empty()) _showcasePool = _showcaseGears;
    if (deck.empty() || _showcasePool.empty()) return nullptr;
    const auto definition = MiscUtility::GetRandom(_showcasePool);
    // Pairs compare their first part first, so a gear of the same kind with power 20 beats another
    // with power 90. Without one of that kind, the 90 is the target.
    const auto strongest = *std::ranges::max_element(deck, {}, [&](const Pointer& gear) {
        return std::pair(gear->GearSettings == definition, gear->Power);
    });
    return BuildShowcaseGear(*definition, strongest->Power);
}

// At the rank and level that come closest to that power.
Pointer PlayerLoadoutService::BuildShowcaseGear(const ScriptableGear& definition, double targetPower) const {
    const GearUpgradeSystem& upgrades = _gearService->UpgradeSystem();
    const auto tiers = GetTiers(upgrades, definition.Rarity);
    // There must be at least one tier, as the result is used unchecked. On a tie the earlier one
    // wins: powers of 14 and 20 are both 3 away from 17, and 14 is taken if it comes first.
    const auto closest = std::ranges::min_element(
        tiers, {}, [&](const GearTier& tier) { return std::abs(tier.Power - targetPower); });
    // AsGear takes the level before the rank, the reverse of their order in GearTier.
    const Pointer gear = definition.AsGear(closest->Level, closest->Rank);
    upgrades.UpdateGearStats(*gear);
    return gear;
}

void PlayerLoadoutService::RejectPaidSlotOffer(const PaidSlotOffer& offer) {
    if (!offer.Gear) return;
    // The showcase pool holds definitions, and its offers are newly built gears, so it must be
    // searched by definition. The deck pool holds the offered gear itself.
    if (offer.Source == PaidSlotSource::SHOWCASE)
        std::erase(_showcasePool, offer.Gear->GearSettings);
    else
        std::erase(_paidSlotPool, offer.Gear);
}

// Both fill up again at their next use, the first one from the deck as it is then.
void PlayerLoadoutService::ResetPaidSlotPool() {
    _paidSlotPool.clear();
    _showcasePool.clear();
}

}  // namespace ombrik
