/*
 * Drives the deck page as a player would, with selections, clicks and pages that open and close,
 * and checks that the gear service and the cards on the screen agree afterwards. A typical test
 * claims gears, opens the page, acts, and lets a second of frames pass so that flying cards can
 * land before slots and list are read. The fixture starts with a full deck, so a claimed gear goes
 * to the list and needs a slot to be chosen for it. Other tests follow a finished gear to its
 * abilities and check a table of powers.
 */
#include "collection/deck/DeckScreen.h"

#include "actions/perks/PerkView.h"
#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/UpgradeTooltipHelpers.h"
#include "collection/gears/CardPopUp.h"
#include "collection/gears/GearActionView.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "collection/upgrade/AbilitiesModule.h"
#include "collection/upgrade/FeedPanel.h"
#include "collection/upgrade/UpgradeScreen.h"
#include "collection/upgrade/popups/BreakGearPopup.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/UIManager.h"
#include "framework/views/UIService.h"
#include "framework/widgets/AccessControlButton.h"
#include "framework/widgets/ScrollGrid.h"
#include "items/ItemService.h"
#include "items/config/Economy.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "platform/content/Assets.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tests/LookOf.h"
#include "tests/tutorial/LobbySteps.h"

namespace ombrik {
namespace {

using testing::Each;
using testing::ElementsAre;

// The first deck is full.
class DeckScreenTest : public GameTest {
protected:
    // The deck may take some frames to fill, so the page is only made once no slot is free. The
    // tests count on that when they read a slot by its number.
    DeckScreenTest() {
        StepUntil([&] { return !gears->Deckbuilding().HasFreeSlot(); });
        page = Instantiate(Assets::Load<SceneObject>("collection/DeckPage"), UIManager::Instance()->Owner())
                   ->GetComponent<DeckBuildingScreen>();
    }
    // Opens the one page of the fixture and gives it a second to settle. After a close it can be
    // called again, and the same page is then used once more.
    Ref<DeckScreen> Open() {
        page->Open();
        Step();
        return page->ScreenSystem()->GetScreen<DeckScreen>();
    }
    // Sixty frames of a sixtieth of a second make one second. Small steps let animations run as
    // they do in the game.
    static void Step() {
        for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
    }
    // The cast gives null if the item is not a gear, so this is only for IDs of gears.
    static std::shared_ptr<Gear> Claim(ItemNames id) {
        return std::dynamic_pointer_cast<Gear>(
            GetItemService()->Reward().Claim(id, 1, TransactionLocation::Packs).at(0).Item);
    }
    // Keeps the order of the cards, so a test can check how the list is sorted as well as what is
    // in it.
    std::vector<std::shared_ptr<Gear>> Shown(const Ref<DeckScreen>& deck) {
        std::vector<std::shared_ptr<Gear>> shown;
        for (const auto& view : deck->GetViews()) shown.push_back(view->AssociatedGear());
        return shown;
    }
    // The content of a slot is an index into the inventory and means nothing while the slot is
    // empty, so that is asked first. Null stands for an empty slot.
    std::shared_ptr<Gear> InSlot(const Ref<DeckScreen>& deck, int slot) {
        const auto view = deck->Slots()[slot];
        return view->IsEmpty() ? nullptr : gears->Inventory()[view->Content()];
    }

