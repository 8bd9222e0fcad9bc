/*
 * Runs the lobby from its opening until a run begins. Entering opens the screens, then either
 * starts a new player's first run or settles an interrupted run and plays the news as a sequence.
 * Near its end that sequence moves the game state from PregameLoading to Pregame, which PlayGame
 * needs before it asks about a waiting run. _news holds the sequence while it runs and is null
 * otherwise, so updating, leaving and destroying can each end it. The coroutines hold a Ref to the
 * lobby and test it after they wait, as the lobby may be gone by then.
 */
#include "lobby/MainMenu.h"

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "collection/deck/UpgradeTooltip.h"
#include "collection/reveal/FreeSummonTooltip.h"
#include "commerce/offers/OfferPackConfigService.h"
#include "common/config/FirstTimeExperience.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/UIManager.h"
#include "framework/sequences/SequenceService.h"
#include "items/ContextVariables.h"
#include "items/ItemService.h"
#include "items/config/Economy.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "liveops/FeatureInstancesManager.h"
#include "lobby/GameUpgradeRedirector.h"
#include "lobby/PreGameFirePitCharacterManager.h"
#include "lobby/PreGameRootCanvasController.h"
#include "lobby/bosses/BossBattleCanvasController.h"
#include "lobby/bosses/BossHardModeSkullContainer.h"
#include "lobby/chain/LobbySequenceItems.h"
#include "lobby/notices/IncompleteDeckPopup.h"
#include "lobby/notices/ProgressNotices.h"
#include "lobby/notices/ResumeQuestion.h"
#include "lobby/notices/ResumeRunPopup.h"
#include "lobby/notices/RvConsecutiveLoss.h"
#include "lobby/notices/SurveyService.h"
#include "lobby/tower/TowerModeScreen.h"
#include "modes/boss/BossMode.h"
#include "modes/boss/BossModeService.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureLocker.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/quests/ActivityService.h"
#include "run/WorldSettingsManager.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/Gameplay.h"
#include "run/rules/GameplayService.h"
#include "sdk_bridge/CheatSettings.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/TutorialSystemSO.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik {

DESCRIBE(BalancingProcessConfig, EvaluateProgressOnStart)
DESCRIBE(MainMenu, _defaultTutorial, _ftuxAbTutorial)

namespace {

template <class Item, class... Args>
void Add(SequenceItems& items, Args&&... args) {
    items.push_back(std::make_shared<Item>(std::forward<Args>(args)...));
}

}  // namespace

// Entering

void MainMenu::OnEnterInternal() {
    // Whatever had paused the run may have been destroyed with its scene. While the game is paused no time would pass here.
    if (const auto settings = WorldSettingsManager::Instance()) settings->EndPauses();
    if (const auto fire = PreGameFirePitCharacterManager::Instance()) fire->SetEnable(true);
    // Each entry goes back to the default mode, so a boss mission of the last run is not kept.
    // SetupBossModeForResume replaces this choice.
    BaseGameContext::Get<GameplayService>()->SetModeAsync(GameplayMode::Default);
    GetDailyChestService()->Refresh();
    BaseGameContext::Get<NakamaManager>()->FeatureInstancesManager()->FetchActiveLiveFeaturesAsync();
    // Must come before InitGameState, since its paths can start the tutorials that get their data
    // here.
    InitTutorialData();
    GetActivityService()->TryToActivateQuestsSystem();
    _mainScreen = UIManager::Instance()->Open<MainMenuScreen>();
    _home = _mainScreen->ScreenSystem()->Open<PreGameRootCanvasController>();
    _home->OnPlayButtonPressed.Add(this, &MainMenu::PlayGame);
    // These callbacks are not withdrawn on exit, so they hold a Ref and do nothing once this lobby
    // is gone.
    const auto play = [self = Ref(this)] {
        if (self) self->PlayGame();
    };
    if (const auto tower = GetMainMenuSubScreen<TowerModeScreen>())
        tower->SetOnTowerBattleStartedCallback(play);
    if (const auto bosses = GetMainMenuSubScreen<BossBattleCanvasController>())
        bosses->SetOnBossBattleStartedCallback(play);
    // Comes last, because a new player's path can reach BeginRun at once, and that may need
    // _mainScreen.
    InitGameState();
}

void MainMenu::InitGameState() {
    // Both signs must agree. A player at level 0 who has FirstTutorial set goes home, and so does
    // one at level 3 without it.
    const bool isNewPlayer = !GetData<GameVariables>()->FirstTutorial && PlayerLevel() == 0;
    if (!isNewPlayer) return InitializeGameState();
    if (const auto settings = WorldSettingsManager::Instance())
        settings->AttachToGameStateManager(GameStateManager::Instance());
    PlayGame();
    // No news is played on this path, so the tutorials are started here instead of by
    // CallbackInitTutorial.
    InitTutorial();
}

