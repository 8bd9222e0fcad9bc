/*
 * Plays through the complete lobby as a player would, from the return after a run to popups, tabs,
 * purchases and the start of the next run. A test usually writes what was saved, lets ComeBack
 * restart the game, and then waits for IsReady, which becomes true once the lobby has shown its
 * news and paid out what was pending. StepUntil advances frame by frame and returns whether its
 * condition came true. A restart replaces the scene, so menus and popups must be looked up again
 * after it, while saves and wallet carry over.
 */
#include <regex>

#include "battlefield/stage/GameStateManager.h"
#include "collection/deck/UpgradeTooltip.h"
#include "collection/reveal/SummonPurchaseButton.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "commerce/ads/AdConfigs.h"
#include "commerce/ads/RvPlacementService.h"
#include "commerce/offers/OfferVariants.h"
#include "commerce/prices/ConfirmationPurchasePopUp.h"
#include "commerce/prices/GetItemPopups.h"
#include "commerce/prices/GetMoreGemsPopUp.h"
#include "commerce/prices/GetMoreService.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/popups/InfoPopup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/ScreenSystem.h"
#include "framework/views/DefaultSceneTransition.h"
#include "framework/views/UIService.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/ContextVariables.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardPopup.h"
#include "liveops/FeatureInstancesManager.h"
#include "lobby/GameUpgradeRedirector.h"
#include "lobby/MainMenu.h"
#include "lobby/PreGameRootCanvasController.h"
#include "lobby/notices/RvConsecutiveLoss.h"
#include "lobby/rewards/ChapterRewardsPopupController.h"
#include "lobby/rewards/ZoneUnlockedDisplayController.h"
#include "modes/boss/BossSave.h"
#include "modes/boss/BossUnlockedPopup.h"
#include "persistence/DataReader.h"
#include "persistence/JournalFile.h"
#include "persistence/local/LocalValues.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/motion/Particles.h"
#include "platform/system/Files.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/MainBattlePassInstance.h"
#include "progression/locks/FeatureUnlockedPopup.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/locks/InfoPopupController.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/Gameplay.h"
#include "run/flow/RunRecorder.h"
#include "run/generation/FightDetail.h"
#include "run/rules/GameplayService.h"
#include "sdk_bridge/Grindle.h"
#include "tests/Content.h"
#include "tests/Game.h"
#include "tests/LookOf.h"

namespace ombrik {
namespace {

// An event that can tell its number of listeners.
struct Listeners : Event<double> {
    // Handlers isn't open to everyone, but a derived class may name it. The pointer to member
    // taken through Listeners belongs to the base class, so it can be applied to an event that is
    // no Listeners at all.
    static std::ptrdiff_t Count(const Event<double>& event) {
        const auto& handlers = (event.*&Listeners::Handlers)();
        // An event may have no list yet, which counts as 0. Handlers that are no longer active can
        // still be in the list and are left out.
        return handlers ? std::ranges::count_if(*handlers, [](const auto& each) { return each->IsActive(); })
                        : 0;
    }
};

class LobbyTest : public GameTest {
protected:
    // Without offers that open by themselves.
    LobbyTest() {
        const auto packs = ABOfferPacks::GetConfig();
        packs->RevampStarterPackEnabled = packs->PyramidRankEnabled = packs->PyramidSummonEnabled = false;
        GetRemoteConfiguration<CustomizableOfferConfig>()->OfferEnabled = false;
    }
    // Restarts the lobby with a player who has won that many levels.
    void ComeBack(int level) {
        const auto params = GetData<GameParams>();
        params->AnalyticsTracking = level;
        // Both values belong together: a player with at least one won level is also past the first
        // tutorial. Otherwise the game would begin with the first run, and there would be no menu
        // to wait for.
        GetData<GameVariables>()->FirstTutorial = level > 0;
        params->Save();
        BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
        // The old lobby still exists right after the call. Without waiting for its end, the next
        // condition would be met at once by the lobby that is about to go.
        StepUntil([] { return !GameStateManager::Instance(); });
        // The menu is open now, but news may still be on their way. Tests that need a quiet lobby
        // also wait for IsReady.
        StepUntil([] { return GameStateManager::Instance() && GetOpenMainMenu(); });
    }
    // Needs an existing GameStateManager, so it can't be asked in the middle of a restart.
    static bool IsReady() { return GameStateManager::Instance()->CurrentGameState() == GameState::Pregame; }
    static const IMode& GetMode() {
        return *BaseGameContext::Get<GameplayService>()->GetMode(GameplayMode::Default);
    }
    static Ref<PreGameRootCanvasController> Home() {
        return GetMainMenuSubScreen<PreGameRootCanvasController>();
    }
};

TEST_F(LobbyTest, TheHighestScreensShowNoGroundAboveTheSky) {
    // The size of the display outlives the test and has to be put back at its end. The check in
    // between is an EXPECT, since a failed ASSERT would leave before that.
    const Vec2 usual = Display::Size();
    Display::SetSize(1080, 3200);
    ComeBack(5);
    Engine::Step(0.1);
    // A narrow, tall screen lets the camera see more height, and even its upper edge must stay
    // below this value.
    EXPECT_LT(Camera::Main()->Bounds().Max().Y, -8.4f);  // where the ground of the battlefield ends
    Display::SetSize(static_cast<int>(usual.X), static_cast<int>(usual.Y));
}

TEST_F(LobbyTest, ANewPlayerIsInTheFirstRunAtOnce) {
    // No ComeBack here: the fixture starts with a new player, who gets to the run without a click
    // and without a menu.
    EXPECT_TRUE(Scenes::FindFirst<Gameplay>()->IsActive());
    EXPECT_FALSE(GetOpenMainMenu());
}

TEST_F(LobbyTest, TheGearsOfTheFirstDeckAreNotNewWhenTheyAreSummoned) {
    Engine::Step(0.1);
    // An empty inventory would let the loop below pass without checking anything.
    ASSERT_GT(GetGearService()->Inventory().Count(), 0);
    for (const auto& gear : GetGearService()->Inventory())
        EXPECT_FALSE(GetData<SummonSave>()->IsFirstClaim(static_cast<int>(gear->Id())));
}

TEST_F(LobbyTest, UpgradesRightBeforeARunMakeItsEnemiesWeaker) {
    ComeBack(12);
    ASSERT_TRUE(StepUntil(IsReady));
    // Looks the first fight up anew at each call, because starting the run may replace the fights
    // made with the lobby.
    const auto power = [] { return GameProgressManager::Instance()->AllFights().front()->FightGearPower; };
    const double before = power();
    for (const auto& gear : GetGearService()->Deckbuilding().CurrentDeck()->GetDeck())
        GetGearService()->UpgradeSystem().SetGearRankAndLevel(*gear, 2, 10);
    // The upgrades were made after the fights had been prepared, so starting must take the
    // stronger deck into account. The power of the first fight has to be smaller than before.
    Scenes::FindFirst<MainMenu>()->PlayGame();
    EXPECT_LT(power(), before);
}

TEST_F(LobbyTest, ThePayArrivesBeforeTheNextRunCanBegin) {
    // Pending rewards are paid by the next lobby in the order in which they were added, blue coins
    // before green ones. The check of the displayed amount below relies on this order.
    GetItemService()->Reward().AddPending(ItemNames::BlueCoins, 40, TransactionLocation::LevelWinningRewards);
    GetItemService()->Reward().AddPending(ItemNames::GreenCoins, 40,
                                          TransactionLocation::LevelWinningRewards);
    const double before = GetWallet()->GetAmount(ItemNames::GreenCoins);
    ComeBack(1);
    // The lobby has just opened and still owes the pay, so this press must have no effect. The
    // same press further down, after IsReady, begins the run.
    Home()->OnStartPressed();
    EXPECT_FALSE(Scenes::FindFirst<Gameplay>()->IsActive());

    ASSERT_TRUE(StepUntil([] { return !GetItemService()->Reward().HasPendingRewards(); }));
    // The displayed amount follows the icons that fly to the counter, so it may lag behind. At
    // this moment nothing is pending any more, but the green coins haven't been counted up yet.
    EXPECT_EQ(GetWallet()->GetDisplayAmount(ItemNames::GreenCoins), before) << "their icons come second";
    ASSERT_TRUE(StepUntil(IsReady));
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::GreenCoins), before + 40);
    EXPECT_FALSE(GetItemService()->Reward().HasPendingRewards());
    Home()->OnStartPressed();
    EXPECT_TRUE(Scenes::FindFirst<Gameplay>()->IsActive());
}

