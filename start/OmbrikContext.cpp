/*
 * Starts the game and holds its services together. PreInitializeAsync sets up the device, the
 * account store and the SDK; InitializeAsync builds the services and registers them;
 * PostInitializeAsync connects rewards and purchases, loads the main scene and lifts the cover.
 * Later, RestartAsync swaps the main scene for a fresh one while the services live on. The name of
 * that scene is shared by start and restart, and _serviceLocator is where the services are found
 * after they are registered.
 */
#include "start/OmbrikContext.h"

#include "actions/blessings/BlessingsService.h"
#include "actions/perks/gear/GearPerkService.h"
#include "battlefield/projectiles/ProjectileService.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/targeting/TargetingService.h"
#include "collection/summon/RewardDropService.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/ads/RvPlacementService.h"
#include "commerce/catalogues/PurchaseService.h"
#include "commerce/chains/LiveOpsManager.h"
#include "commerce/chains/LiveService.h"
#include "commerce/deals/DailyDealsService.h"
#include "commerce/offers/OfferPackConfigService.h"
#include "common/localization/Localization.h"
#include "framework/GameCenterService.h"
#include "framework/GameModeService.h"
#include "framework/RemoteConfigService.h"
#include "framework/SceneLoaderService.h"
#include "framework/ServiceDependencyResolver.h"
#include "framework/UpdateService.h"
#include "framework/localization/LocalizationService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/screens/UIManager.h"
#include "framework/sequences/SequenceService.h"
#include "framework/views/UIService.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/ContextVariables.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/balancing/StaticTroopDataProvider.h"
#include "items/currencies/CurrencyService.h"
#include "items/definitions/FactionService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "items/prices/TransactionSO.h"
#include "items/skills/CurrencyService.h"
#include "liveops/package/TeskerLive.h"
#include "lobby/MainMenuService.h"
#include "lobby/boosts/TimedGlobalGameplayBoostService.h"
#include "lobby/notices/SurveyService.h"
#include "lobby/profile/PlayerProfileService.h"
#include "modes/boss/BossModeService.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/OwedPurchases.h"
#include "persistence/WorldMetaLockService.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/draw/TextureCache.h"
#include "platform/input/Input.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "platform/system/ProtectedStore.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Text.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/ChipDropService.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/locks/InfoPopupController.h"
#include "progression/quests/ActivityService.h"
#include "run/analytics/GameplayAnalyticsService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightGeneratorService.h"
#include "run/generation/FtueLevelSetupSO.h"
#include "run/generation/FtueLevelSetupService.h"
#include "run/generation/ProgressService.h"
#include "run/generation/WaveTacticsDataProvider.h"
#include "run/hud/ReviveMechanicService.h"
#include "run/rules/GameplayService.h"
#include "run/shop/offers/PlayerLoadoutService.h"
#include "run/speed/DoubleSpeedService.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/TeskerLog.h"
#include "sdk_bridge/age/MinorRestrictionService.h"
#include "start/update/AppUpdatePopup.h"
#include "start/update/UpdateChecker.h"