void MainMenu::InitTutorialData() const {
    const auto tutorials = TutorialSystem::Instance();
    if (!tutorials) return;
    // Cleared before the cheat is tested, so that with tutorials disabled the flag of an earlier
    // entry does not remain.
    tutorials->SetInitialized(false);
    if (CheatSettings::IsFtueDisabled()) return;
    tutorials->InitializeData(
        GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled ? _ftuxAbTutorial : _defaultTutorial);
}

void MainMenu::InitTutorial() {
    const auto tutorials = TutorialSystem::Instance();
    if (tutorials && !CheatSettings::IsFtueDisabled()) tutorials->StartTutorials();
}

void MainMenu::InitializeGameState() {
    GameStateManager::Instance()->SetGameState(GameState::PregameLoading);
    if (const auto settings = WorldSettingsManager::Instance())
        settings->AttachToGameStateManager(GameStateManager::Instance());
    HandleGxpCohortMigration();
    UpdateSharedData();
    ResumeQuestion::PayChests();
    AskThenPresentNews(this).Forget();
}

// Whoever was interrupted in a run is asked before anything else.
Task<> MainMenu::AskThenPresentNews(Ref<MainMenu> self) {
    // The question can come twice: before the news, after a wait of up to four seconds for the
    // tower, and again after the news if the first answer was Waiting. The second wait has
    // practically no limit, as 1e9 seconds are more than 31 years.
    constexpr double secondsToWait = 4, endless = 1e9;
    const auto isHere = [self] { return self && self->IsActive(); };
    // Gone also stands for "there was nothing to ask", so without an open question the news follow
    // at once.
    auto answer = ResumeAnswer::Gone;
    if (ResumeQuestion::IsOpen()) {
        co_await ResumeQuestion::WaitForTower(secondsToWait);
        if (isHere()) answer = co_await ResumeQuestion::Ask();
    }
    if (!isHere() || answer == ResumeAnswer::Ended) co_return;
    if (answer == ResumeAnswer::GoesOn) {
        // The news would have started the tutorials, but this path skips them.
        InitTutorial();
        co_return self->BeginRun();
    }
    self->OpenPopupsThenPayoutAndRefreshUISequence();
    if (answer != ResumeAnswer::Waiting) co_return;
    co_await ResumeQuestion::WaitForTower(endless);
    // Holds the second question back until the news have reached Pregame and no popup is open.
    // Leaving the lobby also ends the wait, or else it could go on forever.
    co_await tasks::Until([isHere] {
        return !isHere() || (GameStateManager::Instance()->CurrentGameState() == GameState::Pregame &&
                             PopupSystem::Current()->IsEmpty());
    });
    // The question may have been settled during the wait, for example through the play button.
    if (!isHere() || !ResumeQuestion::IsOpen()) co_return;
    if (co_await ResumeQuestion::Ask() == ResumeAnswer::GoesOn && isHere()) self->BeginRun();
}

// Runs once for accounts that have collected experience cards while gears could be upgraded with them.
void MainMenu::HandleGxpCohortMigration() {
    const auto rollback = GetData<RollbackSave>();
    const auto currencies = GetData<CurrencySave>();
    const auto found = currencies->Currencies.find(ItemNames::Gxp);
    // WasInGxpCohort makes this happen once. With 120 cards and the upgrade system off, the flag
    // is saved, HasBeenCollected becomes false and the amount stays 120; the next entry returns
    // here. With 0 cards or the system active the flag stays unset, so a later entry can still do
    // it. The test for end() has to stand before the amount is read.
    if (rollback->WasInGxpCohort || found == currencies->Currencies.end() || found->second.Amount <= 0 ||
        GetRemoteConfiguration<GearGxpUpgradeSystem>()->Activate)
        return;
    rollback->WasInGxpCohort = true;
    rollback->Save();
    found->second.HasBeenCollected = false;
    currencies->Save();
}

void MainMenu::UpdateSharedData() {
    const auto params = GetData<GameParams>();
    const auto shared = GetData<SharedData>();
    shared->Chapter = params->Chapter();
    shared->Save();
}

// What is new

