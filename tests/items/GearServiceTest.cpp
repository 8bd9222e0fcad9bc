/*
 * Runs the gear service inside a test game: claiming gears, filling decks, paying for levels,
 * raising ranks, feeding and breaking gears, and reloading the save. The fixture steps the game
 * until the first deck has no free slot, so cases start from eight gears in a full deck. They
 * claim further gears through the reward system, change them through GearUpgradeSystem or directly
 * in the saved records, and then check that inventory, decks, save and notification tags still
 * agree. A reload is a further call of OnBeforeSceneLoadAsync.
 */
#include "items/gears/GearNotifTags.h"
#include "items/gears/GearService.h"

#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/views/DefaultSceneTransition.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearSorting.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "progression/quests/QuestSO.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::Pointee;

class GearServiceTest : public GameTest {
protected:
    GearServiceTest() {
        StepUntil([&] { return !gears->Deckbuilding().HasFreeSlot(); });
    }
    // Goes through the reward system as a won item does. The cast gives null if the first reward
    // is no Gear, and at(0) throws if there was no reward.
    std::shared_ptr<Gear> Claim(ItemNames id, const RewardOptionList& options = {}) {
        return std::dynamic_pointer_cast<Gear>(
            GetItemService()->Reward().Claim(id, 1, TransactionLocation::Packs, options).at(0).Item);
    }
    static void Give(double amount) {
        for (const auto id : {ItemNames::BlueCoins, ItemNames::Gxp, ItemNames::RankToken})
            GetWallet()->Add(id, amount);
    }

    Ref<GearService> gears = GetGearService();
    // Bound through gears, so it has to stay declared after it.
    GearUpgradeSystem& upgrades = gears->UpgradeSystem();
};

TEST_F(GearServiceTest, ANewPlayerHasADeckOfEightGears) {
    EXPECT_EQ(gears->Inventory().Count(), 8);
    EXPECT_GE(gears->GetTotalPower(), 8000);  // the power that the first level requires
    EXPECT_TRUE(gears->Deckbuilding().CanPlay());
}

TEST_F(GearServiceTest, ASecondGearOfAKindDoesntFillTheDeck) {
    // Puts the player at the level from which an incomplete deck is held against him; the checks
    // below depend on it.
    GetData<GameParams>()->AnalyticsTracking = GearService::MinLevelForDeckRestriction;
    GearDeckbuilding& decks = gears->Deckbuilding();
    const auto first = gears->Inventory()[0];
    Claim(gears->Inventory()[1]->Id());
    decks.Unequip(first);
    // The gear just taken out could go back in, so the deck counts as not completed.
    EXPECT_TRUE(decks.IsDeckNotCompleted());
    gears->Remove(first);
    // Seven gears are equipped and the eighth is a twin of one of them. It can't fill the free
    // slot, so the deck has to pass as complete.
    ASSERT_EQ(gears->Unequipped().size(), 1U);
    EXPECT_FALSE(decks.IsDeckNotCompleted());
    Claim(ItemNames::GearDummy);
    EXPECT_TRUE(decks.CanPlay()) << "he has nothing else for the free slot";
}

TEST_F(GearServiceTest, LevelsAndRanksCostWhatTheTablesSayAndMakeStronger) {
    const auto gear = Claim(ItemNames::GearViking, RewardOptions::Rank(1));
    Give(1e6);
    const double coins = GetWallet()->GetAmount(ItemNames::BlueCoins);
    const auto price = upgrades.GetLevelupTransaction(*gear, 9);
    bool isPaid = false;
    price->ExecuteTransaction([&](bool paid) { isPaid = paid; }, TransactionLocation::UpgradesCards);
    ASSERT_TRUE(isPaid);
    EXPECT_EQ(coins - GetWallet()->GetAmount(ItemNames::BlueCoins), 8 * price->Price()[0].Price);
    // Paying and levelling are two calls: the power is read after the payment and still has to
    // grow in LevelUpGear.
    const double power = gear->Power;
    upgrades.LevelUpGear(*gear, 9);
    EXPECT_GT(gear->Power, power);
    EXPECT_TRUE(upgrades.HasRankUpConditions(*gear));
    // Tags are bits, so a gear can carry two of them at once.
    EXPECT_EQ(gear->NotifTag, static_cast<GearNotifTag>(2 | 4));
    upgrades.RankUpGear(*gear);
    // ELevel runs on across the ranks and does not start again: it reads 11 right after the
    // rank-up.
    EXPECT_EQ(gear->ELevel, 11);
}

