/*
 * Shows one boss and starts the fight against him. SetDisplay stores the mission, follows its
 * timer and refreshes the page; Refresh derives one state from the mission, and the panels and
 * buttons follow from that state. A fight starts in one of two ways: directly if it costs no
 * tickets, or through the purchase button and a popup if it does. Both end in PlayTransition,
 * which covers the screen, starts the run and undoes the start if it fails.
 */
#include "lobby/bosses/BossBattleDisplayController.h"

#include "battlefield/units/UnitFigure.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/DefaultSceneTransition.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "lobby/MainMenuService.h"
#include "lobby/bosses/BossBattleCanvasController.h"
#include "lobby/bosses/BossHardModeSkullContainer.h"
#include "lobby/bosses/BossMissionPanel.h"
#include "lobby/bosses/BossModeSpeechBubble.h"
#include "lobby/bosses/BossPreGameEnvironmentUpdater.h"
#include "lobby/chests/PowerPanelView.h"
#include "lobby/notices/ResumeQuestion.h"
#include "modes/boss/BossChestMenuRewardView.h"
#include "modes/boss/BossMode.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/boss/BossTicketViews.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerExtension.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "run/flow/RunRecorder.h"
#include "run/generation/ChapterSettings.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(BossDisplayDeckButton)
DESCRIBE(BossBattleDisplayController, _displayText, _lockedInfoText, _timerDisplay, _figure, _smallSprite,
         _displayBackground, _rewardView, _missionPanel, _chestTrack, _powerPanelView, _speechBubble,
         _hardMode, _comingSoonRoot, _topCurrencySection, _lockedButton, _deckButton, _playButton,
         _purchaseButton, _canvasGroup, _lockedPlaySource, _bossPreGameEnvironmentUpdater)

namespace {

BossModeProgressionSubService& Progression() { return GetBossModeService()->ProgressionSubService(); }
bool HasTickets() { return GetBossModeService()->AB_BossTicketSystemActivated(); }
Ref<MainMenuService> Lobby() { return BaseGameContext::Get<MainMenuService>(); }

constexpr Color Silhouette{0.09f, 0.06f, 0.2f, 1};

}  // namespace

// Pieces

void BossDisplayDeckButton::CloseCallback() {
    DeckPopupButton::CloseCallback();
    // The canvas keeps its index, so the player comes back to the same boss without another
    // SetBossMission.
    GetMainMenuScreen()->ScreenSystem()->Open<BossBattleCanvasController>();
}

// What is shown

void BossBattleDisplayController::OnCreated() {
    // The purchase button gets this handler besides the payment callback from RefreshPlayButtons.
    // Here it only leads to an incomplete deck or gives the refusal; with tickets, the start
    // itself comes from OnPlayPressedTicketMode.
    for (const auto& button : {_playButton, _lockedButton, _purchaseButton->Button()})
        button->Clicked.Add(this, &BossBattleDisplayController::OnPlayPressedTimerMode);
}

void BossBattleDisplayController::SetDisplay(const Ref<BossMissionSO>& mission) {
    _bossMission = mission;
    FollowTimer();
    Refresh();
    BossLevelChanged.Raise(mission);
}

// If fights cost no tickets, a beaten boss is locked for a while.
void BossBattleDisplayController::FollowTimer() {
    // Drops the connections to the timer of the boss shown before, which would otherwise go on
    // writing its time into this page.
    _lockUpdate = {}, _lockEnd = {};
    const auto timer = HasTickets() || _bossMission->IsForeshadowed
                           ? nullptr
                           : Timer::TryGet(_bossMission->ChapterSettings->ID);
    if (!timer) return;
    const auto show = [this](Timer& running) {
        _timerDisplay->SetText(
            TimerExtension::GetConciseDisplayString(running, Timer::Display::Short, 2, 80));
    };
    // Fills the text at once, so that it doesn't show an old time until the timer's first update.
    show(*timer);
    _lockUpdate = timer->OnUpdate.Add(show);
    _lockEnd = timer->OnComplete.Add([this](Timer&) {
        Refresh();
        BossLevelChanged.Raise(_bossMission);
    });
}

ScreenUIState BossBattleDisplayController::ComputeState() const {
    const auto& mission = *_bossMission;
    // The first match wins, so the order matters. A foreshadowed boss is reported as such even if
    // he is locked too, and a boss at his maximum level stays Maxed even if a timer for his
    // chapter still runs.
    if (mission.IsForeshadowed) return ScreenUIState::Foreshadowed;
    if (Progression().IsLock(mission)) return ScreenUIState::Locked;
    if (Progression().IsMaxLevel(mission)) return ScreenUIState::Maxed;
    const bool rests = !HasTickets() && Timer::TryGet(mission.ChapterSettings->ID);
    return rests ? ScreenUIState::LockedTimer : ScreenUIState::Unlocked;
}