    // Members are set before the body of the constructor runs, and that already asks this service
    // for free slots.
    Ref<GearService> gears = GetGearService();
    Ref<DeckBuildingScreen> page;
};

TEST_F(DeckScreenTest, AGearTakesThePlaceThatThePlayerChooses) {
    const auto viking = Claim(ItemNames::GearViking), caveman = Claim(ItemNames::GearCaveman);
    const auto deck = Open();
    EXPECT_THAT(Shown(deck), ElementsAre(viking, caveman));

    const auto newness = deck->GetGearView(viking)->Owner()->FindBelow("NotifNew");
    EXPECT_TRUE(newness->IsActive());
    deck->GetGearView(viking)->Select();
    EXPECT_EQ(viking->NotifTag, GearNotifTag::None);
    EXPECT_FALSE(newness->IsActive());
    // The deck is full, so this click only begins the choice of a place. The gear moves in when a
    // slot is selected.
    EventSystem::Click(deck->ActionView()->Add->Owner());
    // Has to be read before the slot is chosen, because the viking is in it afterwards.
    const auto replaced = InSlot(deck, 3);
    deck->Slots()[3]->View->Select();
    // The service equips the gear at once, while the slot is only compared when the cards have had
    // time to fly.
    EXPECT_TRUE(viking->IsEquipped);
    Step();
    EXPECT_EQ(InSlot(deck, 3), viking);
    EXPECT_FALSE(deck->IsAnimating());
    EXPECT_THAT(Shown(deck), testing::UnorderedElementsAre(replaced, caveman));

    // A deck has only one gear of each kind, so another one can only replace it.
    const int same = gears->Deckbuilding().FindEquipedIndexById(ItemNames::GearCaveman);
    deck->GetGearView(caveman)->Select();
    EventSystem::Click(deck->ActionView()->Add->Owner());
    // This is not the slot of the other caveman, so it must refuse. The refusal leaves the choice
    // open, and the right slot below can be selected without another click on Add.
    deck->Slots()[same == 3 ? 4 : 3]->View->Select();
    EXPECT_FALSE(caveman->IsEquipped);
    deck->Slots()[same]->View->Select();
    EXPECT_TRUE(caveman->IsEquipped);
    page->Close();  // while cards are still moving
    // Closing has to finish or drop the movement at once, and the page must show the new place
    // when it opens again.
    EXPECT_FALSE(deck->IsAnimating());
    page->Open();
    EXPECT_EQ(InSlot(deck, same), caveman);
    Step();
    // Flights is the parent of cards on their way. None may be left there, not even one whose
    // flight was cut short by the close.
    EXPECT_EQ(deck->Owner()->FindBelow("Flights")->ChildCount(), 0);
    EXPECT_FALSE(log.Contains(LogLevel::Exception, ""));
}

TEST_F(DeckScreenTest, WhatLeavesTheDeckCanComeBack) {
    // This gear is of the same kind as the one in slot 1, so slot 1 is the only place it can take,
    // even while slot 0 is free.
    const auto twin = Claim(gears->Deckbuilding().CurrentDeck()->GetDeck().at(1)->Id());
    const auto deck = Open();
    const auto gear = InSlot(deck, 0);
    // The mark is set by hand to see that it is cleared when the gear is taken out of the deck.
    gear->NotifTag = GearNotifTag::CanRankup;
    deck->Slots()[0]->View->Select();
    EventSystem::Click(deck->ActionView()->Remove->Owner());
    EXPECT_EQ(deck->Owner()->FindBelow("Flights")->ChildCount(), 1);
    Step();
    EXPECT_EQ(InSlot(deck, 0), nullptr);
    EXPECT_EQ(gear->NotifTag, GearNotifTag::None);
    ASSERT_THAT(Shown(deck), testing::UnorderedElementsAre(gear, twin));
    deck->GetGearView(twin)->Select();
    EventSystem::Click(deck->ActionView()->Add->Owner());
    EXPECT_FALSE(twin->IsEquipped) << "beside another one of its kind";
    deck->Slots()[1]->View->Select();
    Step();
    EXPECT_EQ(InSlot(deck, 1), twin);
    // Read while the card still lies in the list, because the card that flies has to start from
    // the same point.
    const Vec3 place = deck->GetGearView(gear)->Owner()->Position();
    deck->GetGearView(gear)->Select();
    EventSystem::Click(deck->ActionView()->Add->Owner());
    // There is no step between the click and this look, so the card has not yet moved from its
    // start.
    const auto& flying = *deck->Owner()->FindBelow("Flights")->Children().at(0);
    EXPECT_NEAR(Distance(flying.Position(), place), 0, 0.01) << "from where it lay";
    Step();
    EXPECT_EQ(InSlot(deck, 0), gear);
}

TEST_F(DeckScreenTest, TheButtonsOfACardGoWhenTheCardsMove) {
    const auto viking = Claim(ItemNames::GearViking);
    const auto deck = Open();
    // A new order, a click beside the cards and the start of a scroll each have to close the
    // buttons. The card is selected again in each pass, since the pass before has closed them.
    const std::function<void()> moves[] = {
        [&] { EventSystem::Click(deck->Owner()->FindBelow("SortDirection")); },
        [&] { EventSystem::Click(deck->Owner()->FindBelow("Outside")); },
        [&] { deck->Owner()->GetComponentInChildren<ScrollRect>()->DragBegan.Raise(); }};
    for (const auto& move : moves) {
        deck->GetGearView(viking)->Select();
        EXPECT_TRUE(deck->ActionView()->IsOpen());
        move();
        EXPECT_FALSE(deck->ActionView()->IsOpen());
        Step();
    }
    deck->GetGearView(viking)->Select();
    EventSystem::Click(deck->ActionView()->Upgrade->Owner());
    Step();
    // The buttons have been opened for this card several times by now. A click handler added at
    // each opening would bring up as many popups.
    EXPECT_EQ(Scenes::FindAll<CardPopUp>().size(), 1u) << "at the third time, too";
}

TEST_F(DeckScreenTest, TheButtonsOfTheLowestCardStayOnThePage) {
    // Nine cards make the list long enough to put the last one low on the page.
    for (int i = 0; i < 9; ++i) Claim(ItemNames::GearViking);
    const auto deck = Open();
    deck->GetViews().back()->Select();
    Step();
    const auto panel = RectTransform::Of(*deck->ActionView()->Owner());
    // Half the height above the anchored position is the upper edge, and the buttons reach down
    // from there. At -200 with a height of 300 the upper edge is -50, and buttons 400 high end at
    // -450. That still fits a parent 1000 high, whose lower edge is at -500.
    const float lowerEdge = panel->AnchoredY() + panel->Height() / 2 - deck->ActionView()->Height();
    EXPECT_GE(lowerEdge, -panel->ParentSize().Y / 2);
}

TEST_F(DeckScreenTest, ARankThatCantBePaidYetIsMarkedAsSuch) {
    const auto viking = Claim(ItemNames::GearViking);
    // The gear has the highest level of rank 1, so the next thing to pay for is a rank and not a
    // level.
    gears->UpgradeSystem().SetGearRankAndLevel(*viking, 1, gears->UpgradeSystem().GetMaxLevel(*viking));
    for (const bool canPay : {false, true}) {
        if (canPay)
            for (const ItemNames price : {ItemNames::BlueCoins, ItemNames::RankToken})
                GetWallet()->Add(price, 1e5);
        // The page is opened anew in each pass, after the wallet has been filled, so the marks are
        // made with what the player owns then.
        const auto deck = Open();
        const auto card = deck->GetGearView(viking);
        EXPECT_TRUE(card->Owner()->FindBelow("Notif")->IsActive());
        // The two values must differ: the mark for a price that is too high is shown exactly when
        // the player can't pay. The general mark above is there in both cases.
        EXPECT_NE(card->Owner()->FindBelow("NotifTooDear")->IsActive(), canPay);
        card->Select();
        EXPECT_EQ(deck->ActionView()->NotifUpgrade->IsActive(), canPay);
        page->Close();
    }
}

TEST_F(DeckScreenTest, UpgradesGoRoundTheDeckAndThenTheOthers) {
    const auto deck = Open();
    // Slot 7 is the last of the deck. With no gears outside it, the next one is the first of the
    // deck again.
    deck->Slots()[7]->View->Select();
    deck->OpenNextGearUpgrade();  // the player only has the gears of the deck
    EXPECT_EQ(deck->UpgradingGear, gears->Deckbuilding().CurrentDeck()->GetDeck()[0]);
    const auto hint = deck->Owner()->FindBelow("NothingLeft");
    EXPECT_TRUE(hint->IsActive());
    // So many cards make the list longer than the page. Its far end then has no visible card yet,
    // and that is where the way back from slot 0 leads.
    for (int i = 0; i < 80; ++i) Claim(ItemNames::GearViking);
    Claim(ItemNames::GearDummy);  // stands behind the first viking
    page->OpenDeck();
    EXPECT_FALSE(hint->IsActive());
    deck->Slots()[0]->View->Select();
    deck->OpenPrevGearUpgrade();
    EXPECT_FALSE(deck->UpgradingGear->IsEquipped);  // this card wasn't visible before

    page->OpenDeck();
    deck->GetViews().front()->Select();
    deck->OpenNextGearUpgrade();
    // By its place in the list the dummy would be next after the first viking, so it has to be
    // skipped.
    EXPECT_FALSE(deck->UpgradingGear->IsDummy()) << "dummies are only fed to others";
}

// With experience cards the page stays open while a gear grows, and the gear moves to the front.
TEST_F(DeckScreenTest, AGearThatGrowsIsShownOnce) {
    // The switch is turned on before the page is opened, so the page is built for experience cards
    // from the start.
    GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate = true;
    for (int i = 0; i < 80; ++i) Claim(ItemNames::GearViking);
    const auto deck = Open();
    deck->GetViews().back()->Select();
    const auto gear = deck->UpgradingGear;
    gears->UpgradeSystem().LevelUpGear(*gear, 1);
    // Shared pointers are equal only for the same object, so the other vikings don't count here. A
    // result of 0 would mean that the card got lost on its way to the front, and 2 that it was
    // left behind as well.
    EXPECT_EQ(std::ranges::count(Shown(deck), gear), 1);
}

TEST_F(DeckScreenTest, WhatADummyIsForIsSaidWhileItIsChosen) {
    const auto dummy = Claim(ItemNames::GearDummy), viking = Claim(ItemNames::GearViking);
    const auto deck = Open();
    const auto hint = deck->Owner()->FindBelow("DummyInfoTooltip");
    // The dummy comes twice, so the hint has to appear, go away for the viking and appear again.
    for (const auto& chosen : {dummy, viking, dummy}) {
        deck->GetGearView(chosen)->Select();
        EXPECT_EQ(hint->IsActive(), chosen == dummy);
    }
    deck->OnClickOutside();
    EXPECT_FALSE(hint->IsActive());
}

TEST_F(DeckScreenTest, WithExperienceCardsADummyIsDismantled) {
    GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate = true;
    const auto dummy = Claim(ItemNames::GearDummy);
    const auto deck = Open();
    // Cancel has to come first and must leave the dummy alone, as the second pass selects the same
    // one again to break it.
    for (const char* answer : {"Cancel", "Break"}) {
        deck->GetGearView(dummy)->Select();
        ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<BreakGearPopup>()); }));
        EventSystem::Click(Popup::TryGetActive<BreakGearPopup>()->Owner()->FindBelow(answer));
        StepUntil([] { return !Popup::TryGetActive<BreakGearPopup>(); });
    }
    // The index is negative for a gear that is no longer in the inventory.
    EXPECT_LT(gears->Inventory().IndexOf(dummy), 0);
    EXPECT_GT(GetWallet()->GetAmount(ItemNames::Gxp), 0);
}