TEST_F(GearServiceTest, ExperienceBeyondTheLastLevelOfARankCostsNothing) {
    const auto gear = Claim(ItemNames::GearViking, RewardOptions::Rank(1));
    double toLastLevel = 0;
    // Works on a copy of the record, so counting the experience up to the last level leaves the
    // gear itself as it was.
    for (GearSerializer record = *gear->Data; record.Level < upgrades.GetMaxLevel(*gear); ++record.Level)
        toLastLevel += upgrades.GetExpToLevelUp(record, gear->Rarity());
    const auto coins = [&](double experience) {
        return upgrades.GetLevelupTransaction(*gear, experience)->Amount();
    };
    // Twice the experience that the rank can take must cost no more than the exact amount, while
    // half of it has to be cheaper.
    EXPECT_EQ(coins(2 * toLastLevel), coins(toLastLevel));
    EXPECT_LT(coins(toLastLevel / 2), coins(toLastLevel));
}

TEST_F(GearServiceTest, FoodCountsOnceAndAGearNeverEatsItself) {
    const auto gear = gears->Inventory()[0];
    const auto food = Claim(ItemNames::GearCaveman);
    const float experience = upgrades.GetSacrificeExp(*gear, *food);
    // Has to be made before the feeding, since it starts from the gear's present level and
    // experience.
    const auto preview = upgrades.CreateGearSerializerWithExp(*gear, experience);
    // Neither the repeated food nor the gear itself may count, and the next call offers food that
    // is already gone. The inventory went from 8 to 9 with the claim and is back at 8.
    upgrades.FeedGear(gear, {food, food, gear});
    upgrades.FeedGear(gear, {food});
    EXPECT_EQ(gears->Inventory().Count(), 8);
    EXPECT_EQ(gear->Level(), preview->Level);
    EXPECT_EQ(gear->Exp(), preview->Exp);
    const auto next = Claim(ItemNames::GearCaveman);
    // Leaves exactly the worth of the next gear to be filled. If a level takes 100 and the food
    // gives 30, Exp becomes 70, and 70 + 30 has to be enough for the level.
    gear->Data->Exp = upgrades.GetExpToLevelUp(*gear) - upgrades.GetSacrificeExp(*gear, *next);
    upgrades.FeedGear(gear, {next});
    EXPECT_EQ(gear->Level(), preview->Level + 1) << "just enough is enough";
    Give(1e6);
    while (upgrades.CanLevelUp(*gear)) upgrades.FeedGear(gear, {Claim(ItemNames::GearCaveman)});
    EXPECT_EQ(Has(gear->NotifTag, GearNotifTag::CanRankup), upgrades.HasRankUpConditions(*gear));
    // Breaking a gear that has been eaten already must yield nothing, or it would pay twice.
    EXPECT_TRUE(upgrades.Break(food, TransactionLocation::BreakingCard).empty());
}

TEST_F(GearServiceTest, ARankBeyondTheTablesCountsAsTheLastOne) {
    const auto gear = Claim(ItemNames::GearCaveman, RewardOptions::Rank(5));
    // Rank 5 has to give the same power as rank 2, still be worth something as food, and allow no
    // further rank.
    EXPECT_EQ(gear->Power, Claim(ItemNames::GearCaveman, RewardOptions::Rank(2))->Power);
    EXPECT_FALSE(upgrades.CanRankUp(*gear));
    EXPECT_GT(upgrades.GetSacrificeExp(*gear, false), 0);
}