void BossBattleDisplayController::Refresh() {
    const auto& mission = *_bossMission;
    // Stored before anything else is refreshed, because RefreshMissionPanel and RefreshPlayButtons
    // read the member.
    const auto state = _screenUIState = ComputeState();
    const bool isComing = state == ScreenUIState::Foreshadowed;
    _displayText->SetText(isComing ? "???" : mission.GetLocalizedDisplayName());
    _figure->Show(mission.Troop);
    _figure->SetColor(isComing ? Silhouette : Color());
    _smallSprite->SetSprite(mission.SmallTroopDisplaySprite);
    _displayBackground->SetSprite(mission.BackgroundDisplaySprite);
    _displayBackground->OwnMaterial()->Properties.SetFloat("_OffsetUvY", mission.BackgroundOffsetY);
    _timerDisplay->Owner()->SetActive(state == ScreenUIState::LockedTimer);
    _rewardView->Owner()->SetActive(state == ScreenUIState::LockedTimer || state == ScreenUIState::Unlocked);
    _rewardView->SetRewards(Progression().GetRewards(mission, true));
    _rewardView->Initialize();
    RefreshMissionPanel();
    _powerPanelView->Refresh(GetBossModeService()->GetRequiredPlayerPower(mission), state);
    _speechBubble->Refresh(mission, state);
    _comingSoonRoot->SetActive(isComing);
    const std::string info = state == ScreenUIState::Maxed                ? "l_boss_beaten"
                             : isComing || state == ScreenUIState::Locked ? mission.LockInfoTextLocKey
                                                                          : "";
    // An empty key hides the text and is not translated.
    _lockedInfoText->Owner()->SetActive(!info.empty());
    if (!info.empty()) _lockedInfoText->SetText(Localization::GetTranslation(info));
    _hardMode->Owner()->SetActive(!isComing);
    if (!isComing) _hardMode->Initialize(mission);
    _topCurrencySection->SetActive(HasTickets());
    _deckButton->SetActive(state == ScreenUIState::Unlocked);
    RefreshPlayButtons();
}

// The ribbon above the track shows the boss's name, so the track can show the level.
void BossBattleDisplayController::RefreshMissionPanel() const {
    const auto& mission = *_bossMission;
    // The level counts from zero and may be negative, which is shown as question marks. Level 2
    // with a count of 5 puts 3 and 5 into the text.
    const int level = Progression().GetCurrentLevel(mission);
    const int count = Progression().GetBossInfo(mission).NbLevelsPerHardcoreMode;
    const std::string progress =
        level < 0 ? "??" : Format(Localization::GetTranslation("l_mission"), level + 1, count);
    const bool isShown = _screenUIState != ScreenUIState::Foreshadowed;
    const bool hasTrack = GetBossModeService()->AB_BossUIActivated();
    // One flag chooses between the track and the plain panel, so the two are never visible
    // together. The plain panel is refreshed for a foreshadowed boss as well, as it hides its own
    // content.
    _chestTrack->Owner()->SetActive(hasTrack && isShown);
    _missionPanel->Owner()->SetActive(!hasTrack);
    if (!hasTrack)
        return _missionPanel->RefreshPanel(isShown, progress, level, count,
                                           _screenUIState == ScreenUIState::Maxed);
    // A negative value is no game state, so it has to be excluded before the comparison: it
    // differs from FailGame too and would otherwise count as a fight that wasn't lost.
    const int last = GetData<GameVariables>()->LastBossCombatState;
    if (isShown)
        _chestTrack->RefreshPanel(true, _screenUIState, level, count, progress,
                                  Progression().GetAllRewardsListForCurrentHardModeLevel(mission),
                                  last >= 0 && last != static_cast<int>(GameState::FailGame));
}

void BossBattleDisplayController::RefreshPlayButtons() {
    const bool isOpen = _screenUIState == ScreenUIState::Unlocked;
    // At most one of the three buttons is visible. An unlocked boss has the play or the purchase
    // button, depending on tickets, a maxed boss has none, and the other states have the locked
    // button.
    _lockedButton->Owner()->SetActive(!isOpen && _screenUIState != ScreenUIState::Maxed);
    _playButton->Owner()->SetActive(isOpen && !HasTickets());
    _purchaseButton->Owner()->SetActive(isOpen && HasTickets());
    // Set up on each refresh, since the cost belongs to the boss that is shown now.
    _purchaseButton->Initialize(
        std::make_shared<CurrencyTransaction>(
            GetWallet()->Get(ItemNames::BossModeTicket),
            GetBossModeService()->TicketSubService().GetBossLevelCost(*_bossMission)),
        [this](bool paid) { OnPlayPressedTicketMode(paid); }, TransactionLocation::BossMode);
    // Keeps tickets from being spent while the deck is incomplete or the question about an earlier
    // run is open.
    _purchaseButton->ForceBlockPurchase(Lobby()->HasIncompletedDeck() || ResumeQuestion::IsOpen());
}

