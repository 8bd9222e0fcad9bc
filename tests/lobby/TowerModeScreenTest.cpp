/*
 * Plays through the tower's page in a running lobby: when tickets are given, taken and returned,
 * which mode is current on the way in and out, what happens when the event ends at an awkward
 * moment, and what the chests pay. Most tests share a fixture that restarts the game until the
 * lobby stands with an active tower. They then click objects by name, let simulated frames pass
 * and look at popups, wallet and mode. Two tests start the game themselves, one without a network
 * and one on chosen dates. Popups and closings may need frames, so a Wait often stands before the
 * check.
 */
#include "lobby/tower/TowerModeScreen.h"

#include "battlefield/stage/GameStateManager.h"
#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearActionView.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "commerce/prices/GetItemPopups.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "lobby/DeckPopupButton.h"
#include "lobby/PreGameFirePitCharacterManager.h"
#include "lobby/chests/ChestView.h"
#include "lobby/notices/IncompleteDeckPopup.h"
#include "lobby/rewards/BigChestRewardPopup.h"
#include "lobby/tower/TowerPopups.h"
#include "modes/tower/FactionPanel.h"
#include "modes/tower/TowerMode.h"
#include "modes/tower/TowerModules.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/battlepass/views/BattlePassRewardPopup.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/locks/InfoPopupController.h"
#include "run/flow/Gameplay.h"
#include "run/flow/RunRecorder.h"
#include "run/rules/GameplayService.h"
#include "run/shop/PurchaseShopController.h"
#include "sdk_bridge/AccessProcess.h"
#include "tests/Content.h"
#include "tests/commerce/Minor.h"
#include "tests/modes/Tower.h"