namespace ombrik {

DESCRIBE(OmbrikContextSettings, LoadObjectsOnInitialization, LoadObjectsOnPostInitialization,
         AppUpdatePopupTemplate, FadeOutDuration, FtueLevelSetups)
DESCRIBE(OmbrikContext, _progressText, _uiProgressBar, _appUpdatePopupContainer, _fullscreenImageCanvas)

namespace {

// Kept outside the class so that it can be set before a context exists.
std::string mainScene = "MainScene";
const ResetHook restoreMainScene([] { mainScene = "MainScene"; });

void CreateAll(const std::vector<Ref<SceneObject>>& templates) {
    for (const auto& each : templates) Instantiate(each);
}

}  // namespace

// Call it before PostInitializeAsync loads the scene, as GameStart does before it loads "Boot". A
// restart unloads and loads by this same name, so a change in between would make it unload a scene
// other than the one that is open.
void OmbrikContext::SetMainScene(const std::string& name) { mainScene = name; }

Ref<OmbrikContextSettings> OmbrikContext::Settings() const { return _settings.As<OmbrikContextSettings>(); }

Task<> OmbrikContext::PreInitializeAsync() {
    Clock::SetTargetFrameRate(60);
    Device::SetScreenSleepAllowed(false);
    Engine::LowMemory().Add(this, &OmbrikContext::TrimMemory);
    TeskerLog::EnableDebugLogs(false);
    ProtectedStore::Get({});  // holds the account: if it can't be read, nothing else would find its records
    Grindle::Backend();       // starts the SDK: without its settings each service would fail in its own way
    // Has to come before ConstructServices, which looks for some services in the scene: one that
    // is made here can be found there.
    CreateAll(Settings()->LoadObjectsOnInitialization);
    UpdateProgressBar({}, 0);
    // Joined before InitializeAsync starts the services, so that the first reports of progress
    // reach the bar too.
    _serviceLocator.InitializationProgress.Add(this, &OmbrikContext::UpdateProgressBar);
    return Task<>::Completed();
}

template <class T, class... Args>
Ref<IService> OmbrikContext::Construct(Args&&... args) {
    auto service = std::make_unique<T>(std::forward<Args>(args)...);
    // Taken before the move, which leaves the unique_ptr empty. The object itself stays where it
    // is, so the reference still fits after _ownedServices has become the owner.
    const Ref<IService> constructed = service.get();
    _ownedServices.push_back(std::move(service));
    return constructed;
}

// Constructors run from top to bottom, but none of these services is in the locator until the
// whole list is built. A constructor therefore can't look up another one from this list; that has
// to wait for initialization. Items::CurrencyService and CurrencyService are two different types,
// and both are needed.
std::vector<Ref<IService>> OmbrikContext::ConstructServices() {
    // A service that is looked up in the scene is null here if it is missing. The resolver reports that.
    return {
        Scenes::FindFirst<UIService>(),
        Scenes::FindFirst<NakamaManager>(),
        Construct<SceneLoaderService>(),
        Construct<SequenceService>(),
        Construct<RemoteConfigService>(),
        Construct<MinorRestrictionService>(),
        Construct<DataProvider>(),
        Construct<NotificationService>(),
        Construct<ActivityService>(),
        Construct<TimerManager>(),
        Construct<GameModeService>(),
        Construct<LocalizationService>(),
        Construct<ItemService>(),
        Construct<Items::CurrencyService>(),
        Construct<GearService>(),
        Construct<GearPerkService>(),
        Construct<PlayerLoadoutService>(),
        Construct<RewardDropService>(),
        Construct<OfferPackConfigService>(),
        Construct<CurrencyService>(),
        Construct<GameplayAnalyticsService>(),
        Construct<ContextVariables>(),
        Construct<BlessingsService>(),
        Construct<DailyChestService>(),
        Construct<MainMenuService>(),
        Construct<FtueLevelSetupService>(Settings()->FtueLevelSetups),
        Construct<WaveTacticsDataProvider>(),
        Construct<FightGeneratorService>(),
        Construct<BossModeService>(),
        Construct<TowerModeService>(),
        Construct<GameplayService>(),
        Construct<SiegeTowerService>(),
        Construct<ChipDropService>(),
        Construct<BattlePassService>(),
        Construct<RvPlacementService>(),
        Construct<DoubleSpeedService>(),
        Construct<DailyDealsService>(),
        Construct<Purchases::PurchaseService>(),
        Construct<LiveService>(),
        Construct<LiveOpsManager>(),
        Construct<ReviveMechanicService>(),
        Construct<FullScreenInterstitialService>([] {
            // Asked at each call and not once at construction, because there may be no progress
            // manager yet. Until there is one, the fight index counts as 0.
            const auto progress = GameProgressManager::Instance();
            return progress ? progress->FightIndex() : 0;
        }),
        Construct<FeatureUnlockerService>(),
        Construct<TargetingService>(),
        Construct<ProjectileService>(),
        Construct<FactionService>(),
        Construct<SaveGameService>(),
        Construct<ProgressService>(),
        Construct<WorldMetaLockService>(),
        Construct<TimedGlobalGameplayBoostService>(),
        Construct<SurveyService>(),
        Construct<PlayerProfileService>(),
        Construct<GameCenterService>(),
        Scenes::FindFirst<FlyingCurrencyService>(),
    };
}

Task<> OmbrikContext::InitializeAsync() {
    // Already in the locator, so it isn't constructed or added here. The resolver gets it
    // separately, beside the new services.
    const Ref<IService> updateService = GetService<UpdateService>();
    for (const auto& service : ServiceDependencyResolver::Resolve(ConstructServices(), {updateService})) {
        _serviceLocator.Add(service);
    }
    // Starts only after the loop has added every service, so each can find the others while it
    // initializes.
    return _serviceLocator.InitializeAsync();
}

Task<> OmbrikContext::PostInitializeAsync() {
    Assets::Load<StaticTroopDataProvider>("balancing/Troops")->CreateSingleton();
    // Must come first: services grant rewards here that were earned while the game was closed.
    GetItemService()->Reward().RegisterClaimProcessor(GetWallet());
    GetItemService()->Reward().RegisterClaimProcessor(GetGearService());
    GetItemService()->Reward().RegisterClaimProcessor(GetGearPerkService());
    GetItemService()->Reward().RegisterClaimProcessor(GetDailyChestService());
    co_await BaseGameContext::PostInitializeAsync();
    GetNotificationService()->Notify(NotificationMeta::AppLaunched);
    NoteFirstBuild();
    // The start waits here until the check is done; the main scene isn't loaded before that.
    co_await UpdateChecker::CheckForUpdate(Settings()->AppUpdatePopupTemplate, _appUpdatePopupContainer);
    _purchaseHandler = std::make_unique<IAPPurchaseHandler>();
    // Gets a bare pointer, so the handler is kept in a member and outlives this method.
    Grindle::RegisterIAPListener(_purchaseHandler.get());
    OwedPurchases::Deliver = &Grindle::DeliverAgain;
    Grindle::SubscribeOnRewardedVideoNotAvailable(this, &OmbrikContext::SayThatThereIsNoVideo);
    CreateAll(Settings()->LoadObjectsOnPostInitialization);
    co_await GetService<GameModeService>()->Start(std::make_shared<MainMenuGameMode>());
    Grindle::OnGameInteractable();
    // Additive leaves the scenes that are already open in place, along with the cover that still
    // hides the loading.
    co_await GetSceneLoaderService()->LoadSceneAsync(mainScene, LoadSceneMode::Additive, nullptr, nullptr,
                                                     nullptr, true);
    GetActivityService()->LateInitialize();
    Grindle::DeliverUnfinished();  // now the player sees what he gets
    FadeOutCover();
}

// It isn't saved here, but together with the first real progress.
void OmbrikContext::NoteFirstBuild() {
    // A missing version and an empty one are treated alike. One that is already noted stays, so
    // later calls, as at each restart, don't overwrite it with a newer build.
    const auto variables = GetData<GameVariables>();
    if (variables && variables->FirstBuild.value_or("").empty()) variables->FirstBuild = build::Version();
}

void OmbrikContext::SayThatThereIsNoVideo() {
    // Without a popup system there is nothing to show the message on, and it is dropped.
    if (PopupSystem::Current())
        InfoPopupController::Say(Localization::GetTranslation("l_no_video"), UIManager::ScreenCenter);
}

// Progress is a fraction: 0.256 gives 25.6 and shows as "26%". The text that comes with the report
// isn't used.
void OmbrikContext::UpdateProgressBar(std::string, float progress) {
    _uiProgressBar->SetProgress(progress);
    _progressText->SetText(Format("{0}%", RoundToInt(progress * 100)));
}

void OmbrikContext::FadeOutCover() {
    const Ref<CanvasGroup> cover = _fullscreenImageCanvas;
    Tween::Fade(cover, 0, Settings()->FadeOutDuration).OnComplete([cover] {
        // Waits for the end of the fade, since switching the cover off earlier would cut the fade
        // short.
        cover->Owner()->SetActive(false);
    });
}

Task<> OmbrikContext::RestartAsync(std::shared_ptr<ISceneTransition> transition) {
    // A refused call ends normally, without an exception, so the caller can't tell from the task
    // that nothing was restarted.
    if (_isRestarting) {
        Log::Warning("A restart was asked for while another one is running; it is refused.");
        co_return;
    }
    // Set before the first wait, so a second call that arrives during the reload finds it.
    _isRestarting = true;
    try {
        co_await ReloadMainScene(transition);
    } catch (...) {
        // Without this, one failed restart would make all later ones be refused. The error still
        // goes on to the caller.
        _isRestarting = false;
        throw;
    }
    _isRestarting = false;
}

// The order matters: the transition covers the screen first, services hear of the unloading while
// the scene still exists, and the asynchronous ones get their turn between the old scene and the
// new.
Task<> OmbrikContext::ReloadMainScene(std::shared_ptr<ISceneTransition> transition) {
    const auto loader = GetSceneLoaderService();
    if (transition) co_await transition->EnterAsync();
    for (const auto& service : _serviceLocator.GetServicesOfType<ISceneAwareService>()) {
        Guarded("OnBeforeSceneUnloaded", [&] { service->OnBeforeSceneUnloaded(mainScene); });
    }
    co_await loader->UnloadSceneAsync(mainScene, nullptr, nullptr, nullptr);
    for (const auto& service : _serviceLocator.GetServicesOfType<ISceneAwareServiceAsync>()) {
        // Each service finishes both calls before the next one begins. If the first call throws,
        // the second is skipped for that service, but the others still get theirs and the reload
        // goes on.
        try {
            co_await service->OnSceneUnloadedAsync(mainScene);
            co_await service->OnBeforeSceneLoadAsync(mainScene);
        } catch (...) {
            Logger->LogException(std::current_exception());
        }
    }
    NakamaManager::TellOfPlayer();
    // Repeated here because the variables may now belong to another player, who has no first build
    // noted yet.
    NoteFirstBuild();
    // Done between the two scenes, when the old one no longer needs its textures and the new one
    // hasn't loaded any.
    TrimMemory();
    co_await loader->LoadSceneAsync(mainScene, LoadSceneMode::Additive, nullptr, nullptr, nullptr, true);
    GetFullScreenInterstitialService()->CheckData();  // the player may have changed, or paid
    if (transition) {
        // Gives the new scene one frame behind the transition before it is uncovered.
        co_await tasks::NextFrame();
        co_await transition->ExitAsync();
    }
}

namespace {

// Replaces all offers, so nothing may lie over the game that sells one.
Task<> AskForNewOffers() {
    // A missing popup system counts as not ready, so the wait also lasts until there is one.
    co_await tasks::Until([] { return PopupSystem::Current() && PopupSystem::Current()->IsEmpty(); });
    co_await Tesker::TeskerLive::Reload();
}

}  // namespace

// Players who never close the game get after long what others get at a new start.
void OmbrikContext::Update() {
    BaseGameContext::Update();
    if (!Input::IsPointerPressed()) return;
    constexpr double longAbsence = 4 * 3600;  // seconds
    const double now = Clock::UnscaledTime();
    // The exchange stands first so that it runs at every press, even while TeskerLive isn't
    // initialized; behind the && it would be skipped then and the old time would stay. The limit
    // is 14400 seconds: after a touch at 1000, one at 15400 asks for new offers, one at 15399
    // doesn't. A finger held down renews the time in each frame.
    if (now - std::exchange(_lastTouch, now) >= longAbsence && Tesker::TeskerLive::IsInitialized())
        AskForNewOffers().Forget();
}

void OmbrikContext::OnApplicationPause(bool isPaused) {
    BaseGameContext::OnApplicationPause(isPaused);
    // Only on the way into the pause; coming back clears nothing.
    if (isPaused) TrimMemory();
}

void OmbrikContext::TrimMemory() { TextureCache::Clear(); }

// Cancels the context's token source, so that work holding its token can stop with the context.
void OmbrikContext::OnDestroyed() { _contextCancellationTokenSource.Cancel(); }

Ref<OmbrikContext> GetOmbrikContext() { return BaseGameContext::Instance().As<OmbrikContext>(); }

}  // namespace ombrik