// A press there would be noticed, and begin no run.
TEST_F(LobbyTest, PlayIsOutOfReachFromTheMomentInWhichTheCoverGoesUntilThePayHasArrived) {
    ComeBack(1);
    ASSERT_TRUE(StepUntil(IsReady));
    // Added when this lobby has already finished its news, so the pay waits for the lobby after
    // the restart.
    GetItemService()->Reward().AddPending(ItemNames::GreenCoins, 40,
                                          TransactionLocation::LevelWinningRewards);
    // Unlike ComeBack, this restarts with a real transition, whose cover hides the lobby at first.
    BaseGameContext::Instance()->RestartAsync(std::make_shared<DefaultSceneTransition>()).Forget();
    ASSERT_TRUE(StepUntil([] { return !GameStateManager::Instance(); }));
    int early = 0;
    EXPECT_TRUE(StepUntil([&] {
        // The condition is also asked in frames without a lobby, where neither Home nor IsReady
        // could be used.
        if (!GameStateManager::Instance() || !GetOpenMainMenu()) return false;
        const auto play = Home()->Owner()->FindBelow("PlayButton");
        const auto hits = EventSystem::RaycastAll(ElementFrame::MiddleOnScreen(*play));
        // Counts the frames in which a touch on the middle of the button would reach it although
        // the lobby isn't ready. The first hit is the topmost one, and the check for an empty list
        // has to come before it is read.
        early += !IsReady() && !hits.empty() && hits.front()->IsBelow(*play);
        return IsReady();
    }));
    EXPECT_EQ(early, 0) << "frames";
}

TEST_F(LobbyTest, AVictoryMovesTheBarOfTheChapterToWhereThePlayerStands) {
    // Together these say that the second level has just been won. The bar therefore begins at one
    // level, the state before the victory, and then moves to two.
    GetData<GameVariables>()->Level = 2;
    GetData<GameVariables>()->LastCombatState = static_cast<int>(GameState::WinGame);
    ComeBack(2);
    const auto bar = Home()->Owner()->GetComponentInChildren<UIProgressBar>();
    const auto part = [](int level) { return static_cast<float>(level) / float(GetMode().GetTotalLevels()); };
    EXPECT_FLOAT_EQ(bar->Progress(), part(1));
    // The exact comparison is possible because the bar ends on the very quotient that part(2)
    // computes.
    EXPECT_TRUE(StepUntil([&] { return IsReady() && bar->Progress() == part(2); }));
}

TEST_F(LobbyTest, ANewWorldIsPresentedOnceAndTheLobbyIsSeenAgain) {
    GetData<GameParams>()->SceneOn = 1;
    const auto world = [] { return Popup::TryGetActive<ZoneUnlockedDisplayController>(); };
    // The first return presents the world, and the second must remember that it did.
    for (const bool isNew : {true, false}) {
        ComeBack(10);
        // Either condition ends the wait, so the second pass doesn't wait for a popup that never
        // comes.
        StepUntil([&] { return IsReady() || world(); });
        EXPECT_EQ(bool(world()), isNew);
        StepUntil([&] { return !world(); });
        // The lobby must be fully opaque again after the presentation, and equally so when there
        // was none.
        EXPECT_EQ(ElementFrame::Of(*Home()->Owner()).Alpha, 1);
    }
}

TEST_F(LobbyTest, PlayShowsTheEliteEnemyWhoWaitsInTheLevel) {
    GetData<GameParams>()->SceneOn = 2;
    // Of these two levels only the one with value 8 has an elite fight. Level 7 shows that the
    // icon isn't simply always there.
    for (const int level : {7, 8}) {
        GetData<GameVariables>()->Level = level;
        ComeBack(20 + level);
        EXPECT_EQ(bool(GameProgressManager::Instance()->HasEliteFight()), level == 8);
        EXPECT_EQ(Home()->Owner()->FindBelow("EliteFightIcon")->IsActiveInHierarchy(), level == 8);
    }
}

