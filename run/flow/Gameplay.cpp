/*
 * Leads a run from entering the battle scene to its end. Entering connects the services, takes up
 * an interrupted run if there is one, and turns each fight into a wave with its steps before and
 * after. RunLoopAsync plays the waves and hands the outcome to WinFight or LoseFight, and a revive
 * starts the loop again at the current fight. The mode's modules decide about health, waves,
 * rewards and the popups at the end. Since shared services hold part of the state, leaving has to
 * take back what entering has set there.
 */
#include "run/flow/Gameplay.h"

#include "battlefield/projectiles/ProjectileService.h"
#include "battlefield/stage/AllyManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/structures/EnemyMiniBossController.h"
#include "battlefield/structures/MiniBossSpottedCanvasController.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopController.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/input/GearInputController.h"
#include "commerce/ads/RvPlacementService.h"
#include "common/config/ABTestingHeroBuildingConfig.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/UIManager.h"
#include "framework/tabs/TabsController.h"
#include "framework/views/DefaultSceneTransition.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/config/RunSettings.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSystem.h"
#include "lobby/boosts/TimedGlobalGameplayBoostService.h"
#include "modes/modules/HealthModules.h"
#include "persistence/PlayerLevel.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "progression/chests/ChipDropService.h"
#include "progression/chests/DailyChestService.h"
#include "run/WorldSettingsManager.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/EnemyManager.h"
#include "run/flow/FightWave.h"
#include "run/flow/InterruptedRun.h"
#include "run/flow/RunFacts.h"
#include "run/flow/RunRecorder.h"
#include "run/flow/SlowMotion.h"
#include "run/flow/StructureSpawnWaveHook.h"
#include "run/flow/WaveHooks.h"
#include "run/flow/WaveService.h"
#include "run/generation/FightDetail.h"
#include "run/generation/FightRules.h"
#include "run/generation/FtueLevelSetupService.h"
#include "run/hud/ChipDropFtuePopup.h"
#include "run/hud/GearInfoPopup.h"
#include "run/hud/MiniBossCanvasController.h"
#include "run/rules/GameplayService.h"
#include "run/shop/PurchaseShopController.h"
#include "run/shop/VideoGearOffers.h"
#include "run/shop/offers/PlayerLoadoutService.h"
#include "run/towers/HeroBuildingWaves.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

namespace {

// Waits until the trophy of a beaten mini-boss is claimed. One who has walked into the castle leaves none.
class TrophyWaveHook : public WaitPopupCloseWaveHook<MiniBossCanvasController> {
public:
    // The flag is read when the step is played, not when it is registered, as all waves are built
    // before the first fight begins.
    Task<> Execute(CancellationToken run, bool isRevive) override {
        if (!EnemyMiniBossController::MiniBossDefeatedThisWave) return Task<>::Completed();
        return WaitPopupCloseWaveHook::Execute(std::move(run), isRevive);
    }
};

}  // namespace

DESCRIBE(Gameplay, _allyManager, _enemyManager, _premiumRevivePayout, _premiumReviveGear, _cameraTracking,
         _defaultShop, _premiumShop, _gameplayRoot, _gearInputController, _heroBuildingSettings)

Gameplay::Gameplay() = default;
Gameplay::~Gameplay() = default;

float Gameplay::GetFightProgress() const { return GameProgressManager::Instance()->GetFightProgress(); }

void Gameplay::MuteGearRotation(bool mute) {
    if (const auto board = GearGridController::Instance()) board->MuteGearRotation(mute);
}

// Entering

