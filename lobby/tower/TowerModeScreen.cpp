/*
 * Runs the tower's page from its opening to the start of a run. OnOpen connects the handlers and
 * calls Initialize, which runs again at each change of the event's status and either fills the
 * page or leaves it. A paid press on the play button sets _isStarting, and then a transition
 * popup, a cover and StartMission follow in turn. While that flag is set, CloseScreen does nothing
 * and OnClose leaves the mode alone, so a start that fails has to go through GiveUpStart.
 */
#include "lobby/tower/TowerModeScreen.h"

#include <algorithm>

#include "battlefield/units/UnitFigure.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/popups/PopupSequenceItem.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/sequences/SequenceService.h"
#include "framework/views/DefaultSceneTransition.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/views/CurrencyViews.h"
#include "lobby/MainMenuService.h"
#include "lobby/PreGameFirePitCharacterManager.h"
#include "lobby/chests/ChestView.h"
#include "lobby/chests/PowerPanelView.h"
#include "lobby/notices/IncompleteDeckPopup.h"
#include "lobby/notices/ResumeQuestion.h"
#include "lobby/tower/TowerDeckButton.h"
#include "lobby/tower/TowerModeProgressionPanel.h"
#include "lobby/tower/TowerPicture.h"
#include "lobby/tower/TowerPopups.h"
#include "modes/tower/FactionPanel.h"
#include "modes/tower/TowerFightModeModule.h"
#include "modes/tower/TowerMode.h"
#include "modes/tower/TowerModeInstance.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/battlepass/views/BattlePassRewardPopup.h"
#include "run/flow/RunRecorder.h"
#include "run/generation/TroopSetSO.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(TowerModeScreen, _playButton, _backButton, _fundButton, _fundNotificationPill, _ticketTimerView,
         _wallet, _towerDeckButton, _scrollableChestMissionPanel, _enemies, _powerPanelView,
         _towerModeProgressionPanel, _factionPanel, _picture)

namespace {

// Null for a player who has no pass, so each use tests it.
Ref<ABattlePass> TowerPass() { return GetBattlePassService()->Get(BattlePassService::TOWER_BP_ID); }

// Gives the tickets of the first visit.
class InitialTicketAmountSequenceItem : public SequenceItem {
public:
    InitialTicketAmountSequenceItem(std::string name, Ref<TicketSubServiceBase> ticketSubService,
                                    Vec2 position)
        : SequenceItem(std::move(name)),
          _ticketSubService(std::move(ticketSubService)),
          _position(position) {}

    Task<> StartAsync() override {
        // No tickets are given while the game is being reloaded. The item completes at once in
        // either case, so the sequence isn't held up.
        if (_ticketSubService && !NakamaManager::ReloadingGame())
            _ticketSubService->SetInitialAmountOfTicket(_position, false);
        return Task<>::Completed();
    }

private:
    Ref<TicketSubServiceBase> _ticketSubService;
    Vec2 _position;
};

// A phone that has slept for days on this page may wake up in the next event.
bool IsEventOver() {
    // The cast gives null for any other mode, and then the answer is false.
    const auto mode = std::dynamic_pointer_cast<TowerMode>(CurrentMode());
    return mode && mode->IsEventOver();
}

}  // namespace

void TowerModeScreen::OnOpen() {
    // A run that began from here left the flag set. Without the reset, neither the back button nor
    // the play button would react.
    _isStarting = false;
    auto& handle = GetTowerModeService()->TowerModeInstanceHandle();
    _connections.emplace_back(_backButton->Clicked.Add(this, &TowerModeScreen::CloseScreen));
    _connections.emplace_back(_fundButton->Clicked.Add(this, &TowerModeScreen::OpenTowerModeBattlePass));
    _connections.emplace_back(handle.Changed.Add(this, &TowerModeScreen::Initialize));
    if (const auto pass = TowerPass())
        _connections.emplace_back(pass->OnRewardsClaimed.Add(this, &TowerModeScreen::OnRewardsClaimed));
    // The connections only report later changes, so the present status is passed by hand.
    Initialize(handle.Status());
}

// Sets the campaign as the mode again, unless a run of the tower begins.
void TowerModeScreen::OnClose() {
    _connections.clear();
    _picture->KillAnim();
    PreGameFirePitCharacterManager::ShowEnvironment(true);
    // StartMission closes the page with the flag still set, which keeps the tower as the mode for
    // the run.
    if (!_isStarting) BaseGameContext::Get<GameplayService>()->SetModeAsync(GameplayMode::Default);
    if (const auto menu = GetMainMenuScreen()) menu->TabsController()->FadeIn(true);
}

void TowerModeScreen::Update() {
    // Asked in each frame, but not during a start, for which StartMission makes the same check
    // itself.
    if (!_isStarting && IsEventOver()) CloseScreen();
}

