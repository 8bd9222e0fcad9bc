/*
 * Follows a player through the boss tab, from the list of bosses to a boss's page, into a run and
 * back to the lobby, also when something interrupts the way. The tests begin in the lobby after a
 * run was left, go to a boss by index and press the page's buttons by name. They then compare
 * tickets, game mode, open popups and the current tab, which have to agree however the attempt
 * ended. Progress and timers are set directly in the services, so no fight has to be won. Many
 * changes show only after animations, hence the waits between steps.
 */
#include <regex>

#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/DeckScreen.h"
#include "collection/gears/GearSlotView.h"
#include "collection/gears/GearView.h"
#include "collection/upgrade/UpgradeScreen.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/UIService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "items/gears/GearUpgradeSystem.h"
#include "items/rewards/RewardSystem.h"
#include "lobby/DeckPopupButton.h"
#include "lobby/PreGameFirePitCharacterManager.h"
#include "lobby/bosses/BossBattleCanvasController.h"
#include "lobby/bosses/BossBattleDisplayController.h"
#include "lobby/bosses/BossHardModeSkullContainer.h"
#include "lobby/bosses/BossModeChapterSelectionScreen.h"
#include "lobby/bosses/BossModeSpeechBubble.h"
#include "lobby/notices/IncompleteDeckPopup.h"
#include "modes/boss/BossChestMenuRewardView.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/boss/BossTicketViews.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/input/Input.h"
#include "platform/system/Device.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "run/flow/Gameplay.h"
#include "run/flow/RunRecorder.h"
#include "run/generation/ChapterSetupController.h"
#include "run/rules/GameplayService.h"
#include "tests/LookOf.h"
#include "tests/run/Variant.h"

namespace ombrik {
namespace {

class BossScreensTest : public VariantTest {
protected:
    // The lobby is reached by starting a run and leaving it. The tutorial flag is set in between,
    // so that it is already there when the lobby opens.
    void BeginInLobby(const std::string& variant = {}) {
        Start(variant);
        GetData<GameVariables>()->FirstTutorial = true;
        LeaveRun();
    }
    static const Ref<BossMissionSO>& Boss(int index) {
        // An index beyond the last boss throws.
        return GetBossModeService()->GetBossMissions().at(index);
    }
    static void GoTo(int boss) {
        GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);
        Scenes::FindFirst<BossModeChapterSelectionScreen>()->OnBossChapterSelected(Boss(boss));
        // Lets the page finish opening before a test presses its buttons.
        Play(0.5);
    }
    // Needs an open boss page, so GoTo or another way there must come first. It is looked up anew
    // on each call because pages come and go.
    static BossBattleDisplayController& Page() { return *Scenes::FindFirst<BossBattleDisplayController>(); }
    // Whether the click was taken is not reported. The tests judge by what follows.
    static void Press(const char* button) { EventSystem::Click(Page().Owner()->FindBelow(button)); }
    static double Tickets() { return GetWallet()->GetAmount(ItemNames::BossModeTicket); }
    static GameplayService& Service() { return *BaseGameContext::Get<GameplayService>(); }
};

TEST_F(BossScreensTest, TicketsLeadIntoARunOnceAndTheRunLeadsBack) {
    BeginInLobby();
    GoTo(0);
    ASSERT_EQ(Tickets(), 35);
    Press("PlayButtonTicket");
    // A run costs 5 tickets. Were both clicks to count, 25 would be left instead of 30.
    Press("PlayButtonTicket");  // a second, hasty click
    ASSERT_TRUE(StepUntil(IsInShop));
    EXPECT_EQ(Tickets(), 30);
    EXPECT_EQ(Service().GetCurrentMode(), Service().GetMode(GameplayMode::Boss));
    EXPECT_EQ(GetData<BossSave>()->LastPlayedBoss, "Wolf");
    LeaveRun();
    EXPECT_EQ(GetOpenMainMenu()->CurrentTab(), TabId::Boss);
    // The mode must be set back on leaving, or the next ordinary run would be played as a boss
    // fight.
    EXPECT_EQ(Service().GetCurrentMode(), Service().GetMode(GameplayMode::Default));
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(BossScreensTest, WhoLacksTicketsIsOfferedSome) {
    BeginInLobby();
    GoTo(0);
    std::vector<Color> colors;
    // Of 35 tickets first 5 and then 3 are left, around the price of 5. Exactly 5 must still look
    // affordable.
    for (const int spent : {30, 2}) {
        GetWallet()->Get(ItemNames::BossModeTicket)->Consume(spent);
        // Leaving the tab and coming back makes the list show the new amount.
        GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);
        GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);
        const auto list = Scenes::FindFirst<BossModeChapterSelectionScreen>()->Owner();
        colors.push_back(list->FindBelow("TicketPrice")->GetComponent<Text>()->Color());
    }
    EXPECT_THAT(colors, testing::ElementsAre(Color(), Color::FromText("negative"))) << "five are enough";
    GoTo(0);
    GetWallet()->Add(ItemNames::Diamonds, 1000);
    auto& tickets = GetBossModeService()->TicketSubService();
    // The day's count is reset first and then filled up to the cap, so no further ticket may be
    // bought today. The 1000 diamonds are there so that the offer can be tried at all.
    tickets.TryResetTicketsBoughtToday();
    tickets.AddTicketsBoughtToday(tickets.GetTicketsBoughtCapping());
    Press("PlayButtonTicket");
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<OutOfBossTicketsPopup>()); }));
    const auto offers = Popup::TryGetActive<OutOfBossTicketsPopup>()->Owner();
    EventSystem::Click(offers->GetComponentInChildren<PurchaseButton>()->Owner());
    EXPECT_EQ(Tickets(), 3) << "no more today";
    Popup::TryGetActive<OutOfBossTicketsPopup>()->Close();
    // Long enough for a run to begin if closing the popup wrongly let it through.
    Play(4);
    EXPECT_FALSE(IsInShop()) << "nobody paid for a fight";
}