void Gameplay::OnEnterInternal() {
    _waveService = std::make_shared<WaveService>();
    // Has to be set before the calls below: the shop offers, the towers, the recorder and the
    // waves all ask the mode.
    _currentMode = CurrentMode();
    _hasQuit = false;
    // Whatever had paused the last run may have been destroyed with its scene, without ending the pause.
    if (const auto settings = WorldSettingsManager::Instance()) settings->EndPauses();
    ResetShopOffers();
    // This function and the one below stay in services that outlive the run, so OnExitInternal
    // sets both back to null.
    GetGameplayAnalyticsService()->Run = [] { return FactsOfRun(); };
    NakamaManager::Instance()->CanReload = [] { return false; };
    // Comes before BuildWaves, which chooses other waves and leaves out keeps if the enemy has a
    // tower.
    RaiseTowers();
    UIManager::Instance()->Open<GameplayScreen>();
    GameWorldStatsManager::Instance()->Init();
    GetNotificationService()->Subscribe(NotificationGameplay::GameQuit, this, &Gameplay::OnExitFight);
    _gearInputController->OnGearHeld.Add(this, &Gameplay::OnGearHeld);
    _gearInputController->OnGearReleased.Add(this, &Gameplay::OnGearReleased);
    _allyManager->OnCharacterSpawned.Add(&*GetTimedGlobalGameplayBoostService(),
                                         &TimedGlobalGameplayBoostService::Help);
    GameProgressManager::Instance()->OnStartGame();
    // Fills _interrupted, which decides below where the loop starts and what is restored.
    Record();
    if (_interrupted) {
        // The fights are restored before BuildWaves, because the kind of each wave and its steps
        // are derived from them.
        _interrupted->RestoreFights();
        for (const auto& shop : {_defaultShop, _premiumShop}) shop->Recall(_interrupted->Record().Shop);
    }
    BuildWaves();
    FollowChips();
    RunLoopAsync(_interrupted ? _interrupted->Record().FightIndex : 0, false).Forget();
    // Emptied only now, since VisitBefore needs it while the waves are built. If the record says
    // fight 4, the loop starts at 4 and the shop visit before that fight gets the interrupted run.
    // A later revive finds nothing left to restore.
    if (const auto run = std::exchange(_interrupted, nullptr)) run->RestoreState();
}

void Gameplay::Record() {
    // Stands before the early return, so an interrupted run is taken up even when no recorder is
    // made for the new one. Because of that return, _recorder may be null for a whole run, and its
    // users check it.
    _interrupted = InterruptedRun::TakeUp();
    if (PlayerLevel() == 0 && !GetData<GameVariables>()->FirstTutorial) return;
    _recorder = std::make_shared<RunRecorder>(_currentMode, _defaultShop, _premiumShop);
    _recorder->Begin(_interrupted ? &_interrupted->Record() : nullptr);
}

void Gameplay::Update() {
    if (_recorder) _recorder->Update();
}

void Gameplay::FollowChips() {
    if (_currentMode->Kind() == GameplayMode::Tower) return;
    const auto chips = BaseGameContext::Get<ChipDropService>();
    // Hands over a function instead of a number, so the service can ask for the index as it
    // changes.
    chips->OnGameplayStart([] { return GameProgressManager::Instance()->FightIndex(); });
    chips->OnFirstChip.Add(this, [] { ChipDropFtuePopup::Show(); });
}

// The towers replace the player's health and the enemies' gate. Modes that count hearts have none.
void Gameplay::RaiseTowers() {
    const auto health =
        _currentMode->TryGetModuleOfType<IPlayerHealthModeModule>().As<HeroBuildingHealthModeModule>();
    // In modes without this health module _towers stays empty. CreateWave and ChooseWave take an
    // empty _towers.Enemy as the sign for ordinary waves.
    if (!health) return;
    _towers.Spawn(*_heroBuildingSettings, _cameraTracking);
    health->InitializeTowerHP(_towers.Player,
                              GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->PlayerTowerBaseHP);
    GetSiegeTowerService()->StartAttempt(_towers.Player);
}

// The lobby opens where the run has begun. For another player it does so at home.
void Gameplay::ChooseNextPage() const {
    if (NakamaManager::ReloadingGame()) return;
    if (_currentMode->Kind() == GameplayMode::Boss) TabsController::SetDefaultTabOverride(TabId::Boss);
    if (_currentMode->Kind() == GameplayMode::Tower) TabsController::SetDefaultTabOverride(TabId::TowerMode);
}

// Shops remember some values for the length of a run.
void Gameplay::ResetShopOffers() const {
    _currentMode->GetAllGearsRVConfig().Reset();
    _currentMode->GetBestGeasRVConfig().Reset();
    GetPlayerLoadoutService()->ResetPaidSlotPool();
    if (!GetRemoteConfiguration<ABTestingInGameShopRevamp>()->EnableNewLoadoutLogic)
        GetPlayerLoadoutService()->ResetGearShopPool();
}