void TowerModeScreen::CloseScreen() {
    // Covers the back button and a change of status alike: once the run is paid, neither may pull
    // the page away.
    if (_isStarting) return;
    GetGearService()->Deckbuilding().ChangeDeck(0);
    if (const auto menu = GetMainMenuScreen()) menu->SimulateClickOnTab(TabId::Root, true);
}

void TowerModeScreen::Initialize(FeatureStatus status) {
    // Must come first, since SetActiveUI uses the event's instance without testing it.
    if (status != FeatureStatus::Active || !GetTowerModeService()->IsActive()) return CloseScreen();
    _picture->ResetAnim();
    // Goes before UpdateFundPill, which looks at the chests that ShowTrack fills in here.
    SetActiveUI();
    InitializePlayButton();
    UpdateFundPill();
    GetMainMenuScreen()->TabsController()->FadeOut(true);
    PreGameFirePitCharacterManager::ShowEnvironment(false);
}

void TowerModeScreen::SetActiveUI() {
    const auto tower = GetTowerModeService();
    const auto tickets = tower->TicketSubService();
    _ticketTimerView->Initialize(tickets);
    const auto modes = BaseGameContext::Get<GameplayService>();
    // Set before the fight module is read from the current mode further down.
    modes->SetModeAsync(tower->TowerModeInstanceHandle().Instance()->GetMode());
    _towerModeProgressionPanel->Refresh();
    _factionPanel->Refresh(tower->GetCurrentChapterData().FactionStatsModifiers);
    if (tower->IsFinish()) _factionPanel->SetVisible(false);  // it would hang over the treasure
    // At the first visit they come after the explanation, or else they would fly across it.
    if (tower->Save().IsFirstOpening) tickets->SetInitialAmountOfTicket(Vec2::Of(Owner()->Position()), false);

    // Null if the mode has no such module or one of another kind; the panel then shows a required
    // power of 0.
    const auto fights = dynamic_cast<const TowerFightModeModule*>(
        modes->GetCurrentMode()->TryGetModuleOfType<IFightModeModule>().Get());
    const bool hasFloors = fights && !fights->BalancingValuesPerFloor().empty();
    // Only the first of the coming floors counts for the required power.
    _powerPanelView->Refresh(hasFloors ? fights->BalancingValuesPerFloor().front().FloorRequiredPower : 0,
                             tower->IsFinish() ? ScreenUIState::Maxed : ScreenUIState::Unlocked);
    FillEnemies();
    ShowTrack();
    // Must stay behind the check of IsFirstOpening above, because it sets that flag. If it ran
    // earlier, the first visit would get its tickets before the explanation.
    Introduce();
}

namespace {

// What each checkpoint gives this player. Minors have no pass.
std::vector<std::vector<IReward>> ChestsOf(const Ref<ABattlePass>& pass) {
    std::vector<std::vector<IReward>> chests;
    if (!pass) {
        for (const auto& rewards : GetTowerModeService()->GetAllRewardsInCheckpoints())
            chests.emplace_back(rewards.begin(), rewards.end());
        return chests;
    }
    // Goes by the tiers of the pass and gathers what the available tracks offer at each. A tier
    // without rewards still adds an entry, so that the position in the list remains that of the
    // tier.
    for (std::size_t tier = 0; tier < pass->Config().Tiers.size(); ++tier) {
        std::vector<PendingReward> rewards;
        for (const auto& track : pass->Config().Tracks) {
            // Tracks may differ in length: one with 3 entries is skipped from tier 3 on, while a
            // longer one still counts.
            if (!pass->IsAvailable(track) || tier >= track.TrackRewards.size()) continue;
            const auto more = ABattlePass::RewardsOf(track, static_cast<int>(tier));
            rewards.insert(rewards.end(), more.begin(), more.end());
        }
        // Joins the rewards of several tracks, since they share one chest.
        const auto merged = Merge(rewards);
        chests.emplace_back(merged.begin(), merged.end());
    }
    return chests;
}

}  // namespace

// Shows the chests of the tower's pass, one for each checkpoint. Those of won checkpoints are open.
void TowerModeScreen::ShowTrack() {
    const auto tower = GetTowerModeService();
    const auto chests = ChestsOf(TowerPass());
    _scrollableChestMissionPanel->Owner()->SetActive(!chests.empty());
    if (!chests.empty()) {
        // The raw index is raised by one before it is passed on: 2 becomes 3.
        _scrollableChestMissionPanel->RefreshPanel(
            true, tower->IsFinish() ? ScreenUIState::Maxed : ScreenUIState::Unlocked,
            tower->GetCheckpointRawIndex(tower->Save().CurrentFloor) + 1, static_cast<int>(chests.size()), "",
            chests, true);
    }
    if (!tower->IsFinish()) return;
    auto& save = tower->Save();
    // The long scroll to the treasure happens once; later calls set its final state directly.
    if (save.RewardsGranted) return _picture->SetAsSky();
    save.RewardsGranted = true;
    // Saved before the scroll begins, so that a game closed halfway doesn't repeat it. Rewards
    // that weren't claimed by then still light the pill, because that asks the pass itself.
    save.Save();
    _picture->ScrollSkyPart([this] { TryClaim(); });
}