// Into the fight

void BossBattleDisplayController::OnPlayPressedTimerMode() {
    // Ignores a press before SetDisplay has provided a boss.
    if (!_bossMission) return;
    if (ResumeQuestion::IsOpen() && !HasTickets()) return _onBossBattleStartedCallback();  // asks first
    // The callback brings back the tabs, which the boss canvas faded out when it opened.
    const bool leadsToDeck = Lobby()->TryOpenIncompleteDeckPopup(
        GetMainMenuScreen(), [] { GetMainMenuScreen()->TabsController()->FadeIn(true); });
    // An unlocked boss with an incomplete deck doesn't return here but gets the refusal below,
    // like a locked one.
    if (!leadsToDeck && _screenUIState == ScreenUIState::Unlocked) {
        if (!HasTickets()) PlayTransition(this).Forget();
        return;
    }
    PlayButtonPressed.Raise(false);
    _lockedPlaySource->Play();
}

// Blocks the button, so that the player can't pay a second time before the run begins.
void BossBattleDisplayController::OnPlayPressedTicketMode(bool paid) {
    if (!paid && ResumeQuestion::IsOpen()) return _onBossBattleStartedCallback();  // asks first
    // Silent here, because the same press also reaches OnPlayPressedTimerMode, which opens the
    // popup for the deck.
    if (Lobby()->HasIncompletedDeck()) return;
    if (!paid) {
        Popup::New<OutOfBossTicketsPopup>().SetBackdrop(BackdropUsage::TriggerEvent);
        return;
    }
    const int cost = GetBossModeService()->TicketSubService().GetBossLevelCost(*_bossMission);
    // The run is announced with its cost before the transition, so that GiveBack in PlayTransition
    // has something to undo if the run doesn't start.
    RunRecorder::Announce(GameplayMode::Boss, _bossMission->LevelID,
                          Progression().GetLevelEquivalent(*_bossMission),
                          Progression().GetBossLevel(*_bossMission).NumberOfFights, cost);
    _canvasGroup->SetInteractable(false);
    Popup::New<TicketPlayTransitionPopup>()
        .OnOpen(
            [cost](TicketPlayTransitionPopup& popup) { popup.Initialize(cost, ItemNames::BossModeTicket); })
        .OnEnd([self = Ref(this)] {
            // The page may be gone by the time the popup ends.
            if (self) PlayTransition(self).Forget();
        });
}

// Static, with the reference passed by value: the coroutine keeps its own copy across each wait
// and can test whether the page still exists. A member coroutine would hold only a bare pointer to
// it.
Task<> BossBattleDisplayController::PlayTransition(Ref<BossBattleDisplayController> self) {
    self->PlayButtonPressed.Raise(true);
    self->_canvasGroup->SetInteractable(false);
    DefaultSceneTransition cover;
    co_await cover.EnterAsync();
    co_await tasks::DelayRealtime(1.5);
    // Other progress may be loaded meanwhile. Then the lobby begins anew, and gives the tickets back.
    const bool isLeaving = NakamaManager::ReloadingGame();
    // If the start fails, the mode goes back to the default and the announced run is given back.
    if (self && !isLeaving && !Guarded("the start of a boss run", [&] { self->StartMission(); })) {
        BaseGameContext::Get<GameplayService>()->SetModeAsync(GameplayMode::Default);
        RunRecorder::GiveBack();
    }
    // Reached after a start, a failed start and a reload alike, so the cover doesn't stay on the
    // screen.
    co_await cover.ExitAsync();
    if (!isLeaving) co_return;
    // Ends in one of two ways. Either the page is destroyed, and there is nothing left to restore,
    // or the reload is over while the page still stands.
    co_await tasks::Until([self] { return !self || !NakamaManager::ReloadingGame(); });
    if (!self) co_return;
    self->_canvasGroup->SetInteractable(true);  // the player stays after all: his login has failed
    RunRecorder::GiveBack();
}

void BossBattleDisplayController::StartMission() {
    // Lifted first, so that the page can be used again if a later step fails.
    _canvasGroup->SetInteractable(true);
    _bossPreGameEnvironmentUpdater->OnBossCanvasClosed();
    // The choice of bosses reads this ID to mark the boss who was played last.
    GetData<BossSave>()->SetLastPlayedBoss(_bossMission->LevelID);
    const BossModeArgs args(_bossMission);
    BaseGameContext::Get<GameplayService>()->SetModeAsync(GameplayMode::Boss, &args);
    if (_onBossBattleStartedCallback) _onBossBattleStartedCallback();
}

}  // namespace ombrik