void Gameplay::OnExitInternal() {
    // Must come before _currentMode is reset, since it asks for the kind of the mode.
    ChooseNextPage();
    BaseGameContext::Get<ChipDropService>()->OnGameplayEnd();
    _recorder.reset();
    _waveService->Dispose();
    _waveService.reset();
    // An empty mode also tells WinFight, which may still be waiting, that the run is over.
    _currentMode.reset();
    _towers.Destroy();
    GetGameplayAnalyticsService()->Run = nullptr;
    NakamaManager::Instance()->CanReload = nullptr;
    GetNotificationService()->UnSubscribe(NotificationGameplay::GameQuit, this, &Gameplay::OnExitFight);
    // The controller may already be gone when the scene is being unloaded. Anything that must
    // happen on every exit belongs above this line.
    if (!_gearInputController) return;
    _gearInputController->OnGearHeld.Remove(this, &Gameplay::OnGearHeld);
    _gearInputController->OnGearReleased.Remove(this, &Gameplay::OnGearReleased);
}

// Ends the run when its scene is unloaded, but not when the game ends.
void Gameplay::OnDestroyed() {
    // Leaving uses both of these singletons, so it is left out when either no longer exists.
    if (IsActive() && BaseGameContext::Instance() && NakamaManager::Instance()) OnExit();
}

void Gameplay::BuildWaves() {
    const auto implementation = _currentMode->TryGetModuleOfType<IFightModeModule>()->GetWaveImplementation();
    const auto tutorial = BaseGameContext::Get<FtueLevelSetupService>();
    // Null unless the tutorial has a setup for this level. All waves of the run share the one
    // gate, which is why it is reset here and not for each wave.
    FtueWaveGate* gate =
        tutorial->TryGetActiveSetup(_currentMode->GetProgressionLevel()) ? &tutorial->WaveGate : nullptr;
    if (gate) gate->ResetForNewRun();
    for (const auto& fight : GameProgressManager::Instance()->AllFights())
        CreateWave(fight, *implementation, gate);
}

void Gameplay::CreateWave(const std::shared_ptr<FightDetail>& fight,
                          const IWaveImplementation& implementation, FtueWaveGate* gate) {
    // These look at the unit that the fight is set to spawn, before anything stands on the field.
    // A fight without a structure, or with one that has no unit, gives a null keep and so no
    // mini-boss.
    const auto unit = fight->HasStructure() ? fight->Structure->troopController : nullptr;
    const auto keep = unit ? unit->Owner()->GetComponent<EnemyStructureController>() : nullptr;
    const bool isMiniBoss = keep.As<EnemyMiniBossController>() != nullptr;
    const bool isBoss = fight->HasBoss();
    const bool isFirst = fight->FightIndex() == 0;
    // With 10 fights the last one has index 9.
    const bool isLast = fight->FightIndex() + 1 == GameProgressManager::Instance()->FightCount();
    const bool hasTowers = _towers.Enemy != nullptr;  // the enemy's tower replaces a keep
    // A boss gets his hook even where towers stand. Other structures get one only without towers.
    // In the remaining cases it is null, and null is also what is registered as the first step
    // below.
    const auto structure = isBoss || (fight->HasStructure() && !hasTowers)
                               ? implementation.GetStructureSpawnWaveHook(fight, _cameraTracking)
                               : nullptr;
    // The wave gets the same hook that is registered as its first step. By the time the wave asks
    // it for the structure, that step has been played.
    const auto wave = ChooseWave(fight, structure, isBoss, isLast);

    // Registers the steps in the order in which they are played. After a revive only those with `always` are repeated.
    const auto always = [&](auto step) { _waveService->RegisterPreWaveHook(wave, std::move(step), true); };
    const auto once = [&](auto step) { _waveService->RegisterPreWaveHook(wave, std::move(step), false); };
    // For a mini-boss in the fourth fight, without towers or a gate, the steps are structure,
    // transition, the popup that announces him, checkpoint, shop and perks. After a revive,
    // structure, checkpoint, shop and perks remain.
    always(structure);
    // Follows the structure's step, so the boss comes first and the enemy's tower is then switched
    // off.
    if (isBoss && hasTowers) always(std::make_shared<DeactivateEnemyTowerWaveHook>(_towers.Enemy));
    if (!isFirst) once(std::make_shared<TransitionWaveHook>(_cameraTracking, fight));
    if (!isFirst && gate) once(std::make_shared<FtueWaveGateHook>(*gate));
    if (isMiniBoss) once(std::make_shared<WaitPopupCloseWaveHook<MiniBossSpottedCanvasController>>());
    always(std::make_shared<CheckpointWaveHook>(fight));
    always(VisitBefore(*fight));
    always(implementation.GetPerkSelectionWaveHook(*fight));
    _waveService->RegisterWave(wave);
    // The last wave has to wait until its chest is claimed. Otherwise the run would end first, and a player
    // who leaves quickly would lose the chest's contents.
    if (isMiniBoss)
        _waveService->RegisterPostWaveHook(wave, std::make_shared<TrophyWaveHook>(), true);
    else if (isLast && structure && keep && keep->DropChest)
        _waveService->RegisterPostWaveHook(
            wave, std::make_shared<WaitPopupCloseWaveHook<MiniBossCanvasController>>(), true);
}