// A page that is open follows what happens to the gears, which may come from anywhere.
TEST_F(DeckScreenTest, LooksLikeANewPageWhateverHasHappenedToIt) {
    using enum ItemNames;
    for (const ItemNames id : {GearViking, GearViking, GearCaveman}) Claim(id);
    const auto dummy = Claim(GearDummy);
    const auto deck = Open();
    auto& decks = gears->Deckbuilding();
    // Noted before the deeds begin, because one of them takes this gear out of the deck and a
    // later one puts it back.
    const auto removed = InSlot(deck, 2);
    // The deeds are all done to the same open page, each on top of what the ones before have left.
    // Their order matters: "add" can only equip the gear that "remove" has taken out, and it needs
    // the slot that became free.
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"nothing", [] {}},
        {"claim", [&] { Claim(GearCaveman); }},
        {"claim once it is sorted otherwise",
         [&] {
             EventSystem::Click(deck->Owner()->FindBelow("SortDirection"));
             Step();
             Claim(GearCaveman);
         }},
        {"remove", [&] { decks.Unequip(removed); }},
        {"remove a second", [&] { decks.Unequip(InSlot(deck, 5)); }},
        {"add", [&] { decks.Equip(removed); }},
        {"exchange", [&] { decks.Swap(Shown(deck).front(), 3); }},
        {"lose", [&] { gears->Remove(dummy); }},
    };
    for (const auto& [name, act] : deeds) {
        act();
        for (int i = 0; i < 4; ++i) Step();
        // A page made after the deed has nothing to follow and reads everything as it is now, so
        // its look is what the old page is measured by. This goes for the changed sorting, too.
        const auto fresh =
            Instantiate(Assets::Load<SceneObject>("collection/DeckPage"), UIManager::Instance()->Owner())
                ->GetComponent<DeckBuildingScreen>();
        fresh->Open();
        for (int i = 0; i < 4; ++i) Step();
        EXPECT_EQ(SortedLookOf(*deck->Owner()),
                  SortedLookOf(*fresh->ScreenSystem()->GetScreen<DeckScreen>()->Owner()))
            << name;
        // The new page must be gone before the next deed, so that only the old one is there to
        // follow it.
        DestroyNow(fresh->Owner());
    }
}