TEST_F(LobbyTest, NewsEndWithALobbyThatGoesInTheirMiddle) {
    // The second ComeBack doesn't wait for IsReady, so it takes the first lobby away while its pay
    // is still being presented.
    for (int visit = 0; visit < 2; ++visit) {
        GetItemService()->Reward().AddPending(ItemNames::GreenCoins, 1,
                                              TransactionLocation::LevelWinningRewards);
        ComeBack(1);
    }
    EXPECT_TRUE(StepUntil(IsReady));
    // 120 frames are 2 s, in which a leftover of the first lobby could still touch destroyed
    // objects and report an error.
    for (int frame = 0; frame < 120; ++frame) Engine::Step(1.0 / 60);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(LobbyTest, BurstsPopupsAndRestartsLeaveNothingBehind) {
    const std::array items{ItemNames::BlueCoins, ItemNames::GreenCoins, ItemNames::Diamonds};
    const auto play = [&](int frames) {
        for (int frame = 0; frame < frames; ++frame) Engine::Step(0.05);
    };
    // Counts objects, emitters and listeners after some play and a restart.
    const auto playAndRestart = [&] {
        // Five rounds of icons flying from one point, and of popups closed after 30 steps of 0.05
        // s, or 1.5 s. The 60 steps after closing let the animations end.
        for (int i = 0; i < 5; ++i) {
            for (const ItemNames item : items) GetWallet()->Add(item, 3, Vec2{100, 100});
            const auto popup =
                RewardPopup::Present(GetItemService()->Reward().Claim(items[1], 2, TransactionLocation::None))
                    .Build();
            play(30);
            popup->Close();
            play(60);
        }
        // Counted before the restart, since the restart would clear away emitters that had piled
        // up in the lobby.
        const auto emitters = std::ssize(Scenes::FindAll<ParticleSystem>(true));
        ComeBack(1);
        StepUntil(IsReady);
        play(100);
        // The events belong to the wallet, which outlives each lobby. A counter that didn't
        // unsubscribe would show up here as one listener more.
        std::ptrdiff_t listeners = 0;
        for (const ItemNames item : items)
            listeners += Listeners::Count(GetWallet()->GetOnAmountChanged(item));
        // An id of 0 marks a free place in the table, so this is the number of living objects.
        return std::array{std::ranges::count_if(objectTable::aliveIds, [](int id) { return id != 0; }),
                          emitters, listeners};
    };
    // The real time arrives from outside at some moment. It should be known before the first
    // count, so that it can't change the numbers between two of them.
    StepUntil([] { return Realtime::IsKnown(); }, 1);
    for (int i = 0; i < 2; ++i) playAndRestart();  // until all that comes once has come
    const auto first = playAndRestart();
    for (int i = 0; i < 3; ++i) playAndRestart();
    // Four more rounds lie between the two results, so even a single object lost in each round
    // would make them differ by four.
    EXPECT_EQ(playAndRestart(), first);
    // If no emitter had been found at all, the comparison would say nothing about them.
    EXPECT_GT(first[1], 0);
}

TEST_F(LobbyTest, ALockedTabSaysWhenItOpensAndTheHintGoesByItself) {
    ComeBack(1);
    ASSERT_TRUE(StepUntil(IsReady));
    // The plus beside the counters leads to the shop, so it stays away while the shop is locked.
    const auto plus = GetOpenMainMenu()->Owner()->FindBelow("Counters")->FindBelow("Plus");
    EXPECT_FALSE(plus->IsActive());
    EventSystem::Click(GetOpenMainMenu()->Owner()->FindBelow("ShopTab"));
    const auto hint = [] { return Popup::TryGetActive<InfoPopupController>(); };
    ASSERT_TRUE(StepUntil([&] { return bool(hint()); }));
    // The player has won one level, so three more means that the shop opens at level 4.
    EXPECT_EQ(hint()->Owner()->FindBelow("DisplayText")->GetComponent<Text>()->GetText(),
              "Unlocks in 3 <uppercase>Levels</uppercase>");
    // Nobody closes the hint here; it has to disappear on its own.
    EXPECT_TRUE(StepUntil([&] { return !hint(); }));
    GetOpenMainMenu()->TabsController()->UnlockTab(TabId::IAPShop);
    EXPECT_TRUE(StepUntil([&] { return plus->IsActive(); })) << "the shop can be reached from the counters";
}

TEST_F(LobbyTest, FeaturesOpenAtTheirLevelAndStayOpen) {
    ComeBack(1);
    const auto locks = GetFeatureUnlockerService();
    const auto menu = GetOpenMainMenu();
    EXPECT_FALSE(menu->IsTabUnlocked(TabId::Deck));  // its level is reached, but it wasn't presented yet
    ASSERT_TRUE(StepUntil(IsReady));
    EXPECT_TRUE(locks->IsUnlocked("DeckDisplay"));
    EXPECT_TRUE(menu->IsTabUnlocked(TabId::Deck));
    EXPECT_FALSE(menu->IsTabUnlocked(TabId::IAPShop));
    // The last argument says whether a locked tab may be forced open. With false the call fails,
    // whereas EveryTabLeadsToItsPage passes true and gets in.
    EXPECT_FALSE(menu->TabsController()->AccessTab(TabId::IAPShop, false));

    ComeBack(1);
    // Asked without waiting for IsReady: what was presented once is open from the start at the
    // next visit, and nothing is left to present.
    EXPECT_TRUE(GetOpenMainMenu()->IsTabUnlocked(TabId::Deck));
    EXPECT_TRUE(locks->ToUnlock().empty());
    // The order matters, as the click in the first phase must leave the player at Root. The same
    // click leads to the deck once the lobby is ready.
    for (const auto& [phase, reached] :
         {std::pair{GameState::PregameLoading, TabId::Root},  // the news is still being shown
          {GameState::Pregame, TabId::Deck}}) {
        GameStateManager::Instance()->SetGameState(phase);
        EventSystem::Click(GetOpenMainMenu()->Owner()->FindBelow("GearsTab"));
        EXPECT_EQ(GetOpenMainMenu()->CurrentTab(), reached);
    }
}

// A phone may be put aside here for the night.
TEST_F(LobbyTest, TheTabOfSummonsSaysWhenOneIsFreeAgain) {
    // Ties the calendar to the engine's own time, so that a long step also moves the date. The
    // start is computed once, as now minus the time already played, and the clock therefore
    // doesn't jump at the moment of replacement.
    Clock::ReplaceUtc([start = Clock::UtcNow() - TimeSpan::FromSeconds(Clock::UnscaledTime())] {
        return start + TimeSpan::FromSeconds(Clock::UnscaledTime());
    });
    GetFeatureUnlockerService()->StoreUnlock("GachaDisplay");
    // Uses up the free summon, so that the wait for the next one begins.
    SummonManager::Instance()->GetCurrentBanners().front()->GetFirstX1TimedFeature()->ExecuteTransaction(
        nullptr, TransactionLocation::None);
    ComeBack(5);
    ASSERT_TRUE(StepUntil(IsReady));
    const auto bubble = GetOpenMainMenu()->Owner()->FindBelow("FreeSummon")->FindBelow("Bubble");
    EXPECT_FALSE(bubble->IsActive());
    // One step of 46800 s, or 13 hours, as if the game had slept. The free summon must be back
    // after it.
    Engine::Step(13 * 3600, 0.1);
    EXPECT_TRUE(StepUntil([&] { return bubble->IsActive(); }));
    // Tokens for ten summons would be a second reason to mark the tab. The mark must stay away
    // while the bubble is shown.
    for (const auto& banner : SummonManager::Instance()->GetCurrentBanners())
        if (banner->Token()) GetWallet()->Add(banner->Token()->Id, 10);
    for (int i = 0; i < 100; ++i) Engine::Step(0.02);
    EXPECT_FALSE(GetOpenMainMenu()->Owner()->FindBelow("SummonTab")->FindBelow("Notif")->IsActive())
        << "the bubble says it already";
}

// With a slow network the season is known only when the player has begun a run.
TEST_F(LobbyTest, ASeasonThatBeginsDuringARunIsPresentedAtHome) {
    auto& season = NakamaManager::Instance()->FeatureInstancesManager()->Get<MainBattlePassInstance>();
    // The season has to be there before the test takes it away; otherwise it could arrive by
    // itself at the wrong moment.
    StepUntil([&] { return season.Status() == FeatureStatus::Active; });
    ComeBack(9);
    ASSERT_TRUE(StepUntil(IsReady));
    // Kept so that the same season can be handed back after the run has begun.
    const auto instance = season.Instance();
    season.SetInactive();
    // The level rises without a restart, so this lobby has no occasion to present the season
    // before the run starts.
    GetData<GameParams>()->AnalyticsTracking = 12;
    Home()->OnStartPressed();
    season.SetActive(instance);
    // 60 frames are 2 s of the run, during which the season is active and the level is high
    // enough, but no popup may interrupt the fight.
    for (int frame = 0; frame < 60; ++frame) {
        Engine::Step(1.0 / 30);
        ASSERT_FALSE(Popup::TryGetActive<FeatureUnlockedPopup>());
    }

    RunRecorder::Forget();  // the run has ended
    ComeBack(12);
    // At home the unlocking follows by itself, which shows that the presentation was postponed and
    // not lost.
    EXPECT_TRUE(StepUntil(
        [] { return GetFeatureUnlockerService()->IsUnlocked(BattlePassService::MAIN_BP_UNLOCK_LOCK_ID); }));
}

// The list of packs must be completely visible, with nothing above it.
TEST_F(LobbyTest, WhoLacksGemsIsLedToThem) {
    ComeBack(5);
    ASSERT_TRUE(StepUntil(IsReady));
    const auto menu = GetOpenMainMenu();
    menu->SimulateClickOnTab(TabId::Gacha, false);
    Engine::Step(0.1);
    // Gems can be missing in two ways: for a summon that costs 999 of them, or for coins that are
    // bought with gems. In the second case the popup for coins is already open when the one for
    // gems appears.
    for (const bool isSummon : {true, false}) {
        if (isSummon) {
            const auto summon = Instantiate(Assets::Load<SummonPurchaseButton>("collection/SummonButton"));
            summon->Initialize(
                std::make_shared<CurrencyTransaction>(GetWallet()->Get(ItemNames::Diamonds), 999), nullptr);
            summon->Purchase();
        } else {
            const auto coins = GetWallet()->Get(ItemNames::BlueCoins);
            GetMoreService::GetMoreCurrency(coins, coins->Amount() + 1e6, {});
            ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<GetCurrencyPopup>()); }));
            Popup::TryGetActive<GetCurrencyPopup>()
                ->Owner()
                ->GetComponentInChildren<PurchaseButton>()
                ->Purchase();
        }
        const auto offer = [] { return Scenes::FindFirst<GetMoreGemsPopUp>(); };
        // The popup can exist before it is visible, and a click would be too early then.
        ASSERT_TRUE(StepUntil([&] { return offer() && offer()->IsVisible(); }));
        // The location tells where the player ran out of gems, and it must differ between both
        // ways.
        EXPECT_EQ(
            offer()->GetViewDataImplementation<GetMoreGemsViewData>()->TransactionLocation,
            isSummon ? TransactionLocation::NotEnoughGemsSummon : TransactionLocation::NotEnoughCurrency);
        for (int frame = 0; frame < 4; ++frame) Engine::Step(0.1);  // it ignores the second of two quick taps
        EventSystem::Click(offer()->Owner()->FindBelow("AllPacksButton"));
        EXPECT_EQ(menu->CurrentTab(), TabId::IAPShop);
        // The way to the shop has to close each popup, including the one for coins under the one
        // for gems.
        EXPECT_TRUE(StepUntil([] { return PopupSystem::Current()->IsEmpty(); }));
        menu->SimulateClickOnTab(TabId::Root, false);
    }
}

