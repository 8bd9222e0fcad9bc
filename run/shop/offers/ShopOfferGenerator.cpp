/*
 * Fills the pool for a shop and may then swap one gear for a stronger offer. Roll uses the first
 * source that yields any gears: forced offers, the override of an active setup, the collections of
 * the level, and at last the loadout service. An empty list means that a source has nothing to
 * say, so the next one is asked. RollBestGearOffer changes the pool that Roll has left, so it has
 * to come second.
 */
#include "run/shop/offers/ShopOfferGenerator.h"

#include <algorithm>

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "common/utility/MiscUtility.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/RaritySO.h"
#include "items/config/RunSettings.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "platform/core/Log.h"
#include "platform/data/Random.h"
#include "run/generation/FtueLevelSetupSO.h"
#include "run/generation/FtueLevelSetupService.h"
#include "run/generation/ScriptableLevel.h"
#include "run/shop/VideoGearOffers.h"
#include "run/shop/offers/PlayerLoadoutService.h"
#include "run/shop/offers/PreMergeOfferResolver.h"
#include "run/shop/offers/ShopRollContext.h"

namespace ombrik {

namespace {

using Pointer = std::shared_ptr<Gear>;
using Definitions = ShopOfferGenerator::Definitions;

// Skips null definitions, so the result can be shorter than the input, or empty. The gears start
// at level 1 and rank 1.
std::vector<Pointer> AsGears(const Definitions& definitions) {
    std::vector<Pointer> gears;
    for (const auto& gear : definitions) {
        if (gear) gears.push_back(gear->AsGear(1, 1));
    }
    return gears;
}

// The gears that the level itself defines for a shop. Empty if it defines none.
std::vector<Pointer> GearsOfLevel(const ScriptableLevel& level, int shop) {
    const auto& collections = level.allGearStoreCollections;
    if (!level.DoUseCustomGears || shop < 0 || shop >= std::ssize(collections)) return {};
    if (level.addOnlyIfGearsAvailableInDeck && !level.gearsToCheckInDeck.empty()) {
        // Shops past the end of the list share its last entry: with two entries, shop 5 checks
        // entry 1.
        const auto last = std::ssize(level.gearsToCheckInDeck) - 1;
        const auto& needed = level.gearsToCheckInDeck[std::min<std::size_t>(shop, last)].AllItems;
        const auto deck = GetGearService()->Deckbuilding().CurrentDeck()->GetDeck();
        // Each listed gear must be in the deck. One that is missing discards the whole collection,
        // not just that gear.
        const bool hasAll = std::ranges::all_of(needed, [&](ItemNames id) {
            return std::ranges::any_of(deck, [&](const Pointer& gear) { return gear->Id() == id; });
        });
        if (!hasAll) return {};
    }
    Definitions gears;
    // An id without a gear definition becomes null here, and AsGears drops it.
    for (const ItemNames id : collections[static_cast<std::size_t>(shop)].AllItems)
        gears.push_back(GetItemService()->TryGet(id).As<ScriptableGear>());
    return AsGears(gears);
}

Pointer PickCoreGear() {
    return MiscUtility::GetRandom(GetGearService()->Settings->RvCoreGear, Random::Shared())->AsGear(1, 1);
}

// Draws a gear that isn't in the player's deck.
Pointer PickRewardedVideoGear(const ABTestingGetBestGearRVConfig& config) {
    if (config.CoreGearRate >= Random::Shared().Float(0, 1)) return PickCoreGear();
    float draw = Random::Shared().Float(0, 1);
    int rarity = 0;
    const auto& rates = config.RatesByGearRarity;
    // Walks through the rates until the draw fits: with 0.6, 0.3 and 0.1, a draw of 0.75 exceeds
    // 0.6, leaves 0.15, and stops at rarity 1. The last rarity takes whatever remains, so rates
    // that add up to less than 1 still give a valid index. Without any rates, the rarity stays 0.
    for (; rarity < std::ssize(rates) - 1 && draw > rates[static_cast<std::size_t>(rarity)]; ++rarity)
        draw -= rates[static_cast<std::size_t>(rarity)];

    const auto deck = GetGearService()->Deckbuilding().CurrentDeck()->GetDeck();
    Definitions candidates;
    for (const auto& gear : GetGearService()->GearSettings) {
        const bool isInDeck =
            std::ranges::any_of(deck, [&](const Pointer& each) { return each->Id() == gear->Id; });
        // A definition without a rarity can't match the drawn one, so it is left out.
        if (gear->Rarity && gear->Rarity->Order == rarity && !isInDeck && gear->HasGearController())
            candidates.push_back(gear);
    }
    if (!candidates.empty()) return MiscUtility::GetRandom(candidates)->AsGear(1, 1);
    Log::Warning("No gear of the rarity " + std::to_string(rarity) + " is left to be offered for a video.");
    // The slot still needs a gear, for instance when the deck holds all gears of that rarity.
    return PickCoreGear();
}

}  // namespace

// Empties the list of unsold gears, so NoteUnsold has to be called after this. Flag and list are
// passed on to GenerateShopGears and have no effect on the draw from the pool.
void ShopOfferGenerator::Begin(bool isReroll) {
    _isReroll = isReroll;
    _unsoldBeforeReroll.clear();
}

void ShopOfferGenerator::Roll(const ShopRollContext& context, const ScriptableLevel& level) {
    // Forced gears keep their order, so the first one lands in slot 0, while drawn gears are
    // shuffled. The test looks at the converted list: forced offers that are all null fall through
    // to a normal draw.
    if (const auto forced = AsGears(_forcedOffers); !forced.empty())
        _pool.FillOrdered(forced);
    else
        _pool.Fill(GetStoreCollection(context, level));
}

std::vector<Pointer> ShopOfferGenerator::GetStoreCollection(const ShopRollContext& context,
                                                            const ScriptableLevel& level) const {
    if (const auto setup =
            BaseGameContext::Get<FtueLevelSetupService>()->TryGetActiveSetup(context.AnalyticsLevel)) {
        if (auto gears = AsGears(setup->TryGetShopOverride(context.Level)); !gears.empty()) return gears;
    }
    if (auto gears = GearsOfLevel(level, context.Level); !gears.empty()) return gears;
    const auto loadout = GetPlayerLoadoutService();
    if (GetRemoteConfiguration<ABTestingInGameShopRevamp>()->EnableNewLoadoutLogic)
        return loadout->GenerateShopGears(context.Level, context.Tier, context.IsPremiumShop,
                                          _unsoldBeforeReroll, _isReroll);
    // Passed on so that the draw can take the gears on the board into account. Without a board the
    // list stays empty.
    Definitions onBoard;
    if (const auto board = GearGridController::Instance())
        board->ForEachGear([&](GearController& gear) { onBoard.push_back(gear.ScriptableGear); });
    return loadout->ABGachaGenerateGears(context.Level, context.Tier, context.IsPremiumShop, onBoard);
}

// The best gear as an offer for a video

BestGearRoll ShopOfferGenerator::RollBestGearOffer(const ShopRollContext& context,
                                                   ABTestingGetBestGearRVConfig& config) {
    if (_pool.Count() == 0 || !ShouldSpawnPremiumGear(context, config)) return {};
    // Reached when the spawn test has passed, so a failed roll leaves the config as it was.
    config.UpdateLastShownPremiumGear(context.Wave);
    const auto& core = GetGearService()->CoreGear();
    // A core gear is the preferred one to give up, which keeps the other drawn gears for sale. If
    // the pool has none, chance picks the slot.
    int index = _pool.FindIndex(
        [&](const Gear& gear) { return std::ranges::find(core, gear.GearSettings) != core.end(); });
    if (index < 0) index = Random::Shared().Below(_pool.Count());
    _pool[index] = config.EnableNewSystem ? PickRewardedVideoGear(config) : PickCoreGear();
    // The picked gear is of level 1, so its power is raised to that of the context.
    _pool[index]->Power = context.MaxGearPower;
    return TryPreMerge(context, config, index);
}

bool ShopOfferGenerator::ShouldSpawnPremiumGear(const ShopRollContext& context,
                                                const ABTestingGetBestGearRVConfig& config) const {
    // The wave must allow the offer in the first place. After that, either the percentage draw
    // succeeds, or a premium shop has fewer than two gears that the player can pay: with 30 coins
    // and costs of 20, 40 and 50 it is one, so the offer comes.
    if (!config.CanSpawnPremiumGearOnWave(context.AnalyticsLevel, context.Wave)) return false;
    if (Random::Shared().Float(0, 100) <= context.GetHealthPressureChance(config)) return true;
    return context.IsPremiumShop && _pool.CountAffordable(static_cast<float>(context.Coins)) < 2;
}

// With some luck, replaces the offer by a merged gear of the deck.
BestGearRoll ShopOfferGenerator::TryPreMerge(const ShopRollContext& context,
                                             const ABTestingGetBestGearRVConfig& config, int index) {
    const float chance = config.GetPreMergeRVChance(context.Wave);
    // A chance of 0 is tested on its own, because a draw of exactly 0 wouldn't exceed it.
    // Returning just the index keeps the gear that was put there before, unmerged.
    if (chance <= 0 || Random::Shared().Float(0, 1) > chance) return {index};
    // This is a copy of the list, so erasing from it doesn't shorten the deck.
    auto candidates = GetGearService()->Deckbuilding().CurrentDeck()->GetDeck();
    std::erase_if(candidates, [](const Pointer& gear) { return !PreMergeOfferResolver::CanBeMerged(*gear); });
    if (candidates.empty()) return {index};
    const Pointer drawn = MiscUtility::GetRandom(candidates);
    // Keeps the level and rank of the deck's gear, but its power is then replaced by that of the
    // context.
    _pool[index] = drawn->GearSettings->AsGear(drawn->Level(), drawn->Rank());
    _pool[index]->Power = context.MaxGearPower;
    return {index, PreMergeOfferResolver::DrawTier(*drawn)};
}

}  // namespace ombrik