// Tells whether there was something to claim. Without a pass the answer is false.
bool TowerModeScreen::TryClaim() {
    const auto pass = TowerPass();
    if (!pass || !pass->HasUnclaimedRewards()) return false;
    BattlePassRewardPopup::ClaimAndShow(pass);
    UpdateFundPill();
    return true;
}

// Hidden for minors.
void TowerModeScreen::UpdateFundPill() {
    const auto pass = TowerPass();
    _fundButton->Owner()->SetActive(bool(pass));
    const bool isWaiting = pass && pass->HasUnclaimedRewards();
    _fundNotificationPill->SetActive(isWaiting);
    // A claim takes everything, so only the latest of the open chests calls for it.
    Ref<SceneObject> latest;
    // Every mark is switched off first, and a later chest replaces an earlier one as the latest.
    // If the first 3 of 5 chests have an active parent, only the third can get the mark, and only
    // while rewards are waiting.
    for (const auto& chest :
         _scrollableChestMissionPanel->Owner()->GetComponentsInChildren<TowerChestView>()) {
        chest->Claimable()->SetActive(false);
        chest->ShowWhetherClaimed();
        if (chest->Claimable()->Parent()->IsActive()) latest = chest->Claimable();
    }
    if (latest) latest->SetActive(isWaiting);
}

void TowerModeScreen::OpenTowerModeBattlePass() {
    const auto pass = TowerPass();
    // This connection isn't kept in _connections, so OnClose doesn't drop it. OnPassClosed
    // therefore tests whether the page is still active.
    if (const auto popup = pass ? pass->OpenHubPopup() : nullptr)
        popup->Closed.Add(this, &TowerModeScreen::OnPassClosed);
}

// The paid track may have been bought there. If the event has ended meanwhile, so has the page.
void TowerModeScreen::OnPassClosed() {
    if (!IsActiveAndEnabled()) return;
    ShowTrack();
    UpdateFundPill();
}

// A claim while the window of rewards is open means that the player has bought the paid track there.
void TowerModeScreen::OnRewardsClaimed() {
    // Other claims need no redrawing from here; TryClaim, for one, updates the pill itself.
    if (Popup::TryGetActive<TowerChestRewardPopup>()) OnPassClosed();
}

void TowerModeScreen::FillEnemies() {
    const auto tower = GetTowerModeService();
    std::vector<Ref<ScriptableTroop>> troops;
    for (const int floor : tower->GetNextFloorIndexes()) {
        for (const auto& spawn :
             tower->GetTroopSetSo(tower->GetFloorData(floor).TroopSetIndex)->EnemySpawns) {
            // Each troop is listed once, in the order in which the floors first bring it.
            if (std::ranges::find(troops, spawn.Enemy) == troops.end()) troops.push_back(spawn.Enemy);
        }
    }
    // Fills the places from the end of the list, so the troops found last come first. With troops
    // A, B, C, D and 3 places, they show D, C, B; with only A and B, they show B, A and the third
    // is hidden.
    for (std::size_t i = 0; i < _enemies.size(); ++i) {
        const bool isThere = i < troops.size();
        _enemies[i]->Owner()->SetActive(isThere);
        if (isThere) _enemies[i]->Show(troops[troops.size() - 1 - i]);
    }
}

void TowerModeScreen::Introduce() {
    const auto tower = GetTowerModeService();
    // Despite its name, the flag is true once the introduction has run. The exchange returns the
    // old value, so only the first call gets past this line.
    if (std::exchange(tower->Save().IsFirstOpening, true)) return;
    // The order matters: the popup explains the tower, and the tickets follow it.
    Run(std::make_shared<SequenceRunner>(
        std::vector<std::shared_ptr<SequenceItem>>{
            std::make_shared<PopupSequenceItem<TowerInfoPopup>>("Tower Info Popup"),
            std::make_shared<InitialTicketAmountSequenceItem>("Initial Ticket", tower->TicketSubService(),
                                                              Vec2::Of(Owner()->Position()))},
        "Tower mode ui sequence"));
}

// Playing