void MainMenu::OpenPopupsThenPayoutAndRefreshUISequence() {
    // The tab is a copy, so it stays valid while RedirectToTab clears the stored choice.
    if (const auto tab = GameUpgradeRedirector::TryGetMainMenuRedirector())
        GameUpgradeRedirector::RedirectToTab(*tab);
    // What is tested while this list is built, such as pending rewards, lockers and offer types,
    // is fixed at this moment. The lambdas run only when the sequence reaches their items.
    SequenceItems items;
    Add<ControlLockSequenceItem>(items, "Disable Controls", true);
    Add<ZoneUnlockedPopUpSequenceItem>(items, "ZoneUnlockedPopUp");
    WrapWithControlLock(items, [](SequenceItems& popups) {
        Add<BossUnlockedPopUpSequenceItem>(popups, "BossUnlockedPopUp");
        Add<ChapterRewardsPopUpSequenceItem>(popups, "ChapterRewardsPopUp");
    });
    AddPayout(items);
    AddFeatureLocks(items);
    WrapWithControlLock(items, [](SequenceItems& offers) {
        for (const OfferType type : BaseGameContext::Get<OfferPackConfigService>()->GetConfiguredOfferTypes())
            Add<OfferSequenceItem>(offers, "Offer" + NameOf(type), type);
    });
    Add<ControlLockSequenceItem>(items, "Enable Controls", false);
    Add<RvConsecutiveLossSequenceItem>(items, "RvConsecutiveLoss");
    Add<CallbackSequenceItem>(items, "CallbackInitTutorial", [] { InitTutorial(); });
    // A plain this is enough here, because OnDestroyed cancels the sequence through EndNews.
    Add<CallbackSequenceItem>(items, "CallbackUpdateUI", [this] { UpdateUI(); });
    // Set after the tutorials and the UI are ready. From here on PlayGame may ask about a waiting
    // run, and AskThenPresentNews may put its second question.
    Add<CallbackSequenceItem>(items, "StateCallback",
                              [] { GameStateManager::Instance()->SetGameState(GameState::Pregame); });
    Add<CallbackSequenceItem>(items, "SurveyPopUpCallback",
                              [] { GetSurveyService()->TryToShowPopUp(false); });
    _news = std::make_shared<SequenceRunner>(std::move(items), "NewRunner", [self = Ref(this)] {
        // EndNews empties _news before it cancels, so only a sequence that was left to finish
        // sends the notification.
        if (self && std::exchange(self->_news, nullptr))
            GetNotificationService()->Notify(ContextVariables::MAIN_MENU_SEQUENCE_COMPLETED);
    });
    // _news has to be set before this call. A sequence that completed at once would otherwise find
    // it null and notify nobody.
    Run(_news);
}

// While a run waits, so do its rewards: it may still be lost, and takes some of them along.
void MainMenu::AddPayout(SequenceItems& items) const {
    if (GetItemService()->Reward().HasPendingRewards() && !ResumeQuestion::IsOpen()) {
        Add<WaitForSecondsSequenceItem>(items, "WaitForSeconds", 0.5f);
        WrapWithControlLock(items, [](SequenceItems& popups) {  // or else they fly across it
            Add<WaitBoolSequenceItem>(popups, "WaitSkull", [] {
                return bool(Popup::TryGetActive<BossHardModeSkullSequencePopup>());
            });
        });
        Add<AnimateRewardsSequenceItem>(items, "AnimateRewards");
        Add<WaitForSecondsSequenceItem>(items, "WaitForSeconds", 0.25f);
    }
    // Added even without a payout. Without a FlyingCurrencyService the answer is the same as with
    // no flight under way.
    Add<WaitBoolSequenceItem>(items, "WaitRewards", [] {
        const auto flight = FlyingCurrencyService::Instance();
        return flight && flight->HasActiveAnimations();
    });
}

void MainMenu::AddFeatureLocks(SequenceItems& items) {
    const auto service = GetFeatureUnlockerService();
    // Only lockers listed at this moment get an item, each with the service's own unlock event.
    for (const auto& locker : service->ToUnlock()) {
        Add<FeatureLockerSequenceItem>(items, "FeatureLocker" + locker->LockId, locker,
                                       service->onFeatureUnlock);
    }
}

void MainMenu::UpdateUI() {
    _mainScreen->InitializeSubScreens();
    _home->UpdateMainMissionPanel();
    if (const auto hint = _mainScreen->Owner()->GetComponentInChildren<UpgradeTooltip>(true))
        hint->Initialize();
    if (const auto bubble = _mainScreen->Owner()->GetComponentInChildren<FreeSummonTooltip>(true))
        bubble->Initialize();
}

// Playing