TEST_F(BossScreensTest, WhoLacksGearsIsLedToTheDeckAndPaysNothing) {
    BeginInLobby();
    GetData<GameParams>()->AnalyticsTracking = 8;  // beginners may play with an incomplete deck
    GetItemService()->Reward().Claim(ItemNames::GearViking, 1, TransactionLocation::Freebies);
    // Empties all eight slots, so the deck is incomplete whatever the player started with.
    for (int slot = 0; slot < 8; ++slot) GetGearService()->Deckbuilding().Unequip(slot);
    GoTo(0);
    Press("PlayButtonTicket");
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<IncompleteDeckPopup>()); }));
    EXPECT_EQ(Tickets(), 35);
    // The popup leads to the deck when it closes, which needs that tab to be unlocked.
    GetOpenMainMenu()->TabsController()->UnlockTab(TabId::Deck);
    Popup::TryGetActive<IncompleteDeckPopup>()->Close();
    Play(0.5);
    EXPECT_EQ(GetOpenMainMenu()->CurrentTab(), TabId::Deck);
    // Pressing play blocks the menu while a run is prepared. Since none follows, the tabs must
    // react again.
    EXPECT_TRUE(
        GetMainMenuScreen()->TabsController()->Owner()->GetComponent<CanvasGroup>()->IsInteractable());
}

// The way back lay over the price of an upgrade.
TEST_F(BossScreensTest, TheWayBackBelongsToTheDeckAndNotToItsUpgrades) {
    BeginInLobby();
    GoTo(0);
    Press("DeckButton");
    const auto page = GetMainMenuSubScreen<DeckBuildingScreen>();
    const auto deck = page->ScreenSystem()->GetScreen<DeckScreen>();
    const auto tabs = GetMainMenuScreen()->TabsController();
    // The second round proves that closing the upgrades brings the way back again. No frames pass
    // in the loop, so the bar has to change at once.
    for (int time : {1, 2}) {
        EXPECT_TRUE(Scenes::FindFirst<BottomScreenBar>()) << time;
        EXPECT_FALSE(tabs->TakesInput()) << time;
        deck->Slots()[0]->View->Select();
        deck->OpenUpgradePopupByModule(false);
        ASSERT_TRUE(page->ScreenSystem()->IsScreenOpened<UpgradeScreen>());
        EXPECT_FALSE(Scenes::FindFirst<BottomScreenBar>()) << time;
        // The tabs stay blocked here too. Otherwise he could leave the deck past the open upgrade.
        EXPECT_FALSE(tabs->TakesInput()) << time;
        page->ScreenSystem()->GetScreen<UpgradeScreen>()->CloseScreen();
    }
    Scenes::FindFirst<BottomScreenBar>()->ButtonClicked.Raise();
    EXPECT_TRUE(Scenes::FindFirst<BossBattleDisplayController>());
    // Coming through the tab instead of the boss's page, there is nowhere to go back to, so the
    // tabs work and the bar is absent.
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Deck, true);
    EXPECT_FALSE(Scenes::FindFirst<BottomScreenBar>());
    EXPECT_TRUE(tabs->TakesInput());
}