TEST_F(GearServiceTest, WhoHasFinishedAllHisKindsNeedsNoFoodOrTokensAndIsNotAskedToUpgrade) {
    const auto quest = Assets::Load<QuestSO>("quests/Daily/daily_levels");
    // The quest and the wallet must give the same answer for all three items, whatever state the
    // gears are in. EXPECT works in a lambda that returns a value, where ASSERT would not compile.
    const auto isNeeded = [&] {
        for (const ItemNames id :
             {ItemNames::GearRandomDummyEpic, ItemNames::RankToken, ItemNames::BlueCoins})
            EXPECT_EQ(quest->CheckConditions(), GetWallet()->HasUse(id));
        return quest->CheckConditions();
    };
    EXPECT_TRUE(isNeeded());
    for (const auto& gear : gears->Inventory())
        upgrades.SetGearRankAndLevel(*gear, 1, upgrades.GetMaxLevel(*gear));
    EXPECT_TRUE(isNeeded()) << "for the next rank";
    for (const auto& gear : gears->Inventory()) {
        // The rank has to be set first, because GetMaxLevel depends on the rank that the gear has
        // at that moment.
        upgrades.SetGearRank(*gear, upgrades.GetMaxRank(*gear));
        upgrades.SetGearRankAndLevel(*gear, gear->Rank(), upgrades.GetMaxLevel(*gear));
    }
    EXPECT_FALSE(isNeeded());
    // A second gear of a finished kind opens nothing new, whereas the first Viking is a kind with
    // everything still ahead.
    Claim(ItemNames::GearCaveman);  // a second one
    EXPECT_FALSE(isNeeded());
    Claim(ItemNames::GearViking);
    EXPECT_TRUE(isNeeded());
}

TEST_F(GearServiceTest, LevelsCountAsFoodInTheFirstRankAndLaterOnceTheirRankIsOver) {
    const auto gear = Claim(ItemNames::GearViking);
    // Puts the same gear into a given state and returns what it would be worth as food, so the
    // values differ by rank and level alone.
    const auto worthOf = [&](int rank, int level) {
        upgrades.SetGearRankAndLevel(*gear, rank, level);
        return upgrades.GetSacrificeExp(*gear, false);
    };
    // The order matters: worthOf leaves the gear at rank 1, level 1, and cost is then read for
    // that state.
    const float first = worthOf(1, 1), cost = upgrades.GetExpToLevelUp(*gear);
    gear->Data->Exp = 20;
    EXPECT_EQ(upgrades.GetSacrificeExp(*gear, false), first + 20);
    // The 20 points set above must be gone, as the tolerance of 1 would not cover them.
    // SetGearRankAndLevel therefore has to clear Exp.
    EXPECT_NEAR(worthOf(1, 2), first + cost, 1);
    const float full = worthOf(1, upgrades.GetMaxLevel(*gear));
    // Levels of the second rank add nothing while it lasts, neither at its start nor at its end.
    // They show only once the gear is in rank 3.
    EXPECT_EQ(worthOf(2, 1), full);
    EXPECT_EQ(worthOf(2, upgrades.GetMaxLevel(*gear)), full);
    EXPECT_GT(worthOf(3, 1), full);
}

TEST_F(GearServiceTest, TheLastOfAKindMakesTheNextOneNewAgain) {
    const auto first = Claim(ItemNames::GearViking);
    const auto second = Claim(ItemNames::GearViking);
    EXPECT_EQ(first->NotifTag, GearNotifTag::New);
    EXPECT_EQ(second->NotifTag, GearNotifTag::None);
    upgrades.Break(first, TransactionLocation::BreakingCard);
    const auto another = Claim(ItemNames::GearViking);
    EXPECT_EQ(another->NotifTag, GearNotifTag::None) << "one was left";
    // Now no Viking is left at all, which is what makes the third one new; breaking only the first
    // was not enough.
    for (const auto& gear : {second, another}) upgrades.Break(gear, TransactionLocation::BreakingCard);
    EXPECT_GT(GetWallet()->GetAmount(ItemNames::Gxp), 0);
    const auto third = Claim(ItemNames::GearViking);
    EXPECT_EQ(third->NotifTag, GearNotifTag::New);
    // Both Vikings leave in a single call, so the service has to see that the kind is gone after
    // the whole list and not only for single gears.
    upgrades.FeedGear(gears->Inventory()[0], {third, Claim(ItemNames::GearViking)});
    EXPECT_EQ(Claim(ItemNames::GearViking)->NotifTag, GearNotifTag::New) << "when several went at once, too";

    upgrades.FeedGear(gears->Inventory()[0], {Claim(ItemNames::GearDummy)});
    EXPECT_EQ(Claim(ItemNames::GearDummy)->NotifTag, GearNotifTag::None) << "food is no news again";
}