TEST_F(LobbyTest, PagesOpenAgainAsTheyDidBefore) {
    ComeBack(20);
    ASSERT_TRUE(StepUntil(IsReady));
    for (int card = 0; card < 40; ++card)
        GetItemService()->Reward().Claim(ItemNames::GearViking, 1, TransactionLocation::Packs);
    const auto menu = GetOpenMainMenu();
    // Opens a tab, gives it 2.5 s to settle and describes all that is on the screen as text. The
    // expression removes the rest of a line from "TimerText" or "Winnable" on, because those
    // values may differ between two visits.
    const auto open = [&](TabId tab) {
        menu->SimulateClickOnTab(tab, true);
        for (int frame = 0; frame < 25; ++frame) Engine::Step(0.1);
        return std::regex_replace(LookOf(*menu->ScreenSystem()->Owner()),
                                  std::regex("(TimerText|Winnable).*"), "");
    };
    for (const TabId tab : {TabId::Skill, TabId::Boss, TabId::Gacha, TabId::Deck}) {
        open(tab);  // the first visit brings tickets
        open(TabId::Root);
        const std::string before = open(tab);
        // Moves each list away from its beginning. The next visit must look like the one before,
        // so the pages have to reset their lists.
        for (const auto& list : Scenes::FindAll<ScrollRect>()) list->SetVerticalNormalizedPosition(0.3f);
        open(TabId::Root);
        EXPECT_EQ(open(tab), before) << NameOf(tab);
    }
}