// The run can't be paid while the player's deck isn't complete.
void TowerModeScreen::InitializePlayButton() {
    const auto tower = GetTowerModeService();
    const auto ticket = GetWallet()->Get(ItemNames::TowerModeTicket);
    // Done before HasIncompletedDeck is asked below.
    GetGearService()->Deckbuilding().ChangeDeck(0);
    _playButton->Owner()->SetActive(!tower->IsFinish());
    _wallet->SetActive(!tower->IsFinish());
    // The callback comes with false if nothing was paid, and OnPlayPressedTicketMode then finds
    // out why.
    _playButton->Initialize(
        std::make_shared<CurrencyTransaction>(ticket, tower->TicketSubService()->GetTicketCost()),
        [self = Ref(this)](bool paid) {
            if (self) self->OnPlayPressedTicketMode(paid);
        });
    _playButton->ForceBlockPurchase(BaseGameContext::Get<MainMenuService>()->HasIncompletedDeck() ||
                                    ResumeQuestion::IsOpen());
}

void TowerModeScreen::OnPlayPressedTicketMode(bool success) {
    if (_isStarting) return;  // a press by a second finger
    // The reasons are tested in order of precedence: an open question about resuming a run, then
    // an incomplete deck. These are the two that block the purchase in InitializePlayButton; what
    // remains is a lack of tickets.
    if (!success) {
        if (ResumeQuestion::IsOpen()) return _onTowerBattleStartedCallback();  // asks first
        if (BaseGameContext::Get<MainMenuService>()->HasIncompletedDeck()) return OpenIncompleteDeck();
        Popup::New<OutOfTowerTicketPopup>().SetBackdrop(BackdropUsage::TriggerEvent);
        return;
    }
    // Set as soon as the run is paid, so that nothing closes the page or starts a second run
    // during the transition.
    _isStarting = true;
    const auto mode = CurrentMode();
    // Announces the run with its cost before the transition. GiveBack in GiveUpStart is the
    // counterpart if no run comes of it.
    RunRecorder::Announce(GameplayMode::Tower, mode->GetMission(), mode->GetProgressionLevel(),
                          mode->GetNumberOfWave(),
                          GetTowerModeService()->TicketSubService()->GetTicketCost());
    _playButton->ForceBlockPurchase(true);
    Popup::New<TicketPlayTransitionPopup>()
        .OnOpen([](TicketPlayTransitionPopup& popup) {
            popup.Initialize(GetTowerModeService()->TicketSubService()->GetTicketCost(),
                             ItemNames::TowerModeTicket);
        })
        .OnEnd([self = Ref(this)] { StartTowerModeAsync(self).Forget(); })
        .SetBackdrop(BackdropUsage::BlockRaycast);
}

void TowerModeScreen::OpenIncompleteDeck() {
    Popup::New<IncompleteDeckPopup>()
        .OnEnd([self = Ref(this)] {
            // The player may have left the page while the popup was open, and then the deck isn't
            // opened.
            if (self && self->IsActiveAndEnabled()) self->_towerDeckButton->SimulateClick();
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

// Static, with a reference of its own, because the page may disappear during any of the waits. It
// is tested again after them.
Task<> TowerModeScreen::StartTowerModeAsync(Ref<TowerModeScreen> self) {
    DefaultSceneTransition cover;
    co_await cover.EnterAsync();
    // Not while other progress is being loaded: the lobby gives the tickets back then.
    const bool isLeaving = NakamaManager::ReloadingGame();
    // The value of isLeaving was taken once, under the cover, so a reload that ends during the
    // next waits doesn't change which path is followed.
    if (self && self->IsActiveAndEnabled() && !isLeaving) self->StartMission();
    co_await tasks::NextFrame();
    co_await cover.ExitAsync();
    if (!isLeaving) co_return;
    // Also ends if the page is gone, or else this could wait for nobody.
    co_await tasks::Until([self] { return !self || !NakamaManager::ReloadingGame(); });
    if (self) self->GiveUpStart();  // the player stays after all: his login has failed
}

// If the event has ended meanwhile, no run begins, and its tickets come back.
void TowerModeScreen::StartMission() {
    // Remains false if the event is over, and is false too if the guarded callback reports no
    // success. Both cases end in GiveUpStart.
    bool hasStarted = false;
    if (!IsEventOver()) {
        GetMainMenuScreen()->ScreenSystem()->CloseCurrentScreen();
        hasStarted = Guarded("the start of a tower run", _onTowerBattleStartedCallback);
    }
    if (!hasStarted) GiveUpStart();
}

void TowerModeScreen::GiveUpStart() {
    RunRecorder::GiveBack();
    // Must be cleared before CloseScreen, which would otherwise return without doing anything.
    _isStarting = false;
    CloseScreen();
}

Tween TowerModeScreen::ScrollEverything(std::function<void()> onComplete) {
    return _picture->ScrollEverything(std::move(onComplete));
}

}  // namespace ombrik