std::shared_ptr<IWave> Gameplay::ChooseWave(const std::shared_ptr<FightDetail>& fight,
                                            const std::shared_ptr<StructureSpawnWaveHook>& structure,
                                            bool isBoss, bool isLast) const {
    const WaveSetting setting{fight, _enemyManager, _allyManager, GameWorldStatsManager::Instance()};
    if (_towers.Enemy) {
        // Being last outweighs having a structure: a last fight with a structure gets Final, not
        // Checkpoint.
        const auto skin = isLast                  ? EnemyTowerWaveSkin::Final
                          : fight->HasStructure() ? EnemyTowerWaveSkin::Checkpoint
                                                  : EnemyTowerWaveSkin::Default;
        if (isBoss) return std::make_shared<HeroBuildingBossWave>(setting, structure, _towers, skin);
        return std::make_shared<HeroBuildingFightWave>(setting, _towers, skin);
    }
    // Asked before the structure, since a boss fight has a structure hook as well. In the other
    // order it would become a StructureWave, and a mini-boss would leave no head.
    if (isBoss) return std::make_shared<BossWave>(setting, structure);
    if (structure) return std::make_shared<StructureWave>(setting, structure);
    return std::make_shared<FightWave>(setting);
}

// A rule of the fight decides alone, and ForceBasicShop matters only without one. Otherwise a
// structure ahead means the premium shop.
Ref<PurchaseShopController> Gameplay::ShopBefore(const FightDetail& fight) const {
    if (const auto* rule = fight.TryGetExtraFightRule<FightShopComponent>())
        return rule->IsPremiumShop() ? _premiumShop : _defaultShop;
    return fight.HasStructure() && !fight.ForceBasicShop ? _premiumShop : _defaultShop;
}

std::shared_ptr<ShopWaveHook> Gameplay::VisitBefore(const FightDetail& fight) const {
    // True for one fight at most, the one at which the interrupted run had stopped. The shops
    // before the others open afresh.
    const bool goesOn = _interrupted && _interrupted->Record().FightIndex == fight.FightIndex();
    return std::make_shared<ShopWaveHook>(ShopBefore(fight), goesOn ? _interrupted : nullptr);
}

// The run

Task<> Gameplay::RunLoopAsync(int startWave, bool isRevive) {
    // Also runs after a revive, so the scene and the gears are shown again here.
    _gameplayRoot->SetActive(true);
    if (const auto board = GearGridController::Instance()) board->SetAllGearsVisible(true);
    try {
        // All fights were won, but the app ended before the victory.
        if (startWave >= _waveService->WaveCount()) co_await tasks::DelayRealtime(1);
        const auto outcome = co_await _waveService->RunWaveLoop(startWave, isRevive);
        MuteGearRotation(true);
        // A player who has quit was already counted by OnExitFight. Going on would count the run a
        // second time as won or lost.
        if (_hasQuit) co_return;
        GetNotificationService()->Notify(NotificationGameplay::GameEnded);
        if (outcome == CompletionStatus::FAIL) LoseFight();
        if (outcome == CompletionStatus::SUCCESS) co_await WinFight();
    } catch (const CancelledError&) {
        // The player has left the run.
    } catch (...) {
        // Any other failure ends the loop for good, so the player is taken to the menu and not
        // left in a scene where no wave follows.
        Log::Exception(std::current_exception(), "the run");
        ExitToMainMenu();
    }
}

// The experience of a season goes by the fights that were won, whatever part of its other rewards a mode gives for a defeat.
void Gameplay::GivePendingRewards(float fightPercent) {
    // The two rewards go by different measures. If a defeat passes 0.5 here while GetFightProgress
    // gives 0.6, the pending rewards follow 0.5 and the experience 0.6. After a victory the
    // experience gets 1. The state tells which it is, so WinGame or FailGame must be set before
    // this call.
    _currentMode->TryGetModuleOfType<IRewardModeModule>()->GivePendingRewards(fightPercent);
    const bool isWon = GameStateManager::Instance()->CurrentGameState() == GameState::WinGame;
    GetDataProvider()->Rewards().GrantBattlePassXP(*_waveService, isWon ? 1 : GetFightProgress());
}