TEST_F(LobbyTest, EachPriceOfTheShopIsConfirmedOnceAndTakesWhatItSays) {
    ComeBack(12);
    ASSERT_TRUE(StepUntil(IsReady));
    GetOpenMainMenu()->SimulateClickOnTab(TabId::IAPShop, true);
    const auto gems = GetWallet()->Get(ItemNames::Diamonds);
    // Enough for the prices in gems, so that no purchase ends in the offer for missing gems.
    gems->Add(10000);
    const auto wait = [] {
        for (int frame = 0; frame < 10; ++frame) Engine::Step(0.1);
    };
    wait();
    int pressed = 0;
    for (const auto& price : Scenes::FindAll<PurchaseButton>()) {
        const std::string text = price->Owner()->FindBelow("PriceText")->GetComponent<Text>()->GetText();
        SCOPED_TRACE(text);
        const double before = gems->Amount();
        EventSystem::Click(price->Owner());
        wait();
        const auto question = GetUIService()->LastShown();
        // Prices that begin with "$" are real money, for which the game itself asks nothing.
        // Prices in gems need a confirmation.
        EXPECT_EQ(bool(question), !text.starts_with("$")) << "the store asks itself";
        if (question) {
            // Opening the question must not cost anything yet.
            EXPECT_EQ(gems->Amount(), before);
            const auto data = question->GetViewDataImplementation<ConfirmationPurchasePopUpViewData>();
            // The gems are to fly from the button that was pressed and not from the question.
            EXPECT_EQ(data->ConfirmationOverlayData->FlyingCurrencyPosition,
                      Vec2::Of(price->Owner()->Position()));
            // The questions don't share one name for the button that confirms, so both are tried.
            for (const char* name : {"ConfirmButton", "PurchaseButton"}) {
                for (const auto& button : question->Owner()->GetComponentsInChildren<Button>())
                    if (button->Owner()->Name() == name) EventSystem::Click(button->Owner());
            }
            wait();
            // The amount taken must stand between two tags in the price, as in ">80<". Without the
            // brackets 80 would also be found in 1800.
            EXPECT_THAT(text, testing::HasSubstr(Format(">{0}<", before - gems->Amount())));
        }
        // Goes through a copy, as closing a popup can change the list of active ones.
        for (const auto& popup : std::vector(PopupSystem::Current()->ActivePopups())) popup->Close();
        wait();
        ++pressed;
    }
    // Guards against a shop in which few or no prices were found, where the loop would prove
    // nothing.
    EXPECT_GT(pressed, 20);
}

TEST_F(LobbyTest, WhatIsMissingIsOfferedOneAfterTheOtherUntilThePlayerGoesForIt) {
    ComeBack(5);
    ASSERT_TRUE(StepUntil(IsReady));
    const auto coins = GetWallet()->Get(ItemNames::BlueCoins),
               tokens = GetWallet()->Get(ItemNames::RankToken);
    // With some coins in the wallet, the amount that is missing differs from the price. The price
    // is at least 570, but the offer has to say 500.
    coins->Add(70);
    const std::vector prices{CurrencyPrice(tokens, tokens->Amount() + 3),
                             CurrencyPrice(coins, coins->Amount() + 500)};
    // Waits 60 frames, so that a popup can close and the next one open, and then reads the active
    // popups. Comparing the whole list also shows that there is never more than one at these
    // moments.
    const auto offers = [] {
        std::vector<std::string> texts;
        for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
        for (const auto& popup : PopupSystem::Current()->ActivePopups())
            texts.push_back(popup->Owner()->FindBelow("NotEnough")->GetComponent<Text>()->GetText());
        return texts;
    };
    GetMoreService::GetMoreCurrencies(prices);
    // The coins come first although the tokens lead the list of prices. Closing an offer brings up
    // the next one, until none is left.
    EXPECT_THAT(offers(), testing::ElementsAre("You need 500 <sprite=2> more"));
    Popup::TryGetActive<GetCurrencyPopup>()->Close();
    EXPECT_THAT(offers(), testing::ElementsAre("You need 3 <sprite=13> more"));
    Popup::TryGetActive<GetCurrencyPopup>()->Close();
    EXPECT_THAT(offers(), testing::IsEmpty());
    GetMoreService::GetMoreCurrencies(prices);
    offers();
    // The tokens arrive while the offer for coins is open. Whether something is missing must
    // therefore be checked when its turn comes, not when the list is made.
    tokens->Add(3);
    Popup::TryGetActive<GetCurrencyPopup>()->Close();
    EXPECT_THAT(offers(), testing::IsEmpty()) << "meanwhile he has got them";

    // Takes the tokens away again, so that both are missing once more.
    tokens->Add(-3);
    GetMoreService::GetMoreCurrencies(prices);
    offers();
    const auto ways = Popup::TryGetActive<GetCurrencyPopup>()->Owner()->FindBelow("Options");
    const auto level = ways->GetComponentInChildren<CompleteLevelOptionView>();
    // Choosing to play a level means that the player goes for the coins. The offer for tokens,
    // which would come next, must be dropped.
    EventSystem::Click(level->Owner()->GetComponentInChildren<Button>()->Owner());
    EXPECT_THAT(offers(), testing::IsEmpty());
}