namespace ombrik {
namespace {

// EventDay is the first base, so it is constructed before GameTest and destroyed after it. The
// constructor below can therefore rely on both.
class TowerModeScreenTest : protected EventDay, public GameTest {
protected:
    TowerModeScreenTest() {
        const auto params = GetData<GameParams>();
        params->AnalyticsTracking = 1;
        GetData<GameVariables>()->FirstTutorial = true;
        GetGearService()->SetIgnoreDeckSlotRestrictions(true);
        params->Save();
        BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
        // The old game has to be gone first. Otherwise the next wait could be satisfied by the
        // lobby that is about to be torn down.
        StepUntil([] { return !GameStateManager::Instance(); });
        const bool isReady = StepUntil([] {
            return GameStateManager::Instance() &&
                   GameStateManager::Instance()->CurrentGameState() == GameState::Pregame &&
                   GetTowerModeService()->IsActive();
        });
        // An exception, because the ASSERT macros return from their function and so can't be used
        // in a constructor. Without it each test would go on in a lobby that has no tower.
        if (!isReady) throw Error("The lobby has no tower.");
        // Read this flag by its effect: with true the page opens without the explanation and gives
        // the tickets at once, with false the explanation comes first, as the first test shows.
        GetTowerModeService()->Save().IsFirstOpening = true;
        Wait(1);
    }
    // Passes game time in frames of a sixtieth of a second, not real time. Wait(0.1) is about six
    // frames, and even the shortest positive duration runs one frame.
    static void Wait(double seconds) {
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) Engine::Step(1.0 / 60);
    }
    static void Open() { GetOpenMainMenu()->SimulateClickOnTab(TabId::TowerMode, true); }
    // Searches only below the page's own object, so a button of a popup or of another screen isn't
    // reached by this. Those are clicked through EventSystem directly.
    static void Click(const std::string& name) {
        EventSystem::Click(GetMainMenuSubScreen<TowerModeScreen>()->Owner()->FindBelow(name));
    }
    static bool IsOpen() { return GetMainMenuScreen()->ScreenSystem()->IsScreenOpened<TowerModeScreen>(); }
    // The cast gives null for a mode of another type, so this is false as soon as the lobby has
    // gone back to a different mode, whatever page is shown.
    static bool PlaysTower() { return std::dynamic_pointer_cast<TowerMode>(CurrentMode()) != nullptr; }
    static double Tickets() { return GetWallet()->GetAmount(ItemNames::TowerModeTicket); }
};

TEST_F(TowerModeScreenTest, TheFirstTicketsComeAfterTheExplanation) {
    GetTowerModeService()->Save().IsFirstOpening = false;
    GetWallet()->Add(ItemNames::TowerModeTicket, 3);
    Open();
    Wait(1);
    const auto explanation = Popup::TryGetActive<TowerInfoPopup>();
    ASSERT_TRUE(explanation);
    // The three tickets from above are all there is while the explanation is still open.
    EXPECT_EQ(Tickets(), 3);
    explanation->Close();
    Wait(0.1);
    // Ten and not thirteen: the gift fills the wallet up to ten, it doesn't add ten to the three
    // that were there.
    EXPECT_EQ(Tickets(), 10);
}

TEST_F(TowerModeScreenTest, ARunIsPaidOnceAndLeadsBackToThePage) {
    Open();
    EXPECT_TRUE(PlaysTower());
    EXPECT_EQ(Tickets(), 10);  // given at the first visit
    Click("PlayButton");
    // No frame passes between the two clicks, as with a double tap. A run costs 5, so 10 becomes
    // 5, and a second payment would leave 0.
    Click("PlayButton");
    EXPECT_EQ(Tickets(), 5);
    ASSERT_TRUE(StepUntil([] { return Scenes::FindFirst<Gameplay>()->IsActive(); }));
    EXPECT_TRUE(PlaysTower());
    Wait(2);
    Gameplay::ExitToMainMenu();
    // The menu exists again before the page is open, so both are awaited. IsOpen is asked only
    // once there is a menu, since it looks into the menu's screen system.
    ASSERT_TRUE(StepUntil([] { return GetOpenMainMenu() && IsOpen(); }));
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(TowerModeScreenTest, WhoLeavesPlaysTheCampaign) {
    Open();
    // The object is kept in a variable because the same one is looked at twice: hidden while the
    // tower's page is open, shown again after the way back.
    const Ref friends = PreGameFirePitCharacterManager::Instance()->Owner()->Child(0);
    EXPECT_FALSE(friends->IsActive());
    Click("BackButton");
    EXPECT_FALSE(IsOpen() || PlaysTower());
    EXPECT_TRUE(friends->IsActive()) << "nobody sits at the fire";
    Open();
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Deck, true);  // another way into a page
    EXPECT_FALSE(PlaysTower());
    Open();
    // Claims a gear that can then be equipped. The reward hands out a general item, so it is cast
    // to Gear for the calls on the deck below.
    const auto viking = std::dynamic_pointer_cast<Gear>(
        GetItemService()->Reward().Claim(ItemNames::GearViking, 1, TransactionLocation::Packs).at(0).Item);
    Click("Deck");
    EXPECT_TRUE(GetMainMenuScreen()->ScreenSystem()->IsScreenOpened<DeckBuildingScreen>());
    const auto deck = GetMainMenuSubScreen<DeckBuildingScreen>()->ScreenSystem()->GetScreen<DeckScreen>();
    Wait(1);
    // Equipping takes three steps in this order: select the gear, press Add, then select the slot
    // that is to receive it.
    deck->GetGearView(viking)->Select();
    EventSystem::Click(deck->ActionView()->Add->Owner());
    deck->Slots()[0]->View->Select();
    EXPECT_TRUE(viking->IsEquipped);
    EXPECT_FALSE(GetMainMenuScreen()->TabsController()->TakesInput()) << "the tray lies below the way back";
    Wait(1);
    deck->Slots()[0]->View->Select();
    deck->OpenUpgradePopupByModule(false);
    EXPECT_FALSE(Scenes::FindFirst<BottomScreenBar>() || Scenes::FindFirst<FactionPanel>())
        << "they would cover the price";
    // Going back from the upgrade to the deck has to bring the tower's panel back, since this deck
    // was opened from the tower's page.
    GetMainMenuSubScreen<DeckBuildingScreen>()->OpenDeck();
    EXPECT_TRUE(Scenes::FindFirst<FactionPanel>());
    // Raises the event of the bar directly, in place of a click on it. From a deck that was opened
    // by the tower this leads to the page again, with the tower still the current mode.
    Scenes::FindFirst<BottomScreenBar>()->ButtonClicked.Raise();
    EXPECT_TRUE(IsOpen() && PlaysTower());
    Click("Deck");
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);  // as the counter does, which leads to the shop
    EXPECT_FALSE(Scenes::FindFirst<BottomScreenBar>()) << "it would cover the tabs";
    // The same deck, now reached from the tabs and not from the tower's page, so nothing of the
    // tower may hang over it.
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Deck, true);
    EXPECT_FALSE(Scenes::FindFirst<FactionPanel>()) << "it is the tower's";
    Open();
    GetTowerModeService()->TowerModeInstanceHandle().SetFinished();  // the event is over
    EXPECT_FALSE(IsOpen() || PlaysTower());
    // With the event finished, a click on the tab must not open the page.
    Open();
    EXPECT_FALSE(IsOpen());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(TowerModeScreenTest, NothingIsPaidForARunThatCannotBegin) {
    // The fixture switched the restrictions off. They have to count here, or the empty slot
    // wouldn't keep the run from starting.
    GetGearService()->SetIgnoreDeckSlotRestrictions(false);
    // The gear that is taken out is kept, so that the same one can go back into the deck further
    // down.
    const auto gear = GetGearService()->Deckbuilding().Unequip(0);
    Open();
    Click("PlayButton");
    Wait(0.1);
    ASSERT_TRUE(Popup::TryGetActive<IncompleteDeckPopup>());
    EXPECT_EQ(Tickets(), 10);
    // Closing the popup is more than a dismissal: it leads to the deck, where the slot can be
    // filled.
    Popup::TryGetActive<IncompleteDeckPopup>()->Close();
    EXPECT_TRUE(GetMainMenuScreen()->ScreenSystem()->IsScreenOpened<DeckBuildingScreen>());

    GetGearService()->SetIgnoreDeckSlotRestrictions(true);
    GetGearService()->Deckbuilding().Equip(gear);
    Open();
    // A small object with just the controller and its badge, built from JSON. "notif" names the
    // child that the controller switches on and off.
    const auto atHome =
        MakeObject(R"({"TowerTabController": {"notif": "Badge"}, "children": [{"name": "Badge"}]})");
    EXPECT_TRUE(atHome->FindBelow("Badge")->IsActive());
    // Leaves 10 - 8 = 2 tickets, fewer than the 5 a run costs. So the badge goes out, and the next
    // click on the button asks for tickets where it would start a run.
    GetWallet()->Get(ItemNames::TowerModeTicket)->Consume(8);
    EXPECT_FALSE(atHome->FindBelow("Badge")->IsActive());
    Click("PlayButton");
    Wait(0.1);
    EXPECT_TRUE(Popup::TryGetActive<OutOfTowerTicketPopup>());
    EXPECT_FALSE(Popup::TryGetActive<GetCurrencyPopup>());  // that popup would offer the same
    EXPECT_EQ(Tickets(), 2);
    // 2 + 20 = 22 tickets, enough to pay for the run that is tried next.
    GetWallet()->Get(ItemNames::TowerModeTicket)->Add(20);
    Popup::TryGetActive<OutOfTowerTicketPopup>()->Close();

    GetTowerModeService()->Deactivate();  // the event ends between payment and start
    Click("PlayButton");
    // Long enough for a start that would succeed to show itself. Afterwards all 22 tickets have to
    // be there, no run may be active and the player stands at the root tab.
    Wait(4);
    EXPECT_FALSE(Scenes::FindFirst<Gameplay>()->IsActive() || PlaysTower());
    EXPECT_EQ(Tickets(), 22);
    EXPECT_EQ(GetOpenMainMenu()->CurrentTab(), TabId::Root);
}