TEST_F(BossScreensTest, ARunThatCannotBeginGivesTheLobbyBack) {
    BeginInLobby();
    GoTo(0);
    // Stands in for any failure at the moment the run should start.
    Scenes::FindFirst<BossBattleCanvasController>()->SetOnBossBattleStartedCallback(
        [] { throw Error("no run today"); });
    Press("PlayButtonTicket");
    ASSERT_TRUE(StepUntil([&] { return !log.Messages(LogLevel::Exception).empty(); }));
    // Time to clean up after the exception: the mode goes back, the tickets are all there and the
    // page reacts to its buttons.
    Play(2);
    EXPECT_EQ(Service().GetCurrentMode(), Service().GetMode(GameplayMode::Default));
    EXPECT_EQ(Tickets(), 35);
    Press("ReturnButton");
    EXPECT_TRUE(Scenes::FindFirst<BossModeChapterSelectionScreen>());
    EXPECT_FALSE(Scenes::FindFirst<BossBattleDisplayController>());
}

// Who comes back to his phone presses "Play" at once, and only then the server answers.
TEST_F(BossScreensTest, NothingStaysCoveredWhenTheGameLoadsAnewWhileARunBegins) {
    BeginInLobby();
    GoTo(0);
    Press("PlayButtonTicket");
    // Something must cover the screen first, or the emptiness awaited at the end would prove
    // nothing.
    ASSERT_TRUE(StepUntil([] { return !GetUIService()->IsEmpty(); }));
    Play(1.75);  // the run begins while the old page is still there
    NakamaManager::Instance()->Data()->Dispose();
    NakamaManager::Instance()->ReloadGame();
    // Both must hold in the same frame: the reload is over and nothing of the interrupted start is
    // left on top.
    EXPECT_TRUE(StepUntil([] { return !NakamaManager::ReloadingGame() && GetUIService()->IsEmpty(); }));
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(BossScreensTest, WhoStaysAfterAllHasHisTicketsAndAWayBack) {
    BeginInLobby();
    GoTo(0);
    Press("PlayButtonTicket");
    Device::SetInternetReachable(false);  // so that he is asked
    NakamaManager::Instance()->LogOut().Forget();
    // Both the start of the run and the logout are under way, and this outlasts them until only
    // the question remains.
    Play(7);
    ASSERT_TRUE(Popup::TryGetActive<ConfirmationPopup>());
    // Closing the question means staying. The fight that was about to begin is dropped, so its 5
    // tickets must be in the wallet.
    Popup::TryGetActive<ConfirmationPopup>()->Close();
    Play(1);
    EXPECT_EQ(Tickets(), 35);
    Press("ReturnButton");
    EXPECT_TRUE(Scenes::FindFirst<BossModeChapterSelectionScreen>());
}

TEST_F(BossScreensTest, WithoutTicketsABeatenBossRests) {
    BeginInLobby("OldBosses");
    EXPECT_FALSE(GetWallet()->HasUse(ItemNames::BossModeTicket)) << "the shop would sell them";
    const auto earlier = Timer::New(3600, "BossWolf");
    // The list is opened anew after the timer was made, so that its button finds it.
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);
    const auto time =
        Scenes::FindFirst<BossModeChapterSelectionButton>()->Owner()->FindBelow("TimerText")->Parent();
    EXPECT_TRUE(time->IsActive());
    // The button must follow the timer at once, without a frame or a new visit.
    earlier->Complete();
    EXPECT_FALSE(time->IsActive());
    // The same key may be used again because the earlier timer is complete. This one is for the
    // page, the first was for the list.
    const auto rest = Timer::New(3600, "BossWolf");
    GoTo(0);
    EXPECT_EQ(Page().State(), ScreenUIState::LockedTimer);
    EXPECT_TRUE(Page().Owner()->FindBelow("TimerDisplay")->IsActiveInHierarchy());
    EXPECT_TRUE(Page().Owner()->GetComponentInChildren<BossChestMenuRewardView>()) << "what he will pay then";
    rest->Complete();
    EXPECT_EQ(Page().State(), ScreenUIState::Unlocked);
    EXPECT_FALSE(Page().Owner()->FindBelow("TimerDisplay")->IsActiveInHierarchy());
    // Without tickets the page has a play button of its own.
    Press("PlayButton");
    EXPECT_TRUE(StepUntil(IsInShop));
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

// The first boss on the page has a skull from an earlier victory.
TEST_F(BossScreensTest, ANewSkullIsPresentedAtItsOwnBoss) {
    BeginInLobby();
    auto& progression = GetBossModeService()->ProgressionSubService();
    // Ten levels make one skull, so both bosses have earned one.
    for (const int boss : {0, 1}) {
        for (int i = 0; i < 10; ++i) progression.IncrementBossLevel(*Boss(boss));
    }
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<BossHardModeSkullSequencePopup>()); }));
    const auto skulls = Scenes::FindAll<BossHardModeSkull>();
    ASSERT_EQ(skulls.size(), 2u);
    EXPECT_NEAR(skulls[0]->Owner()->LocalScale().X, 1, 0.01f);
    // The newer skull stays hidden at scale 0 until the popup has presented it. Only then does it
    // grow to full size at its boss.
    EXPECT_EQ(skulls[1]->Owner()->LocalScale().X, 0);
    Play(1);  // until it takes input
    Input::RunScript("key Escape");
    EXPECT_TRUE(StepUntil([] { return !Popup::TryGetActive<BossHardModeSkullSequencePopup>(); }));
    Play(0.5);
    EXPECT_NEAR(skulls[1]->Owner()->LocalScale().X, 1, 0.01f);

    // Boss 0 earns another skull, but the page that opens is that of boss 1, so the presentation
    // has to wait.
    for (int i = 0; i < 10; ++i) progression.IncrementBossLevel(*Boss(0));
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);
    GoTo(1);
    Play(2);
    EXPECT_FALSE(Popup::TryGetActive<BossHardModeSkullSequencePopup>()) << "it would fly to another boss";
}