TEST_F(LobbyTest, EscapeLeadsBackToWhereAPageWasOpenedFrom) {
    ComeBack(5);
    ASSERT_TRUE(StepUntil(IsReady));
    const auto menu = GetOpenMainMenu();
    // The summons are visited twice, with the shop in between.
    for (const char* tab : {"GearsTab", "SummonTab", "ShopTab", "SummonTab"}) {
        EventSystem::Click(menu->Owner()->FindBelow(tab));
        Engine::Step(0.5);
    }
    // The first Escape leads from the summons to the deck, from where they were opened the first
    // time, and not back to the shop. The second leads from the deck to Root, and the third finds
    // nothing further back and stays there.
    for (const TabId before : {TabId::Deck, TabId::Root, TabId::Root}) {
        Input::RunScript("key Escape");
        for (int frame = 0; frame < 3; ++frame) Engine::Step(0.2);
        EXPECT_EQ(menu->CurrentTab(), before);
    }
}

TEST_F(LobbyTest, TheHintOfAWeakDeckLeadsToWhatThePlayerCanPay) {
    ComeBack(5);
    ASSERT_TRUE(StepUntil(IsReady));
    const auto hint = GetOpenMainMenu()->Owner()->GetComponentInChildren<UpgradeTooltip>(true);
    // Refreshes the hint and joins the names of its visible children. If two ways were shown at
    // once, the joined name would match none of the expected ones.
    const auto way = [&] {
        hint->RefreshTooltipFromDeckScreen();
        std::string shown;
        for (const auto& child : hint->Owner()->Children())
            if (child->IsActiveInHierarchy()) shown += child->Name();
        return shown;
    };
    GetWallet()->Add(ItemNames::Diamonds, 200);
    EXPECT_EQ(way(), "ToSummon");
    GearDeckbuilding& decks = GetGearService()->Deckbuilding();
    // Makes room in the first slot, so that the first viking of the loop can be equipped.
    decks.Unequip((*decks.CurrentDeck())[0].Content());
    for (int i = 0; i < 2; ++i) {  // the second one can't replace weaker gears, only the first
        const auto strong =
            GetItemService()->Reward().Claim(ItemNames::GearViking, 1, TransactionLocation::None);
        if (i == 0) decks.Equip(std::dynamic_pointer_cast<Gear>(strong.front().Item));
        EXPECT_EQ(way(), "ToSummon");
    }
    // The diamonds are still there, so a skill that can be paid is preferred to a summon.
    GetWallet()->Add(ItemNames::GreenCoins, 1000);
    EXPECT_EQ(way(), "ToSkills");
    // Now coins, experience and a further card are there for an upgrade. Gears win over both
    // skills and summons, which could still be paid.
    GetWallet()->Add(ItemNames::BlueCoins, 1e6);
    GetWallet()->Add(ItemNames::Gxp, 1e6);
    GetItemService()->Reward().Claim(ItemNames::GearViking, 1, TransactionLocation::None);
    EXPECT_EQ(way(), "ToGears");

    // The hint at home appears only after a lost fight, which this counter stands for.
    GetData<GameParams>()->NumFails = 1;
    // Raises the event of a click on Root, which makes the hint decide again whether it is shown.
    const auto comeHome = [] { GetOpenMainMenu()->TabsController()->onTabClicked.Raise(TabId::Root); };
    comeHome();
    EXPECT_FALSE(hint->Owner()->IsActive()) << "a free summon is a better hint";
    // With the free summon used up, nothing better is left to recommend, and the hint may appear
    // after the restart.
    SummonManager::Instance()->GetCurrentBanners().front()->GetFirstX1TimedFeature()->ExecuteTransaction(
        nullptr, TransactionLocation::None);
    ComeBack(5);
    // The restart has replaced the menu, so the old hint must not be used any further.
    const auto newHint = GetOpenMainMenu()->Owner()->GetComponentInChildren<UpgradeTooltip>(true);
    EXPECT_TRUE(StepUntil([&] { return newHint->Owner()->IsActive(); }));
    GetData<GameParams>()->NumFails = 0;
    GetData<GameParams>()->Save();
    comeHome();
    EXPECT_FALSE(newHint->Owner()->IsActive()) << "many win with weaker decks";
}

TEST_F(LobbyTest, TheEndOfARunCanLeadToAPageOfTheLobby) {
    for (const auto& [wanted, opened] :
         {std::pair{TabId::Deck, TabId::Deck}, {TabId::CustomGears, TabId::Root}}) {  // there is no such page
        // The name of the tab is put between two pieces of JSON, which gives "redirectToTab":
        // "Deck" in the first pass.
        MakeObject(R"({"GameUpgradeRedirector": {"redirectToTab": ")" + NameOf(wanted) + R"("}})")
            ->GetComponent<GameUpgradeRedirector>()
            ->OnButtonClick();
        // The wish outlives the restart and is used up by the first lobby, so the second one opens
        // at Root again. A wish for a tab without a page ends at Root as well.
        ComeBack(1);
        EXPECT_EQ(GetOpenMainMenu()->TabsController()->CurrentId(), opened);
        ComeBack(1);
        EXPECT_EQ(GetOpenMainMenu()->TabsController()->CurrentId(), TabId::Root);
    }
}

TEST_F(LobbyTest, EveryTabLeadsToItsPage) {
    ComeBack(1);
    const auto menu = GetOpenMainMenu();
    // Inactive tabs are included, and the access is forced, because several of them are still
    // locked after one level. What is checked is that a page exists for each tab.
    for (const auto& tab : menu->Owner()->GetComponentsInChildren<Tab>(true))
        EXPECT_TRUE(menu->TabsController()->AccessTab(tab->Id, true))
            << tab->Owner()->Name() << " isn't among the tabs of assets/lobby/MainMenu.json";
}