TEST_F(GearServiceTest, AGearThatThisVersionDoesNotKnowWaitsBehindTheOthers) {
    const auto save = GetData<GearData>();
    // Makes the record at index 2 unknown. The gears behind it move up by one in the inventory, so
    // whatever refers to them by index has to follow.
    save->Gears[2]->Id = 9999;
    const auto third = gears->Inventory()[3];
    const int slot = gears->Deckbuilding().FindEquipedIndex(third);
    const auto id = third->Id();
    save->Perks.push_back({.Id = ItemNames::AbilityLifesteal, .Slot = 0, .GearIndex = 3});
    gears->OnBeforeSceneLoadAsync("MainScene").Forget();
    // The perk pointed to index 3, and its gear is now at 2. The checks follow the call at once,
    // so the reload has to finish within it.
    EXPECT_EQ(save->Perks.back().GearIndex, 2) << "it stays with its gear";
    EXPECT_EQ((*gears->Deckbuilding().CurrentDeck())[slot].Content()->Id(), id);
    EXPECT_EQ(save->Gears.back()->Id, 9999);
    const auto added = Claim(ItemNames::GearViking);
    // Inventory and save have to keep the same indexes, so a new record goes in before the unknown
    // one: seven known gears at 0 to 6, the new one at 7, the unknown one at 8.
    EXPECT_EQ(save->Gears[gears->Inventory().IndexOf(added)], added->Data);
}

TEST_F(GearServiceTest, OnlyTheStrongestOfAKindStaysInTheDeck) {
    const auto twin = Claim(ItemNames::GearCaveman, RewardOptions::Rank(2));
    auto& decks = gears->Deckbuilding();
    const int place = decks.FindEquipedIndexById(ItemNames::GearCaveman);
    // Takes slot 5, or slot 4 if the first Caveman lies in 5, so that both of them are in the deck
    // before the reload.
    decks.Swap(twin, place == 5 ? 4 : 5);
    gears->OnBeforeSceneLoadAsync("MainScene").Forget();
    EXPECT_EQ(decks.FindEquipedIndexById(ItemNames::GearCaveman), place == 5 ? 4 : 5);
    // The weaker twin was taken out and its slot stays empty; nothing is moved in to replace it.
    EXPECT_EQ(decks.GetEmptySlotAmount(), 1);
}

TEST_F(GearServiceTest, LockedSlotsStayLockedAfterALoad) {
    // Only the last two slots ask for level 50. Index 6 is the first of them and must be locked
    // after the reload, and a locked slot must not count as free.
    GetRemoteConfiguration<SlotsUnlockConfig>()->SlotsUnlockLevels = {-1, -1, -1, -1, -1, -1, 50, 50};
    gears->OnBeforeSceneLoadAsync("MainScene").Forget();
    EXPECT_TRUE((*gears->Deckbuilding().CurrentDeck())[6].IsLocked());
    EXPECT_FALSE(gears->Deckbuilding().HasFreeSlot());
}

TEST_F(GearServiceTest, ADamagedRecordKeepsWhatIsWhole) {
    const auto save = GetData<GearData>();
    const auto id = (*gears->Deckbuilding().CurrentDeck())[0].Content()->Id();
    const int place = save->Decks[0]->Slots[0];
    // The null record pushes the gear of the first slot from place to place + 1, and the slot list
    // is shortened to that one index. With place 0 the slot says 1, and once the null is dropped
    // it has to lead to the same gear again.
    save->Gears.insert(save->Gears.begin() + place, nullptr);
    save->Decks[0]->Slots = {place + 1};
    save->Decks.push_back(nullptr);
    gears->OnBeforeSceneLoadAsync("MainScene").Forget();
    EXPECT_EQ(gears->Inventory().Count(), 8);
    for (const auto& deck : gears->Deckbuilding().Decks()) EXPECT_EQ(deck.Count(), 8);
    EXPECT_EQ((*gears->Deckbuilding().CurrentDeck())[0].Content()->Id(), id);
}