// The game may be about to load another account when the run begins, and then keep this one.
TEST_F(TowerModeScreenTest, WhoStaysAfterAllHasHisTicketsAndAWayBack) {
    Open();
    Click("PlayButton");
    Device::SetInternetReachable(false);  // so that he is asked
    // Logging out isn't awaited, because it stops at a question to the player. The frames that
    // follow bring it there while the paid run is still about to begin.
    NakamaManager::Instance()->LogOut().Forget();
    Wait(5);
    ASSERT_TRUE(IsOpen() && Popup::TryGetActive<ConfirmationPopup>());
    // Closing the question means staying with this account. The run doesn't take place, so the 5
    // tickets come back to make 10, and the page closes so that the player isn't left on it.
    Popup::TryGetActive<ConfirmationPopup>()->Close();
    Wait(0.5);
    EXPECT_EQ(Tickets(), 10);
    EXPECT_FALSE(IsOpen());
}

TEST_F(TowerModeScreenTest, TicketsThatTheWalletHasNotPaidDontComeBack) {
    Open();
    Click("PlayButton");
    EXPECT_EQ(Tickets(), 5);
    // The new wallet data doesn't contain the payment of 5. Giving the tickets back into it would
    // create tickets out of nothing, so the call has to return 0.
    NakamaManager::Instance()->ReplaceData(std::make_unique<CurrencySave>());  // that of another device
    EXPECT_EQ(RunRecorder::GiveBack(), 0);
}

