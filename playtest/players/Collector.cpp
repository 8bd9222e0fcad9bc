/*
 * Does by direct calls to the services what a player does at home between two runs. Spend is the
 * way in and fixes the order: income first (quests, chests, passes), then skills and summons, then
 * the deck, and food and ranks last. Apart from the counted claims, the steps hand nothing to each
 * other directly. They meet in the account, where one step leaves currencies and gears that a
 * later one uses. A price that can't be paid ends or skips a purchase and is no error.
 */
#include "playtest/players/Collector.h"

#include <algorithm>
#include <functional>
#include <numeric>
#include <tuple>

#include "collection/skilltree/SkillTreeManager.h"
#include "common/config/MainBattlePassRemoteConfig.h"
#include "common/names/ItemNames.h"
#include "common/utility/MiscUtility.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/PopupSystem.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/Scene.h"
#include "playtest/players/Bookkeeper.h"
#include "progression/battlepass/BattlePassSave.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/DailyChestService.h"
#include "progression/quests/ActivityService.h"

namespace ombrik {

DESCRIBE(Claims, Quests, Gifts, Chests, Tiers)

namespace {

// The chances of each rarity, as in the banners.
constexpr double BasicSummon[] = {0.62, 0.29, 0.03, 0, 0};
constexpr double EpicSummon[] = {0, 0.565, 0.31, 0.1, 0.025};

// The answer is read as soon as ExecuteTransaction returns, so the transaction has to call back
// before that. A later call would write to a variable that is gone. Without a call the price
// counts as unpaid.
bool Pay(ITransaction& price) {
    bool hasPaid = false;
    price.ExecuteTransaction([&](bool paid) { hasPaid = paid; }, TransactionLocation::UpgradesCards);
    return hasPaid;
}

// A gear without an associated character counts as a spell, so each gear is exactly one of the
// two.
bool ReleasesTroops(const Gear& gear) { return gear.GearSettings->AssociatedCharacter() != nullptr; }
bool IsSpell(const Gear& gear) { return !ReleasesTroops(gear); }

// Troops are judged by the air bit of their targets, whatever other bits are set. Gears without a
// troop component count as reaching flyers, except spawners that need living allies.
bool ReachesFlyers(const Gear& gear) {
    const auto& balancing = GetDataProvider()->Gears();
    const auto* troop = balancing.TryGet<TroopComponent>(gear.GearSettings->Id);
    const auto* spawner = balancing.TryGet<SpawnerComponent>(gear.GearSettings->Id);
    return troop ? (static_cast<int>(troop->TargetMobility) & static_cast<int>(TroopMobility::Air)) != 0
                 : !(spawner && spawner->OnlySpawnWhenAlliesExist);
}

// The gear with the most power; null if there are none.
std::shared_ptr<Gear> BestOf(const std::vector<std::shared_ptr<Gear>>& gears) {
    // ranges::max must not get an empty range, so that case is answered first.
    return gears.empty() ? nullptr : std::ranges::max(gears, {}, &Gear::Power);
}

}  // namespace

Claims Collector::Spend(int runs) {
    Claims claims;
    ClaimQuests(claims);
    OpenChests(claims);
    ClaimPasses(claims);
    // Runs 0, 4, 8 and so on begin a day. The claims come before it, because the new day brings
    // other quests and empties the slots for chests.
    if (runs % RunsOfADay == 0) BeginDay();
    BuySkills();
    if (runs % 3 == 0) Draw(BasicSummon);                 // the free summon comes every twelve hours
    const int defeats = GetData<GameParams>()->NumFails;  // in the present level
    Summon(defeats >= 2);
    // This has to come before TryOthers, which may put in a weak gear on purpose: afterwards, this
    // step could throw that gear out again at once. Feeding follows both, so that the food goes to
    // the deck that will be played.
    TakeBetterGears();
    if (defeats >= 2) TryOthers();
    FeedTheRest();
    RankUp();
    return claims;
}

// Begins a new day, with other quests and empty slots for chests.
void Collector::BeginDay() {
    Bookkeeper::ForgetWaits();
    GetActivityService()->AdvanceOneDay();
    const auto chests = GetData<DailyChestSave>();
    // The reset is moved to the present, so that Refresh finds it due now.
    chests->NextReset = Timer::ToBinary(Realtime::UtcNow());
    GetDailyChestService()->Refresh();
}

// Claims all completed quests.
void Collector::ClaimQuests(Claims& claims) {
    const auto service = GetActivityService();
    for (const auto& quest : service->GetPendingQuestsToClaim()) {
        service->ClaimQuestRewards(Scenes::FindFirst<PopupSystem>()->Owner(), quest);
        ++claims.Quests;
    }
    // The tracks are read after the quests have been claimed, so that milestones reached by those
    // claims are taken in the same visit.
    for (const auto& track : service->GetTracks()) {
        for (const int milestone : track->GetUnclaimedMilestones())
            claims.Gifts += service->TryClaimMilestone(track->TrackId(), milestone, {});
    }
}

// Opens all chests, after improving each as far as the gems allow.
void Collector::OpenChests(Claims& claims) {
    const auto chests = GetDailyChestService();
    if (!chests->IsFeatureEnabled()) return;
    chests->ClaimChestProgress();
    // The first chest is looked up anew after each opening, until a negative slot says that none
    // is left.
    for (int slot = chests->GetFirstChest(); slot >= 0; slot = chests->GetFirstChest()) {
        // Pay comes second, so that nothing is spent on a chest that can't be improved any more.
        while (chests->CanUpgradeChestAtSlot(slot) && Pay(*chests->GetUpgradeTransaction(slot)))
            chests->UpgradeChestAtSlot(slot);
        chests->OpenChest(slot, TransactionLocation::DailyChestOpen);
        ++claims.Chests;
    }
}

void Collector::ClaimPasses(Claims& claims) {
    for (const char* id : {BattlePassService::MAIN_BP_ID, BattlePassService::TOWER_BP_ID}) {
        const auto pass = GetBattlePassService()->Get(id);
        // Both passes wait for the level that the main pass's configuration names.
        if (!pass || PlayerLevel() < GetRemoteConfiguration<MainBattlePassRemoteConfig>()->UnlockLevel)
            continue;
        const auto open = [&] {
            int tiers = 0;
            // Both ends of a range belong to it: ranges 2 to 4 and 7 to 7 make 3 + 1 = 4 tiers.
            // What ClaimAllAvailableRewards takes is then the difference of two such sums, so
            // tiers that stay open aren't counted.
            for (const TrackRange& range : pass->Save().TrackRanges) tiers += range.End + 1 - range.Start;
            return tiers;
        };
        const int before = open();
        pass->ClaimAllAvailableRewards();
        claims.Tiers += before - open();
    }
}

// Buys the lowest rows of the tree first, as far as the coins allow.
void Collector::BuySkills() {
    const auto tree = SkillTreeManager::Instance();
    while (true) {
        // Done means that no column has a row to offer, as only rows below it are taken. Equal
        // rows go to the first column: with next rows 3, 1 and 1 the second column is chosen.
        int column = 0, row = SkillTreeManager::Done;
        for (int i = 0; i < SkillTreeManager::NB_LINES; ++i) {
            const auto next = tree->TryGetRowIndex(i, SkillTreeManager::NodesBought(i));
            if (next && *next < row) std::tie(column, row) = std::pair(i, *next);
        }
        // The check for Done must come before Consume, or a finished tree would still be charged
        // for column 0. The first skill that is too expensive ends the purchases, even if a higher
        // row had a cheaper one.
        if (row == SkillTreeManager::Done ||
            !GetWallet()->Consume(ItemNames::GreenCoins, tree->GetLastUpgradeCost(column),
                                  TransactionLocation::UpgradeSkills))
            return;
        tree->PurchaseLastSkillInColumn(column, tree->TypeOfRow(row));
    }
}

// Tokens go first, then gems in packs of ten, which cost 240 a piece instead of 250. With 2900
// gems, a stuck player draws ten times for 2400 and twice more for 500; others keep the 500.
void Collector::Summon(bool isStuck) {
    const auto wallet = GetWallet();
    while (wallet->Consume(ItemNames::MysterySummonToken, 1, TransactionLocation::MysterySummon))
        Draw(EpicSummon);
    while (wallet->Consume(ItemNames::SpecialSummonToken, 1, TransactionLocation::SpecialSummon))
        Draw(EpicSummon);
    while (wallet->Consume(ItemNames::Diamonds, 2400, TransactionLocation::Summon)) {
        for (int i = 0; i < 10; ++i) Draw(EpicSummon);
    }
    // Players who are stuck spend all gems on summons, others keep them for ten summons at once.
    while (isStuck && wallet->Consume(ItemNames::Diamonds, 250, TransactionLocation::Summon))
        Draw(EpicSummon);
}

void Collector::Draw(std::span<const double> rates) {
    // The random number is scaled by the sum of the rates, so they needn't add up to 1. The basic
    // ones make 0.94: a random 0.75 becomes 0.705, which is more than 0.62, and the remaining
    // 0.085 lies within 0.29, so the rarity is 1. The index must match the Order of the rarities.
    double rest = Random::Shared().Double() * std::accumulate(rates.begin(), rates.end(), 0.0);
    std::size_t rarity = 0;
    while (rest > rates[rarity]) rest -= rates[rarity++];
    auto gears = GetItemService()->GetAll<ScriptableGear>();
    std::erase_if(gears, [&](const auto& gear) {
        return !gear->IsCollected() || gear->Rarity->Order != static_cast<int>(rarity);
    });
    GetItemService()->Reward().Claim(MiscUtility::GetRandom(gears), 1, TransactionLocation::Summon);
}

// Fills the deck, and replaces gears by stronger ones of the same sort (troops by troops, spells by spells). Replaced
// gears become food.
void Collector::TakeBetterGears() const {
    // Outside leaves out kinds that the deck has, so no kind gets in twice. If nothing is left to
    // add, the method ends here, with empty slots.
    while (CurrentDeck().HasEmptySlot()) {
        const GearPointer gear = BestOf(Outside());
        if (!gear) return;
        _gears.Deckbuilding().Equip(gear);
    }
    for (const bool isTroop : {true, false}) {
        const auto isOther = [&](const GearPointer& gear) { return ReleasesTroops(*gear) != isTroop; };
        while (true) {
            // Both lists are read anew in each pass, since the last swap and meal have changed
            // them.
            auto outside = Outside(), deck = CurrentDeck().GetDeck();
            std::erase_if(outside, isOther);
            std::erase_if(deck, isOther);
            const GearPointer gear = BestOf(outside);
            if (!gear || deck.empty()) break;
            const GearPointer weakest = std::ranges::min(deck, {}, &Gear::Power);
            // The newcomer is judged by its power after eating the gear it replaces. One with 90
            // that would grow to 110 replaces one with 100, provided that the levels can be paid.
            const double experience = _upgrades.GetSacrificeExp(*weakest, false);
            const auto grown = _upgrades.CreateGearSerializerWithExp(*gear, experience);
            if (_upgrades.GetPower(*grown, gear->Rarity()) <= weakest->Power ||
                !Pay(*_upgrades.GetLevelupTransaction(*gear, experience)))
                break;
            // The swap comes before the meal, while the weakest gear can still be found in the
            // deck.
            _gears.Deckbuilding().Swap(gear, _gears.Deckbuilding().FindEquipedIndex(weakest));
            _upgrades.FeedGear(gear, {weakest});
        }
    }
}

// For players who lose again and again: replaces the weakest gear of the deck. If the deck has too few units that
// reach flyers, too few troops, or too few spells, the new gear is one of those, even if it is weak.
void Collector::TryOthers() const {
    constexpr int few = 4;
    auto deck = CurrentDeck().GetDeck(), outside = Outside();
    // If a sort is lacking, this also narrows both lists: the deck to gears that may go, the
    // others to gears of the wanted sort. With three spells among eight gears, only the five
    // troops can be replaced, and only by a spell.
    const auto lacks = [&](bool (*isWanted)(const Gear&)) {
        if (std::ranges::count_if(deck, [&](const auto& gear) { return isWanted(*gear); }) >= few)
            return false;
        std::erase_if(deck, [&](const auto& gear) { return isWanted(*gear); });
        std::erase_if(outside, [&](const auto& gear) { return !isWanted(*gear); });
        return true;
    };
    // The chain stops at the first lack, so that the lists are narrowed for one need only.
    const bool isOneSided = lacks(ReachesFlyers) || lacks(ReleasesTroops) || lacks(IsSpell);
    if (deck.empty()) return;
    const GearPointer weakest = std::ranges::min(deck, {}, &Gear::Power);
    if (!isOneSided)
        std::erase_if(outside, [&](const GearPointer& gear) { return gear->Power < weakest->Power; });
    if (outside.empty()) return;
    _gears.Deckbuilding().Swap(MiscUtility::GetRandom(outside),
                               _gears.Deckbuilding().FindEquipedIndex(weakest));
}

// Feeds the gears outside of the deck to those in it, the cheapest first.
void Collector::FeedTheRest() const {
    const auto experienceOf = [&](const GearPointer& food) {
        return _upgrades.GetSacrificeExp(*food, false);
    };
    const auto deck = CurrentDeck().GetDeck();
    if (deck.empty()) return;
    const auto weakest = std::ranges::min(deck, {}, &Gear::Power);
    auto rest = _gears.Unequipped();
    // Dummies and copies of kinds in the deck are always food. Other gears are spared if their
    // rarity is above that of the deck's weakest gear, however little power they have yet.
    std::erase_if(rest, [&](const GearPointer& food) {
        return !food->IsDummy() && food->Rarity()->Order > weakest->Rarity()->Order && !IsInDeck(*food);
    });
    std::ranges::stable_sort(rest, {}, experienceOf);
    for (const GearPointer& food : rest) {
        // The eater is chosen for each meal, because the last one has changed levels and gains.
        const GearPointer eater = ToFeed();
        if (!eater || !Pay(*_upgrades.GetLevelupTransaction(*eater, experienceOf(food)))) return;
        _upgrades.FeedGear(eater, {food});
    }
}

void Collector::RankUp() const {
    for (const GearPointer& gear : CurrentDeck().GetDeck()) {
        // Each gear rises by one rank at most in a visit, and a price that can't be paid skips
        // only that gear.
        if (_upgrades.HasRankUpConditions(*gear) && Pay(*_upgrades.GetRankupTransaction(*gear)))
            _upgrades.RankUpGear(*gear);
    }
}

bool Collector::IsInDeck(const Gear& gear) const {
    // This compares Ids and not pointers, so a spare copy of an equipped kind counts as being in
    // the deck.
    return _gears.Deckbuilding().FindEquipedIndexById(gear.Id()) >= 0;
}

// Gears of kinds that the deck doesn't have.
std::vector<Collector::GearPointer> Collector::Outside() const {
    std::vector<GearPointer> outside;
    for (const GearPointer& gear : _gears.Unequipped())
        if (!gear->IsDummy() && !IsInDeck(*gear)) outside.push_back(gear);
    return outside;
}

// The gear of the deck that gains most from a point of experience; null if all have reached the last level of their
// rank.
Collector::GearPointer Collector::ToFeed() const {
    GearPointer best;
    double bestGain = 0;
    for (const GearPointer& gear : CurrentDeck().GetDeck()) {
        if (!_upgrades.CanLevelUp(*gear)) continue;
        if (_isCareless) return gear;
        const double next = _upgrades.GetPower(gear->Rarity(), gear->ELevel + 1, gear->Rank());
        // A gear that rises from 100 to 120 for 40 points gains 0.5 a point and goes before one
        // that rises from 200 to 230 for 100 points, which gains 0.3. A gear whose power wouldn't
        // grow is never chosen here.
        const double gain = (next - gear->Power) / _upgrades.GetExpToLevelUp(*gear);
        if (gain > bestGain) {
            best = gear;
            bestGain = gain;
        }
    }
    return best;
}

}  // namespace ombrik