TEST_F(GearServiceTest, SortsDummiesLastAndOneOfEachKindFirst) {
    Claim(ItemNames::GearCaveman);
    // A copy, so sorting and resizing leave the inventory alone.
    auto list = gears->Inventory().Datas();
    GearSorting::SortDeckScreenWithUniqueFirst(list, SortBehaviour::Power, true);
    // The second Caveman goes behind the first of each kind, so cutting the list to 8 leaves eight
    // different kinds.
    EXPECT_EQ(list.back()->Id(), ItemNames::GearCaveman);
    list.resize(8);
    std::set<ItemNames> kinds;
    for (const auto& gear : list) kinds.insert(gear->Id());
    EXPECT_EQ(kinds.size(), 8u);
    const auto strong = list.back();
    // Once stronger, it has to come first among the gears of its rarity, although the list is
    // sorted by rarity: power decides between equals.
    upgrades.SetGearRankAndLevel(*strong, 1, 5);
    GearSorting::SortDeckScreenWithUniqueFirst(list, SortBehaviour::Rarity, true);
    EXPECT_EQ(*std::ranges::find(list, strong->Rarity(), [](const auto& gear) { return gear->Rarity(); }),
              strong);

    // The list still holds one gear of each kind, so for any fed gear there is one of the same
    // rarity and faction that can come first.
    for (const auto& fed : gears->Inventory()) {
        GearSorting::SortGearLevelupScreen(list, fed->Faction());
        const auto first =
            std::ranges::find(list, fed->Rarity(), [](const auto& gear) { return gear->Rarity(); });
        EXPECT_EQ((*first)->Faction(), fed->Faction()) << "its faction gives more";
    }
}

// Experience cards are a variant of the game.
TEST_F(GearServiceTest, OnlyASecondGearOfAKindIsDismantledForExperience) {
    GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate = true;
    for (const bool isSecond : {false, true}) {
        const auto won =
            GetItemService()->Reward().Claim(ItemNames::GearZombieBrute, 1, TransactionLocation::Packs);
        // The first pass keeps its gear, so that the second pass brings a duplicate. The bool
        // stands for the expected number of rewards, 0 or 1.
        EXPECT_EQ(upgrades.BreakDuplicate(won).size(), isSecond);
    }
}

TEST_F(GearServiceTest, TheCurvesAreThoseOfTheTables) {
    UpgradeInfos infos;
    // The ranks have 10 + 15 + 20 = 45 levels, which is why level 45 has to reach FinalPower
    // exactly.
    for (const int levels : {10, 15, 20}) infos.RankInfos.push_back({static_cast<std::int16_t>(levels), 1});
    infos.StartPower = 100, infos.FinalPower = 1000, infos.StartUpgradeXPCost = 50,
    infos.FinalUpgradeXPCost = 5000;
    const GearUpgradeSystem system(*gears, {{infos, infos, infos, infos, infos}, 1.5f}, {});
    const auto common = GetItemService()->GetRarity(0);
    // Power grows by a constant factor per level: 100 * 10^(14 / 44) = 208.06, rounded to 208.
    EXPECT_EQ(system.GetPower(common, 15, 1), 208);
    EXPECT_EQ(system.GetPower(common, 45, 1), 1000);
    GearSerializer record;
    record.Rank = 1;
    // The costs fit 50 * 100^((level - 1) / 18), rounded: 50 at level 1, 64.6 and so 65 at level
    // 2, and 1797 at level 15.
    for (const auto& [level, cost] : {std::pair(1, 50), std::pair(2, 65), std::pair(15, 1797)}) {
        record.Level = static_cast<std::int16_t>(level);
        EXPECT_EQ(system.GetExpToLevelUp(record, common), cost);
    }
}

}  // namespace
}  // namespace ombrik