TEST_F(BossScreensTest, ABossLooksTheSameWhicheverWasSeenBefore) {
    BeginInLobby();
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);
    const auto inList = Scenes::FindFirst<BossModeChapterSelectionScreen>()->Owner()->FindBelow("PowerText");
    EXPECT_EQ(inList->GetComponent<Text>()->Color(), Color::FromText("negative"));
    GoTo(0);
    const auto power = Page().Owner()->FindBelow("PowerText")->GetComponent<Text>();
    EXPECT_EQ(power->Color(), Color::FromText("negative")) << "the player is too weak";
    // Raises the whole deck, so that its power suffices for the first boss.
    for (const auto& gear : GetGearService()->Deckbuilding().CurrentDeck()->GetDeck())
        GetGearService()->UpgradeSystem().SetGearRankAndLevel(*gear, 3, 20);
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);
    const auto bosses = Scenes::FindAll<BossModeChapterSelectionButton>();
    EXPECT_EQ(std::ranges::count_if(
                  bosses, [](const auto& boss) { return boss->Owner()->FindBelow("Warning")->IsActive(); }),
              1)
        << "the others are locked";
    GoTo(0);
    // The text is the one from the first visit, so this checks that a page already shown loses its
    // warning colour again.
    EXPECT_EQ(power->Color(), Color());

    const auto look = [] {
        Play(2);
        const auto world = ChapterSetupController::Instance()->EnvironmentThemeContainer();
        // Cuts what follows "/Words" up to the end of the line, so that the boss's speech does not
        // count. The world behind the page is compared too, since it changes with the boss.
        return std::regex_replace(LookOf(*Page().Owner()), std::regex("/Words.*"), "") + LookOf(*world);
    };
    const std::string first = look();
    const auto pages = Scenes::FindFirst<BossBattleCanvasController>();
    pages->OnRightPressed();
    // Makes sure that the comparison notices another boss at all. Without it the equality below
    // could be empty.
    EXPECT_NE(look(), first);
    pages->OnLeftPressed();
    EXPECT_EQ(look(), first);
}