TEST_F(LobbyTest, WhoLacksGemsIsOfferedSomeThoughTheShopIsNotOpenYet) {
    ComeBack(1);
    const auto button = Instantiate(Assets::Load<PurchaseButton>("ui/PurchaseButton"));
    // The price is far more than a player has after one level, so the purchase must turn into an
    // offer of gems.
    button->Initialize(std::make_shared<CurrencyTransaction>(GetWallet()->Get(ItemNames::Diamonds), 6000),
                       nullptr);
    button->Purchase();
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<GetMoreGemsPopUp>()); }));
    EXPECT_THAT(Scenes::FindFirst<GetMoreGemsPopUp>()
                    ->Owner()
                    ->FindBelow("GemsDescriptionText")
                    ->GetComponent<Text>()
                    ->GetText(),
                testing::HasSubstr("6000"));
    // After one level the shop is locked. At level 5, in WhoLacksGemsIsLedToThem, the same button
    // is there and can be clicked.
    EXPECT_FALSE(
        Scenes::FindFirst<GetMoreGemsPopUp>()->Owner()->FindBelow("AllPacksButton")->IsActiveInHierarchy())
        << "it would lead to the shop";
}

TEST_F(LobbyTest, ATabOpensAlsoWhenItsPresentationIsClosedAtOnce) {
    ComeBack(1);
    const auto presentation = [] { return Popup::TryGetActive<FeatureUnlockedPopup>(); };
    ASSERT_TRUE(StepUntil([&] { return bool(presentation()); }));
    // Closed as soon as it exists, before its animation has played. The tab must open even so, and
    // the lobby must still become ready.
    presentation()->Close();
    EXPECT_TRUE(StepUntil([] { return IsReady() && GetOpenMainMenu()->IsTabUnlocked(TabId::Deck); }));
}

TEST_F(LobbyTest, AWonLevelFillsTheBarOnceAllThatIsNewWasShown) {
    const auto bar = [] { return Home()->Owner()->GetComponentInChildren<UIProgressBar>()->Progress(); };
    GetData<GameVariables>()->Level = 2;
    GetData<GameVariables>()->LastCombatState = static_cast<int>(GameState::WinGame);
    ComeBack(2);
    const float part = 1.0f / GetMode().GetTotalLevels();
    // The bar begins one level behind the two that are won, and moves on later.
    EXPECT_FLOAT_EQ(bar(), part);
    // Allows a small difference, as 2 * part needn't be the same float as the value at which the
    // bar ends.
    const auto isFull = [&] { return std::abs(bar() - 2 * part) < 0.001f; };
    EXPECT_TRUE(StepUntil(isFull));
    // The second return brings no new level, but the bar must still end at two levels.
    ComeBack(2);  // the progress is the same as before
    EXPECT_TRUE(StepUntil(isFull));
}

TEST_F(LobbyTest, TabsTellWhatWaitsOnTheirPagesAfterTheFirstLessons) {
    // At level 4 a new gear marks the tab of the deck, while at level 3 it doesn't yet. The second
    // pass takes another gear, since the viking was already given in the first.
    for (const auto& [level, gear] : {std::pair(4, ItemNames::GearViking), {3, ItemNames::GearMrD}}) {
        ComeBack(level);
        ASSERT_TRUE(StepUntil(IsReady));
        const auto badge = GetOpenMainMenu()->Owner()->FindBelow("DeckBadge");
        EXPECT_FALSE(badge->IsActive());
        GetItemService()->Reward().Claim(gear, 1, TransactionLocation::Packs);
        EXPECT_EQ(badge->IsActive(), level == 4);
        // The badge's parent is what the player touches. Opening the page counts as having seen
        // the gear, so the badge goes at once.
        EventSystem::Click(badge->Parent());
        EXPECT_FALSE(badge->IsActive());
    }
}

TEST_F(LobbyTest, AChaptersChestIsOwnedBeforeItOpensAndFliesToItsCounters) {
    const double gems = GetWallet()->GetAmount(ItemNames::Diamonds);
    GetData<ChapterSave>()->ChapterRewardsPending = 1;
    ComeBack(6);
    const auto chest = [] { return Popup::TryGetActive<ChapterRewardsPopupController>(); };
    ASSERT_TRUE(StepUntil([&] { return bool(chest()); }));
    // The gems are in the wallet before anything was clicked, so closing the game at this point
    // would not lose them.
    EXPECT_GT(GetWallet()->GetAmount(ItemNames::Diamonds), gems);
    const auto claim = chest()->Owner()->FindBelow("Claim");
    // The button comes only after the chest has opened, and a click before that would reach
    // nothing.
    ASSERT_TRUE(StepUntil([&] { return claim->IsActive(); }));
    EventSystem::Click(claim);
    // Collected over the frames, because the flight may be over by the time the lobby is ready.
    bool hasFlown = false;
    EXPECT_TRUE(StepUntil([&] {
        hasFlown |= FlyingCurrencyService::Instance()->HasActiveAnimations();
        return IsReady();
    }));
    EXPECT_TRUE(hasFlown);
}

TEST_F(LobbyTest, ThatAnotherDeviceCountsOrTheDiskIsFullIsToldOnce) {
    ComeBack(1);
    ASSERT_TRUE(StepUntil(&IsReady));
    // Waits a second, closes the message if there is one, and returns whether there was. Two calls
    // in a row thus show that the message comes once and not again.
    const auto tells = [] {
        for (int frame = 0; frame < 10; ++frame) Engine::Step(0.1);
        const auto popup = Popup::TryGetActive<InfoPopup>();
        if (popup) popup->Close();
        return bool(popup);
    };
    // The mark in the local values is enough to make the lobby tell that another device counts.
    LocalValues::SetInt(DataReader::HasLostKey, 1);
    EXPECT_TRUE(tells());
    EXPECT_FALSE(tells());

    EXPECT_TRUE(NakamaManager::Instance()->SavePendingDataNow());  // so that nothing is being written
    // Puts a folder with something in it where the journal belongs, so that writing the file must
    // fail as it would on a full disk.
    const Files::Path journal = "NakamaLocal_" + *JournalFile::FindDevice() + "/Journal.json";
    Files::Delete(journal);
    Files::MakeFolder(journal / "Full");  // which no file can replace
    GetData<GameParams>()->AnalyticsTracking = 2;
    GetData<GameParams>()->Save();
    const auto saving = NakamaManager::Instance()->SavePendingData();
    // The result may be read only when the saving is done, and it has to report the failure.
    EXPECT_TRUE(StepUntil([&] { return saving.IsDone() && !saving.Result(); }));
    EXPECT_TRUE(tells());
    EXPECT_FALSE(tells());
}