// Saves all rewards before anything is shown. Then the last enemy falls in slow motion, and the troops celebrate.
Task<> Gameplay::WinFight() {
    _currentMode->SaveExitStateInfos(GameState::WinGame);
    GetSaveGameService()->TrackEndGame(true, true);
    _currentMode->OnWinFight();
    GameStateManager::Instance()->SetGameState(GameState::WinGame);
    GivePendingRewards(1);
    if (_recorder) _recorder->End();
    // Level and rewards are saved together.
    NakamaManager::Instance()->SavePendingData().Forget();
    GetGearService()->Deckbuilding().RefreshLockedSlots();
    BaseGameContext::Get<RvPlacementService>()->CurrentLevel = -1;
    // The scene may be unloaded during the waits below, and this object with it. The reference is
    // therefore checked after them before any member is used.
    const Ref<Gameplay> self(this);
    if (const double cheer = _allyManager->CheersFor(); cheer > 0) {
        constexpr double beforeTheyGo = 0.2;
        PlaySlowMotion(self);
        // Counted in real time, so the slow motion doesn't lengthen it. If the troops cheer for 3
        // seconds, the wait is 2.8, and the popup comes while they are still at it.
        co_await tasks::DelayRealtime(cheer - beforeTheyGo);
    }
    // The last blow may bring the player's first boss gem: he reads about it before he sees his victory.
    while (self && Popup::TryGetActive<ChipDropFtuePopup>()) co_await tasks::DelayRealtime(0.1);
    if (!self || !_currentMode) co_return;  // the player has left the run meanwhile
    _currentMode->TryGetModuleOfType<IEndGamePopupModeModule>()->OpenWin([] { ExitToMainMenu(); });
}

void Gameplay::LoseFight() {
    // It would hide the defeat, and a revive would take back what it gives.
    if (const auto chest = Popup::TryGetActive<MiniBossCanvasController>()) chest->OnClaimPressed();
    // Raised with each defeat, even one that is revived. NumFails goes up only in
    // LoseExitToMainMenu: losing, reviving and losing again counts twice here and once there.
    GameProgressManager::Instance()->IncrementFailCount();
    _currentMode->SaveExitStateInfos(GameState::FailGame);
    GetSaveGameService()->TrackEndGame(false, true);
    _currentMode->OnLoseFight();
    GameStateManager::Instance()->SetGameState(GameState::FailGame);
    GetNotificationService()->Notify(
        NotificationGameplay::GameLost,
        NotificationEventData().SetValue("isBossLevel", _currentMode->Kind() == GameplayMode::Boss));
    // Kept so that Revive can put back what was pending before the defeat paid out its share. It
    // has to come after the chest is claimed above and before GivePendingRewards.
    _rewardsBeforeLoss = GetItemService()->Reward().GetPendingRewards();
    GivePendingRewards(_currentMode->TryGetModuleOfType<IRewardModeModule>()->GetRewardProgress());
    if (_recorder) _recorder->End();
    const Ref<Gameplay> self(this);
    _currentMode->TryGetModuleOfType<IEndGamePopupModeModule>()->OpenLose(
        GetFightProgress(), [self] { self->LoseExitToMainMenu(); },
        [self](bool isPremium) { self->Revive(isPremium); });
    BaseGameContext::Get<RvPlacementService>()->CurrentLevel = PlayerLevel();
}

void Gameplay::Revive(bool isPremiumRevive) {
    GetGameplayAnalyticsService()->FlushGoldCoinProductionTransactions();
    MuteGearRotation(false);
    if (const auto health = _currentMode->TryGetModuleOfType<IPlayerHealthModeModule>()) health->Revive();
    // Each revive pays the value of the current fight. The premium one adds its own payout and a
    // gear further down.
    CollectCoins(GameProgressManager::Instance()->CurrentFight()->ValueOfFight);
    UIManager::Instance()->Open<GameplayScreen>();
    // Undoes the payout of the defeat, so that the fights to come add to the rewards as they stood
    // before it.
    GetItemService()->Reward().SetPendingRewards(_rewardsBeforeLoss);
    // Passing true makes the waves repeat only the steps registered for a revive, starting with
    // the fight that was lost.
    RunLoopAsync(GameProgressManager::Instance()->FightIndex(), true).Forget();
    if (isPremiumRevive) {
        const auto board = GearGridController::Instance();
        // On a full board the gear is left out, but the coins below are still paid.
        if (board && board->GetFreeSpaceCount() > 0)
            board->TryPlaceGearRandomly(_premiumReviveGear->InstantiateGear(nullptr), true);
        CollectCoins(_premiumRevivePayout);
    }
    // Stands last so that the gear and the coins are part of what is recorded.
    if (_recorder) _recorder->RecordNow();  // together with the price
}