TEST_F(BossScreensTest, TheLastSkullPromisesNoStrongerBoss) {
    BeginInLobby();
    // Four skulls at ten levels each.
    constexpr int levelsOfAllTiers = 40;
    for (int i = 0; i < levelsOfAllTiers; ++i)
        GetBossModeService()->ProgressionSubService().IncrementBossLevel(*Boss(0));
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<BossHardModeSkullSequencePopup>()); }));
    Play(0.1);
    const auto popup = Popup::TryGetActive<BossHardModeSkullSequencePopup>();
    EXPECT_EQ(popup->Owner()->FindBelow("Info")->GetComponent<Text>()->GetText(), "Beaten for good!");
    const auto rewards = Scenes::FindAll<BossChestMenuRewardView>();
    // With all levels done the first boss shows no reward, while each of the others still does.
    EXPECT_EQ(rewards.size(), GetBossModeService()->GetBossMissions().size() - 1) << "he pays nothing more";
}

TEST_F(BossScreensTest, ThePayOfARunWaitsForTheSkullThatItWon) {
    BeginInLobby();
    GoTo(0);
    Press("PlayButtonTicket");
    ASSERT_TRUE(StepUntil(IsInShop));
    for (int i = 0; i < 10; ++i) GetBossModeService()->ProgressionSubService().IncrementBossLevel(*Boss(0));
    // Marks every unlock as already shown, so that no such message comes before the skull.
    for (const auto& boss : GetBossModeService()->GetBossMissions())  // no news of others
        GetData<BossSave>()->BossUnlockShown[boss->LevelID] = true;
    auto& rewards = GetItemService()->Reward();
    // Stands for the pay of a won run, which the lobby hands out on return.
    rewards.AddPending(ItemNames::GreenCoins, 40, TransactionLocation::LevelWinningRewards);
    RunRecorder::Current()->End();
    Gameplay::ExitToMainMenu();
    const auto skull = [] { return Popup::TryGetActive<BossHardModeSkullSequencePopup>(); };
    ASSERT_TRUE(StepUntil([&] { return bool(skull()); }));
    Play(2);
    // Two seconds into the presentation the pay is still waiting. Claimed now, it would show over
    // the skull.
    EXPECT_TRUE(rewards.HasPendingRewards());
    // A tap at a place on the screen, not a click on the object, so anything lying over the button
    // would catch it and fail the test.
    Input::Tap(ElementFrame::MiddleOnScreen(*skull()->Owner()->FindBelow("TapButton")));
    ASSERT_TRUE(StepUntil([&] { return !skull(); })) << "it can be tapped";
    EXPECT_TRUE(StepUntil([&] { return !rewards.HasPendingRewards(); }));
}

TEST_F(BossScreensTest, ThePagesEndWithTheLastBoss) {
    BeginInLobby();
    const int last = int(GetBossModeService()->GetBossMissions().size()) - 1;
    // Set before the page opens, as the page takes its state from the mission.
    Boss(last)->IsForeshadowed = true;
    GoTo(last);
    EXPECT_EQ(Page().State(), ScreenUIState::Foreshadowed);
    std::vector<bool> presses;
    // Declared after presses, so the connection ends before the list it writes to is gone.
    const ScopedConnection listening =
        Page().PlayButtonPressed.Add([&](bool begins) { presses.push_back(begins); });
    Press("LockedButton");
    EXPECT_THAT(presses, testing::ElementsAre(false)) << "the lock says so";
    EXPECT_TRUE(Page().Owner()->FindBelow("LockedInfoText")->IsActive());
    EXPECT_FALSE(Page().Owner()->FindBelow("RightArrow")->IsActive());
    const auto pages = Scenes::FindFirst<BossBattleCanvasController>();
    // The arrow is hidden, but the call itself must also stop at the last boss.
    pages->OnRightPressed();
    Play(0.5);
    EXPECT_EQ(Page().State(), ScreenUIState::Foreshadowed);

    // The search includes inactive objects, because the home scene is hidden behind a boss's
    // world.
    const auto home = Scenes::FindFirst<PreGameFirePitCharacterManager>(true)->Owner();
    EXPECT_FALSE(home->IsActive());
    pages->OnLeftPressed();
    // No frame lies between turning the page and leaving the tab, so the turn is cut off halfway.
    // It must not bring the boss's world back later or leave the menu or the pages blocked.
    GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);  // while the page turns
    Play(0.5);
    EXPECT_TRUE(home->IsActive()) << "the boss's world lies behind the home page";
    EXPECT_TRUE(GetMainMenuScreen()->TabsController()->TakesInput());
    GoTo(0);
    EXPECT_TRUE(pages->Owner()->GetComponent<CanvasGroup>()->IsInteractable()) << "the page still turns";
}

}  // namespace
}  // namespace ombrik