TEST_F(LobbyTest, BossesThatHaveOpenedAreAnnouncedOnce) {
    const auto count = [] { return Scenes::FindAll<BossUnlockedPopup>().size(); };
    GetItemService()->Reward().AddPending(ItemNames::Diamonds, 5, TransactionLocation::LevelWinningRewards);
    // Two bosses with progress give two announcements, which are open at the same time and are
    // closed one by one.
    GetData<BossSave>()->BossProgress = {{"Wolf", 5}, {"Robot", 5}};
    GetData<BossSave>()->Save();
    const auto isSaved = [] { return NakamaManager::Instance()->SavePendingDataNow(); };
    // The progress must be saved before the restart, so that the announcements follow from what
    // was stored.
    ASSERT_TRUE(StepUntil(isSaved));
    ComeBack(2);
    for (const std::size_t open : {2, 1}) {
        ASSERT_TRUE(StepUntil([&] { return count() == open; }));
        for (int frame = 0; frame < 90; ++frame) Engine::Step(1.0 / 60);  // until it takes touches
        EXPECT_TRUE(GetItemService()->Reward().HasPendingRewards())
            << "the pay would fly behind the next one";
        // The last popup in the list lies on top, so its button is the one that a finger can
        // reach.
        const auto ok =
            PopupSystem::Current()->ActivePopups().back()->Owner()->GetComponentInChildren<Button>();
        // A real tap at a place on the screen, unlike EventSystem::Click, also notices whether
        // something else covers the button.
        Input::Tap(RectTransform::Of(*ok->Owner())->WorldRect().Center());
    }
    // That the bosses were announced has to be saved before the game is closed, or the next start
    // would announce them again.
    ASSERT_TRUE(StepUntil([&] { return IsReady() && isSaved(); }));
    Engine::Reset();  // the game is closed
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return GameStateManager::Instance() && IsReady(); }));
    // The game has started anew from its boot scene, so only what was saved can keep the popups
    // away.
    EXPECT_EQ(count(), 0u);
}

TEST_F(LobbyTest, WhoeverHasLostCanWatchVideosForAChestOnceALevel) {
    const auto config = GetRemoteConfiguration<RvPlacementRemoteConfig>();
    config->Enabled = true;
    config->JsonConfig =
        R"({"placements": [{"id": "consecutive_loss", "limits": {"period_ms": 3600000, "rewards":
        {"ChestWood": {"required_rv": 2}, "ChestSteel": {"required_rv": 3}}}}]})";
    // The text of the configuration takes effect only when OnRead has parsed it, so this call must
    // follow each change.
    config->OnRead();
    const auto offer = [] { return Scenes::FindFirst<RvConsecutiveLossPopUp>(); };
    const auto placements = GetRvPlacementService();
    // The level is given to the placements as well as to the player's save, since the offer is
    // counted per level.
    const auto lose = [&](int level) {
        placements->CurrentLevel = level;
        ComeBack(level);
    };
    lose(4);
    ASSERT_TRUE(StepUntil([&] { return offer() && offer()->IsVisible(); }));
    // The wooden chest needs two videos. After the first the offer stays open and shows "1/2"; the
    // second brings the reward and closes the offer.
    offer()->OnWoodChestClicked();
    ASSERT_TRUE(
        StepUntil([&] { return placements->GetConsecutiveRvCounters()[ItemNames::ChestWood].Watched == 1; }));
    ASSERT_TRUE(offer());
    EXPECT_EQ(offer()->Owner()->FindBelow("WoodChestCounterText")->GetComponent<Text>()->GetText(), "1/2");
    ASSERT_TRUE(StepUntil(&Grindle::IsRewardedVideoAvailable));  // the next one has to be loaded
    offer()->OnWoodChestClicked();
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<RewardPopup>()); }));
    EXPECT_FALSE(offer());

    // The same level again: its offer was already used, so it must not return, while level 5
    // brings a new one.
    lose(4);
    ASSERT_TRUE(StepUntil(IsReady));
    EXPECT_FALSE(offer());
    lose(5);
    ASSERT_TRUE(StepUntil([&] { return bool(offer()); }));
    // Both videos for the wooden chest are already watched, and the period hasn't ended. The new
    // offer therefore comes without it.
    EXPECT_FALSE(offer()->Owner()->FindBelow("WoodChest")->IsActive());

    // Now one video is enough for the wooden chest and the steel one is gone. Two were watched,
    // more than the 1 required, so nothing is left to offer.
    config->JsonConfig =
        R"({"placements": [{"id": "consecutive_loss", "limits": {"period_ms": 3600000, "rewards":
        {"ChestWood": {"required_rv": 1}}}}]})";
    config->OnRead();
    EXPECT_FALSE(placements->IsConsecutiveRvAvailable());
    // The period of 3600000 ms is one hour, or 3600 s, so a step of 3601 s just passes its end and
    // the counters start again.
    Engine::Step(3601, 0.1);
    EXPECT_TRUE(placements->IsConsecutiveRvAvailable()) << "once more than enough was watched";
    EXPECT_FALSE(placements->IsConsecutiveRvCapped()) << "he begins anew";
    // One video after the new start reaches the required 1 exactly, which must count as complete
    // just as the surplus did before.
    placements->IncreaseConsecutiveRvCounter(ItemNames::ChestWood);
    EXPECT_TRUE(placements->IsConsecutiveRvCapped()) << "by exactly enough";
}

}  // namespace
}  // namespace ombrik