TEST_F(DeckScreenTest, AnUpgradePageRemembersNeitherTheGearBeforeNorItsFood) {
    using enum ItemNames;
    for (const ItemNames id : {GearDummy, GearDummy, GearDummy, GearCaveman}) Claim(id);
    GetWallet()->Add(BlueCoins, 1e6);
    const auto& upgrades = gears->UpgradeSystem();
    // The gears follow each other on the same page, so what one leaves behind would show at the
    // next. Rows change between grown and not grown, and between kinds, and the viking and GearMrD
    // each come twice with another rank.
    for (const auto& [id, isGrown, rank] : {std::tuple(GearViking, false, 1),
                                            {GearFire, true, 1},
                                            {GearMrD, false, 2},
                                            {GearViking, true, 9},
                                            {GearMrD, false, 1}}) {
        const auto gear = Claim(id);
        // A rank above the highest of the gear is cut down to it, so 9 in a row simply means the
        // last rank.
        gear->Data->Rank = static_cast<std::int16_t>(std::min(rank, upgrades.GetMaxRank(*gear)));
        // The rank is written first, since the highest level is asked of the gear as it is then.
        if (isGrown) gear->Data->Level = static_cast<std::int16_t>(upgrades.GetMaxLevel(*gear));
        // Rank and level are written straight into the data, so the stats have to be worked out
        // again before a page shows them.
        upgrades.UpdateGearStats(*gear);
        const auto other =
            Instantiate(Assets::Load<SceneObject>("collection/DeckPage"), UIManager::Instance()->Owner())
                ->GetComponent<DeckBuildingScreen>();
        const auto open = [&](const Ref<DeckBuildingScreen>& deck) {
            deck->Open();
            const auto screen = deck->OpenUpgradeScreen();
            screen->Initialize(gear, [] {});
            return screen;
        };
        // One screen has shown all the gears before this one, the other has shown none. Any
        // difference between them is something that the first has remembered.
        const auto used = open(page), fresh = open(other);
        const auto compare = [&] {
            for (int i = 0; i < 3; ++i) Step();
            EXPECT_EQ(SortedLookOf(*used->Owner()), SortedLookOf(*fresh->Owner())) << NameOf(id) << isGrown;
        };
        compare();
        // Only the used screen chooses food. After the rank module has been activated on both,
        // they must look the same again, so the choice may not be carried over.
        used->Owner()->GetComponentInChildren<FeedPanel>(true)->AutoSelect();
        Step();
        for (const auto& screen : {used, fresh}) screen->ActivateRankUpModule();
        compare();
        DestroyNow(other->Owner());
        page->Close();
    }
}