void MainMenu::PlayGame() {
    // With no run waiting, or one that has just been paid, play begins at once. With one waiting,
    // Pregame leads to the question, and in other states the press has no effect.
    if (!ResumeQuestion::IsOpen() || ResumeQuestion::HasJustPaid()) return BeginRun();
    // While the lobby is only opening, it asks by itself.
    if (GameStateManager::Instance()->CurrentGameState() == GameState::Pregame) AskThenPlay(this).Forget();
}

Task<> MainMenu::AskThenPlay(Ref<MainMenu> self) {
    // A second press while the question shows must not ask again.
    if (Popup::TryGetActive<ResumeRunPopup>()) co_return;
    const auto pages = self->_mainScreen->ScreenSystem();
    // Read before the wait, because the answer applies to the page on which play was pressed, and
    // the player may be elsewhere afterwards.
    const bool isAtHome = pages->IsScreenOpened<PreGameRootCanvasController>();
    const auto answer = co_await ResumeQuestion::AskBeforeRun();
    if (!self) co_return;
    // GoesOn begins the run from whatever page. Gone begins one only from the home page; pressed
    // on the tower page, it leads to the home tab further down.
    if (answer == ResumeAnswer::GoesOn || (answer == ResumeAnswer::Gone && isAtHome))
        co_return self->BeginRun();
    // The question has put the run's own world behind the page of a boss.
    if (answer == ResumeAnswer::Later && pages->IsScreenOpened<BossBattleCanvasController>())
        GetMainMenuSubScreen<BossBattleCanvasController>()->Show();
    // Runs of other pages cost tickets, which only those pages take: so none begins, and the home page opens.
    if (answer == ResumeAnswer::Gone) self->_mainScreen->SimulateClickOnTab(TabId::Root, true);
}

void MainMenu::BeginRun() {
    const auto gears = GetGearService();
    // Ignoring the slot restrictions skips the deck check altogether. Otherwise a deck that cannot
    // be played leads to the popup, and no run begins.
    if (!gears->IgnoreDeckSlotRestrictions() && !gears->Deckbuilding().CanPlay()) {
        IncompleteDeckPopup::LeadToDeck(_mainScreen);
        return;
    }
    const auto mode = CurrentMode();
    // A mode must be set by now, and each mode that can be played needs an IAnalyticsModeModule.
    GetGameplayAnalyticsService()->GameMode =
        mode->TryGetModuleOfType<IAnalyticsModeModule>()->AnalyticsTrackingID();
    // Has to precede the change of mode, so that Gameplay starts with the new fight power.
    if (GetRemoteConfiguration<BalancingProcessConfig>()->EvaluateProgressOnStart)
        GameProgressManager::Instance()->RecalculateFightPower(*mode);
    ChangeMode<Gameplay>();
}

void MainMenu::SetupBossModeForResume(const std::string& levelId) {
    const auto& missions = GetBossModeService()->GetBossMissions();
    const auto mission = std::ranges::find(missions, levelId, [](const auto& each) { return each->LevelID; });
    if (mission == missions.end()) return;
    const BossModeArgs args(*mission);
    BaseGameContext::Get<GameplayService>()->SetModeAsync(GameplayMode::Boss, &args);
}

// The lobby may be unloaded while it presents news, for example to load the records again. So this runs
// before other components. During a logout the news go on: the player may stay.
void MainMenu::Update() {
    // EndNews leaves _news null, so the following frames pass over this.
    if (_news && !NakamaManager::Instance()->Data()->IsLoaded()) EndNews();
    ProgressNotices::Update();
}
// When the scene is unloaded, modes are destroyed first, so all other objects still exist.
void MainMenu::OnDestroyed() {
    EndNews();
    if (const auto tutorials = TutorialSystem::Instance()) tutorials->End();
}

// The member is emptied before the cancelling, so a callback that fires meanwhile sees no news.
// OnDestroyed calls this without a test, so Cancel has to accept null.
void MainMenu::EndNews() { Cancel(std::exchange(_news, nullptr)); }

void MainMenu::OnExitInternal() {
    if (_news) {  // only developers leave the lobby while it presents news
        EndNews();
        // The sequence may have been cut off between "Disable Controls" and "Enable Controls", so
        // the blocker is lifted by hand.
        TutorialUISystem::Instance()->ToggleInteractionBlocker(false);
    }
    if (const auto flight = FlyingCurrencyService::Instance()) flight->CancelAnimations();
    StopAllRoutines();
    if (const auto fire = PreGameFirePitCharacterManager::Instance()) fire->SetEnable(false);
    // Undoes the Add of OnEnterInternal; if it stayed, a press after the next entry could call
    // PlayGame twice.
    _home->OnPlayButtonPressed.Remove(this, &MainMenu::PlayGame);
}

}  // namespace ombrik