TEST_F(TowerModeScreenTest, NobodyIsStuckWhenTheEventEnds) {
    auto& handle = GetTowerModeService()->TowerModeInstanceHandle();
    // Keeps the first event, since the handle is about to hold another one. It is needed to end
    // the event by its definition and to bring it back later.
    const auto event = handle.Instance();
    Open();
    Click("FundButton");
    Wait(0.1);
    FeatureInstance next;  // began while the phone slept
    next.ContainerId = "tower-next";
    next.TimingData = {0, -3600};
    // The next event is already active when the old one is terminated. Ending the old one must
    // close its page, yet leave the new event in the handle.
    handle.SetActive(
        std::make_shared<TowerModeInstance>(next, nullptr, R"({"Tiers": [1], "Tracks": [{"ID": "free"}]})"));
    SaveHandler::TerminateLiveFeature(event->FeatureDefinition());
    Wait(0.1);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(GetTowerModeService()->EventId(), "tower-next");
    Popup::TryGetActive<TowerBattlePassHubPopup>()->Close();  // its page is gone

    // This opens the page of the next event. Then a popup that only makes sense during an event is
    // put on top, to see whether it goes away together with it.
    Open();
    Popup::New<OutOfTowerTicketPopup>();
    Wait(0.1);
    const auto badge =
        MakeObject(R"({"TowerTabController": {"notif": "Badge"}, "children": [{"name": "Badge"}]})")
            ->FindBelow("Badge");
    handle.SetFinished();
    EXPECT_FALSE(IsOpen() || PlaysTower());
    EXPECT_FALSE(badge->IsActive());
    Wait(1);
    EXPECT_FALSE(Popup::TryGetActive<OutOfTowerTicketPopup>()) << "nobody needs tickets any more";

    // The first event returns while the lobby is on show. The badge has to follow the event
    // itself, because no change of page will come to refresh it.
    handle.SetActive(event);
    EXPECT_TRUE(badge->IsActive()) << "though the player was at home already";
    Open();
    Click("PlayButton");
    const auto run = Scenes::FindFirst<Gameplay>();
    // Waits until the shop of the run is fully open too, so that the event ends in the middle of a
    // run and not during its start.
    ASSERT_TRUE(StepUntil([&] { return run->IsActive() && PurchaseShopController::IsStoreFullyOpen(); }));
    EndEvent();  // or the lobby would find it open again
    handle.SetFinished();
    Wait(1);
    ASSERT_TRUE(run->IsActive());  // the run isn't interrupted
    AccessProcess::Trust();
    run->CheatWinFight();
    // The condition acts as well as asks: whenever the popup of the victory is found, it presses
    // the first button there, until the lobby shows the root tab. Without these clicks the run
    // would wait for the player.
    ASSERT_TRUE(StepUntil([] {
        if (const auto popup = Scenes::FindFirst<TowerWinPopup>())
            EventSystem::Click(popup->Owner()->GetComponentInChildren<Button>()->Owner());
        return GetOpenMainMenu() && GetOpenMainMenu()->CurrentTab() == TabId::Root;
    }));
    EXPECT_FALSE(PlaysTower());
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(TowerModeScreenTest, WhoWakesHisPhoneAfterTheEventIsAtHome) {
    // Ties the date to game time without a jump. If it is 12:00:00 after 30 seconds of game, start
    // is 11:59:30, and adding the 30 seconds gives 12:00:00 again. The start is computed once,
    // when the lambda is made, so from then on each simulated second moves the date by a second.
    Clock::ReplaceUtc([start = Clock::UtcNow() - TimeSpan::FromSeconds(Clock::UnscaledTime())] {
        return start + TimeSpan::FromSeconds(Clock::UnscaledTime());
    });
    Open();
    Device::SetInternetReachable(false);
    // Two weeks, 1,209,600 seconds, go by in a single step, as for a phone that slept. Without a
    // network the page has to find out by the clock that the event is over.
    Engine::Step(14 * 86400, 0.1);
    Wait(0.1);
    EXPECT_FALSE(IsOpen() || PlaysTower());
}

// Doesn't use the fixture, which waits for an active tower: here the device is offline from the
// start, so only the main scene is awaited.
TEST(TowerModeButtonTest, WithoutANetworkItSaysWhatItNeedsOnceItIsUnlocked) {
    Engine::Reset();
    CheatSettings::PlayWithoutLessons();
    Device::SetInternetReachable(false);
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") != nullptr; }));
    // Makes a new button each time, gives it a frame to set itself up, and gives the hint a frame
    // to appear. The text is compared with its translation, so the test doesn't depend on the
    // language. All hints in the scene are searched, which is why the locked button is tried
    // first.
    const auto saysWhatItNeeds = [] {
        const auto button = MakeObject(R"({"use": "tower/RoundButton"})");
        Engine::Step(1.0 / 60);
        EventSystem::Click(button);
        Engine::Step(1.0 / 60);
        return std::ranges::any_of(Scenes::FindAll<InfoPopupController>(), [](const auto& hint) {
            return hint->Owner()->FindBelow("DisplayText")->template GetComponent<Text>()->GetText() ==
                   Localization::GetTranslation("l_tower_no_connection");
        });
    };
    EXPECT_FALSE(saysWhatItNeeds());
    GetFeatureUnlockerService()->StoreUnlock("TowerModeUnlock");
    EXPECT_TRUE(saysWhatItNeeds());
    Engine::Reset();
}

// Won checkpoints pay by the tower's pass, and these chests weren't opened.
TEST(TowerModeEndTest, AnEventThatEndsWhileTheGameIsClosedPaysWhatItOwesOnce) {
    // Resets the engine but deletes no files, so a second call is the same device starting again
    // with what it has saved. The clock is replaced after the reset and counts on from the given
    // day with game time.
    const auto startGame = [](DateTime day) {
        Engine::Reset();
        Clock::ReplaceUtc([day] { return day + TimeSpan::FromSeconds(Clock::UnscaledTime()); });
        Preferences::SetText("TimeServers", "");
        CheatSettings::PlayWithoutLessons();
        Scenes::Load("Boot");
        ASSERT_TRUE(
            StepUntil([] { return GameStateManager::Instance() && Realtime::Source().IsInitialized(); }));
    };
    const auto save = [] { StepUntil([] { return NakamaManager::Instance()->SavePendingDataNow(); }); };
    const auto gems = [] { return GetWallet()->GetAmount(ItemNames::Diamonds); };
    // Counts the saved events that belong to a tower. Entries of other types fail the cast and are
    // left out.
    const auto savedEvents = [] {
        return std::ranges::count_if(GetData<LiveOpsSave>()->LiveFeatureSaves, [](const auto& entry) {
            return std::dynamic_pointer_cast<TowerModeSave>(entry.second.Known) != nullptr;
        });
    };
    // Each visit plays during one tower and comes back after its end. IsNextOne says whether
    // another tower runs by then, and it also serves as the expected number of saved towers: false
    // is 0, true is 1.
    const struct {
        DateTime During, After;
        bool IsNextOne;
    } visits[] = {{{2025, 1, 7}, {2025, 1, 19, 12}, false}, {{2025, 1, 21}, {2025, 2, 4}, true}};
    for (const auto& [during, after, isNextOne] : visits) {
        SCOPED_TRACE(after.ToIso());
        startGame(during);
        GetData<GameParams>()->AnalyticsTracking = 13;
        GetData<GameParams>()->Save();
        const auto tower = GetTowerModeService();
        ASSERT_TRUE(StepUntil([&] { return tower->IsActive(); }));
        tower->Save().CurrentFloor = tower->Save().BestFloorReached = 9;
        // The floors are written straight into the save, so the event is raised by hand. The pass
        // learns of the progress this way, and only then has rewards to claim.
        tower->OnProgressChanged.Raise();
        const auto pass = GetBattlePassService()->Get(BattlePassService::TOWER_BP_ID);
        EXPECT_TRUE(pass->HasUnclaimedRewards());
        double owed = 200;
        if (isNextOne) {
            // Completes a purchase of the premium track, so both tracks owe something. The sum is
            // taken by peeking, which leaves the rewards unclaimed, and it must exceed the 200
            // gems that are owed without a purchase.
            pass->OnIapTransactionComplete(true, pass->PremiumTrack()->ID);
            owed = 0;
            for (const auto& track : pass->PeekUnclaimedRewards())
                for (const PendingReward& reward : track.Rewards)
                    if (reward.Id == ItemNames::Diamonds) owed += reward.Amount;
            EXPECT_GT(owed, 200) << "he has paid for more";
        }
        const double before = gems();
        save();

        LogCapture log;
        // The first start has to pay, the second must not pay again. The state is saved after
        // each, so the second start knows of the payment.
        for (int start = 0; start < 2; ++start) {
            startGame(after);
            EXPECT_TRUE(StepUntil([&] { return gems() == before + owed && savedEvents() == isNextOne; }));
            // Two more seconds, in which a late second payment would show in the gems.
            for (int frame = 0; frame < 120; ++frame) Engine::Step(1.0 / 60);
            EXPECT_EQ(gems(), before + owed);
            EXPECT_EQ(GetTowerModeService()->IsActive(), isNextOne);
            EXPECT_TRUE(GetOpenMainMenu());
            save();
        }
        EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    }
    Engine::Reset();
}

TEST_F(TowerModeScreenTest, TheChestAtTheTopIsClaimedOnce) {
    auto& save = GetTowerModeService()->Save();
    // Floors are counted from 0, so the last one is the count minus 1. At the top there is nothing
    // left to play, hence no play button, wallet or panel on the page.
    save.CurrentFloor = save.BestFloorReached = GetTowerModeService()->GetFloorCount() - 1;
    GetTowerModeService()->OnProgressChanged.Raise();
    const auto page = GetMainMenuSubScreen<TowerModeScreen>()->Owner();
    // On the first visit the chest is still closed and opens within the four seconds, with its
    // popup. On the second it is open from the start and no popup comes.
    for (const bool isFirst : {true, false}) {
        Open();
        EXPECT_EQ(page->FindBelow("OpenedChest")->IsActiveInHierarchy(), !isFirst);
        EXPECT_FALSE(page->FindBelow("PlayButton")->IsActive() || page->FindBelow("Wallet")->IsActive() ||
                     Scenes::FindFirst<FactionPanel>());
        Wait(4);
        EXPECT_TRUE(page->FindBelow("OpenedChest")->IsActiveInHierarchy());
        const auto chest = Popup::TryGetActive<TowerChestRewardPopup>();
        EXPECT_EQ(bool(chest), isFirst);
        if (chest) chest->Close();
        Click("BackButton");
    }
    // -1 stands for no floor won yet, as floor 0 is the first one.
    save.CurrentFloor = save.BestFloorReached = -1;  // as in the next event
    save.Save();
    Open();
    EXPECT_TRUE(Scenes::FindFirst<FactionPanel>());
    // The first look needs the time of the climb, 4 seconds. For the second, 0.1 seconds must do,
    // so the popup may not wait for the climb again.
    for (const double climb : {4.0, 0.1}) {  // the first look at what lies there leads to the top
        EventSystem::Click(page->FindBelow("LastChest"));
        EXPECT_FALSE(page->FindBelow("Enemy1")->IsActiveInHierarchy()) << "the floor below them moves away";
        Wait(climb);
        const auto treasure = Popup::TryGetActive<BigChestRewardPopup>();
        ASSERT_TRUE(treasure) << climb;
        treasure->Close();
    }
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(TowerModeScreenTest, WithoutAPassTheCheckpointsPayWhatThePageShows) {
    MakePlayerAMinor();
    GetBattlePassService()->Unregister(BattlePassService::TOWER_BP_ID);
    // Opens the page anew on each call, so the chest shows the state of that moment and not that
    // of an earlier visit.
    const auto chest = [] {
        Open();
        Wait(0.1);
        return GetMainMenuSubScreen<TowerModeScreen>()->Owner()->GetComponentInChildren<TowerChestView>();
    };
    ASSERT_TRUE(chest());
    EXPECT_FALSE(chest()->Claimable()->Parent()->IsActive());
    // A copy, taken before the victory, of what the first checkpoint promises. The payment is
    // compared with it item by item and in the same order.
    const auto promised = GetTowerModeService()->GetAllRewardsInCheckpoints().at(0);
    CurrentMode()->OnWinFight();
    CurrentMode()->TryGetModuleOfType<IRewardModeModule>()->GivePendingRewards(1);
    const auto& paid = GetItemService()->Reward().GetPendingRewards();
    ASSERT_EQ(paid.size(), promised.size());
    for (std::size_t i = 0; i < paid.size(); ++i) {
        EXPECT_EQ(paid[i].Id, promised[i].Id);
        EXPECT_EQ(paid[i].Amount, promised[i].Amount);
    }
    CurrentMode()->OnWinFight();  // the next climb
    // After the second victory the rewards on offer are those of the next checkpoint, index 1,
    // since index 0 has been paid.
    EXPECT_EQ(GetTowerModeService()->GetTowerRewardsPerFloor(),
              GetTowerModeService()->GetAllRewardsInCheckpoints().at(1));
    Click("BackButton");
    EXPECT_TRUE(chest()->Owner()->FindBelow("Claimed")->IsActiveInHierarchy());
}

TEST_F(TowerModeScreenTest, AnOpenChestLeadsToTheClaimAndWhatIsPaidForStandsApart) {
    auto& save = GetTowerModeService()->Save();
    save.CurrentFloor = save.BestFloorReached = 4;
    GetTowerModeService()->OnProgressChanged.Raise();
    Open();
    Wait(0.1);
    const auto chest = [] {
        return GetMainMenuSubScreen<TowerModeScreen>()
            ->Owner()
            ->GetComponentInChildren<TowerChestView>()
            ->Owner();
    };
    // Joins all texts of a row, each followed by a space, so two texts give "5K 80 " with a space
    // at the end. A text too many in a row would make the comparison fail.
    const auto amounts = [&](const char* row) {
        std::string all;
        for (const auto& text : chest()->FindBelow(row)->GetComponentsInChildren<Text>())
            all += text->GetText() + " ";
        return all;
    };
    EXPECT_EQ(amounts("PaidRow"), "250 2 ");
    EXPECT_EQ(amounts("Row"), "5K 80 ");
    EXPECT_TRUE(chest()->FindBelow("Claimable")->IsActiveInHierarchy());
    // Opens the pass and closes it without claiming. The chest must still be claimable after that,
    // so a mere visit there may not mark it as claimed.
    Click("FundButton");
    Wait(0.1);
    Popup::TryGetActive<TowerBattlePassHubPopup>()->Close();
    Wait(1);
    EXPECT_TRUE(chest()->FindBelow("Claimable")->IsActiveInHierarchy()) << "nothing was claimed there";

    const double gems = GetWallet()->GetAmount(ItemNames::Diamonds);
    EventSystem::Click(chest());
    Wait(0.1);
    // Exactly the 80 that the chest showed in its free row. What stands in the paid row has to be
    // bought first, which happens in the popup below.
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), gems + 80);
    EXPECT_FALSE(chest()->FindBelow("Claimable")->IsActive());
    EXPECT_TRUE(chest()->FindBelow("Claimed")->IsActiveInHierarchy());
    const auto rewards = Popup::TryGetActive<TowerChestRewardPopup>();
    ASSERT_TRUE(rewards);
    EventSystem::Click(rewards->Owner()->GetComponentInChildren<PurchaseButton>()->Owner());
    Wait(1);
    EXPECT_FALSE(chest()->FindBelow("Paid")->IsActive()) << "it was bought there";
    EXPECT_FALSE(chest()->FindBelow("Claimable")->IsActive());

    rewards->Close();
    // New progress makes further rewards claimable, and the page is left and opened again to show
    // them. This time they are claimed in the pass, and the chests on the open page have to
    // follow.
    save.CurrentFloor = save.BestFloorReached = 9;
    GetTowerModeService()->OnProgressChanged.Raise();
    Click("BackButton");
    Open();
    Wait(0.1);
    const auto areRewardsWaiting = [] {
        const auto page = GetMainMenuSubScreen<TowerModeScreen>()->Owner();
        return std::ranges::any_of(page->GetComponentsInChildren<TowerChestView>(),
                                   [](const auto& view) { return view->Claimable()->IsActive(); });
    };
    EXPECT_TRUE(areRewardsWaiting());
    Click("FundButton");
    Wait(0.1);
    const auto pass = Popup::TryGetActive<TowerBattlePassHubPopup>();
    pass->ClaimAllAvailableRewards();
    pass->Close();
    Wait(0.1);
    EXPECT_FALSE(areRewardsWaiting()) << "they were claimed there";
}

}  // namespace
}  // namespace ombrik