// Starts in the lobby and not with a page made by hand, because the test goes through the tabs of
// the main menu.
class FinishedGearTest : public LobbyStepsTest {};

TEST_F(FinishedGearTest, CanStillChangeItsAbilities) {
    const auto gear = std::dynamic_pointer_cast<Gear>(
        GetItemService()->Reward().Claim(ItemNames::GearViking, 1, TransactionLocation::Packs).at(0).Item);
    const auto& upgrades = GetGearService()->UpgradeSystem();
    // With the highest rank, and then the highest level for it, nothing is left to upgrade. The
    // button must still lead on, to the abilities.
    gear->Data->Rank = static_cast<std::int16_t>(upgrades.GetMaxRank(*gear));
    gear->Data->Level = static_cast<std::int16_t>(upgrades.GetMaxLevel(*gear));
    GetMainMenuScreen()->SimulateClickOnTab(TabId::Deck, true);
    Engine::Step(0.1);
    const auto screens = GetMainMenuSubScreen<DeckBuildingScreen>()->ScreenSystem();
    const auto deck = screens->GetScreen<DeckScreen>();
    deck->GetGearView(gear)->Select();
    const auto button = deck->ActionView()->Upgrade->Owner();
    EXPECT_EQ(button->GetComponentInChildren<Text>()->GetText(), "Abilities");
    EventSystem::Click(button);
    // Asked again at each step, because the popup only appears some time after the click.
    const auto card = [] { return GetUIService()->LastShown(); };
    ASSERT_TRUE(StepUntil([&] { return bool(card()); }));
    EventSystem::Click(card()->Owner()->FindBelow("AbilitiesButton"));
    Engine::Step(0.1);
    const auto abilities = screens->GetScreen<UpgradeScreen>()->Modules()->GetModule<AbilitiesModule>();
    EXPECT_TRUE(abilities->Owner()->FindBelow("Choice")->IsActiveInHierarchy());
    const auto slot = abilities->Owner()->FindBelow("Slot1");
    // Tapping an ability puts it into the first slot, and tapping that slot then takes it out
    // again.
    for (const auto& [tapped, isTaken] :
         {std::pair(abilities->Owner()->GetComponentInChildren<PerkSelectionView>()->Owner(), true),
          {slot, false}}) {
        EventSystem::Click(tapped);
        EXPECT_EQ(slot->FindBelow("Ability")->IsActive(), isTaken);
    }
    const auto other = std::dynamic_pointer_cast<Gear>(
        GetItemService()->Reward().Claim(ItemNames::GearMrD, 1, TransactionLocation::Packs).at(0).Item);
    GetItemService()->Reward().Claim(ItemNames::AbilityLifesteal, 1, TransactionLocation::Packs);
    // The same module is given another gear, so its list must now have the abilities for that one
    // and not those of the viking.
    abilities->Initialize(other);
    EXPECT_EQ(abilities->Owner()->GetComponentInChildren<ScrollGrid>()->Size(),
              std::ssize(GetGearPerkService()->ChoiceFor(*other)));
    // A slot that is not open yet is still shown, with the rank that opens it.
    const auto second = abilities->Owner()->FindBelow("Slot2");
    EXPECT_TRUE(second->IsActive());
    EXPECT_EQ(second->FindBelow("OpensAt")->GetComponent<Text>()->GetText(), "Rank 2");

    using enum ItemNames;
    // Together with the one claimed above these are four abilities, so that there are more to
    // choose from than slots to fill.
    for (const ItemNames id : {AbilityPowerBoost, AbilityRicochet, AbilityDamageIncreaseLeftRight})
        GetItemService()->Reward().Claim(id, 1, TransactionLocation::Packs);
    other->Data->Rank = static_cast<std::int16_t>(upgrades.GetMaxRank(*other));
    abilities->Initialize(other);
    const auto perks = GetGearPerkService();
    // Clicks the first ability that is in no slot, for which the slot index is negative. The cards
    // are looked up anew each time because a click may change them. The result of the search is
    // used as it is, so at least one ability must still be free at each call.
    const auto chooseAnother = [&] {
        const auto cards = abilities->Owner()->GetComponentsInChildren<PerkSelectionView>();
        const auto isFree = [&](const auto& card) {
            return perks->GetSlotIndexOf(dynamic_cast<const GearPerk&>(*card->Perk())) < 0;
        };
        EventSystem::Click((*std::ranges::find_if(cards, isFree))->Owner());
    };
    // This is the index of the last open slot. With three open slots it is 2, and the loop chooses
    // for 0, 1 and 2 until all are full.
    const int end = perks->GetUnlockedSlotAmount(*other) - 1;
    for (int i = 0; i <= end; ++i) chooseAnother();
    const auto first = perks->TryGetPerkAtSlot(*other, 0), last = perks->TryGetPerkAtSlot(*other, end);
    // Now that every open slot is taken, one more choice must replace the ability in the last slot
    // and leave the first as it is.
    chooseAnother();
    EXPECT_EQ(perks->TryGetPerkAtSlot(*other, 0), first);
    EXPECT_NE(perks->TryGetPerkAtSlot(*other, end), last) << "it makes room";
}

TEST(UpgradeTooltipTest, ComparesWholePowers) {
    // The rows fit a power cut to a whole number that is too weak up to and including the required
    // share, where a half is rounded to the even number. For 5 at 90 percent the share is 4.5 and
    // counts as 4, so 4.9 is too weak and 5 is not. For 15 it is 13.5 and counts as 14, so 14.9 is
    // still too weak. At -10 percent of 5 the share becomes 0, which 0.9 doesn't exceed and 1
    // does.
    struct {
        double Power;
        int Required, Percent;
        bool IsTooWeak;
    } cases[] = {{900.9, 1000, 90, true}, {900.9, 1000, 70, false}, {4.9, 5, 90, true},  {5, 5, 90, false},
                 {14.9, 15, 90, true},    {1000, 1000, 150, true},  {0.9, 5, -10, true}, {1, 5, -10, false}};
    for (const auto& each : cases) {
        EXPECT_EQ(UpgradeTooltipHelpers::IsTooWeak(each.Power, each.Required, each.Percent), each.IsTooWeak)
            << each.Power << " of " << each.Required;
    }
}

}  // namespace
}  // namespace ombrik