void Gameplay::CollectCoins(int amount) {
    GameWorldStatsManager::Instance()->CollectCoins(Vec2::Of(UIManager::ScreenCenter), amount,
                                                    CoinSource::GENERIC);
}

void Gameplay::LoseExitToMainMenu() {
    const int fight = GameProgressManager::Instance()->FightIndex();
    const auto analytics = GetGameplayAnalyticsService();
    // Reported here and not in LoseFight, because until the player gives up a revive can still
    // turn the defeat around.
    analytics->LoseWave(fight, fight >= GameProgressManager::Instance()->FightCount() - 1,
                        EnemyMiniBossController::MiniBossThisWave);
    analytics->OnMissionFinish(false);
    const auto params = GetData<GameParams>();
    ++params->NumFails;
    params->Save();
    ExitToMainMenu();
}

void Gameplay::ExitToMainMenu() {
    BaseGameContext::Instance()->RestartAsync(std::make_shared<DefaultSceneTransition>()).Forget();
}

void Gameplay::OnExitFight(NotificationEventData) {
    // A repeated notification must not count the run as left twice. RunLoopAsync reads the same
    // flag and then skips victory and defeat.
    if (std::exchange(_hasQuit, true)) return;
    GetGameplayAnalyticsService()->FlushGoldCoinProductionTransactions();
    BaseGameContext::Get<ProjectileService>()->DespawnAll();
    MuteGearRotation(true);
    CountAsLeft(*_currentMode);
    if (_recorder) _recorder->End();
}

// Works only with the given mode and with services, not with the state of this object. The second
// value given to TrackEndGame is false here, whereas a run played to its end passes true.
void Gameplay::CountAsLeft(IMode& mode) {
    mode.SaveExitStateInfos(GameState::FailGame);
    RunRecorder::Forget();
    GetDailyChestService()->OnLevelLost();
    GetSaveGameService()->TrackEndGame(false, false);
}

std::string Gameplay::QuestionBeforeLeaving(const IMode& mode) {
    std::string question = Localization::GetTranslation(
        mode.Kind() == GameplayMode::Default ? "l_end_run_question" : "l_end_run_question_tickets");
    const auto currency = GetDailyChestService()->Settings().UpgradeCurrency;
    double gems = 0;  // that chests of this run have shown
    for (const PendingReward& reward : GetItemService()->Reward().GetPendingRewards()) {
        // Several rewards may hold the same currency, so they are added up: 3 and 2 give a warning
        // about 5. With none the plain question is enough.
        if (reward.Id == currency->Id) gems += reward.Amount;
    }
    if (gems <= 0) return question;
    return question + "\n" +
           Format(Localization::GetTranslation("l_end_run_loses"),
                  Format("{0} <sprite={1}>", gems, currency->SpriteIndex));
}

// The hand

void Gameplay::OnGearHeld(GearController& gear) {
    // Done before the checks, so the popup of the gear held before goes away even if no new one
    // may open.
    Popup::Close(GearInfoPopupId);
    const GameState state = GameStateManager::Instance()->CurrentGameState();
    if (!PopupSystem::Current()->IsEmpty() || (state != GameState::Combat && state != GameState::Store))
        return;
    Popup::New<GearInfoPopup>(GearInfoPopupId)
        .OnOpen([held = Ref(&gear)](GearInfoPopup& popup) {
            // The popup may open later than it was asked for, and the gear can be gone by then.
            if (held) popup.Initialize(*held);
        })
        .SetBackdrop(BackdropUsage::None)
        .SetReusable();
}

// A short touch may end before the popup has opened. There is nothing to fade then, and the
// request itself is withdrawn.
void Gameplay::OnGearReleased() {
    if (const auto popup = Popup::TryGetActive<GearInfoPopup>())
        popup->FadeAndClose(0.25f);
    else
        Popup::Cancel(GearInfoPopupId);
}

void Gameplay::CompleteWaves(bool isWon, int count) {
    // Between runs there is no wave service, and the call does nothing.
    if (_waveService && AccessProcess::IsGranted())
        _waveService->CompleteWave(isWon ? CompletionStatus::SUCCESS : CompletionStatus::FAIL, count);
}

}  // namespace ombrik
