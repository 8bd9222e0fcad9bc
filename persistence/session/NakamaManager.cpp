#include "persistence/session/NakamaManager.h"

#include <cstdlib>

#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/ProcessingPopup.h"
#include "framework/popups/WarningPopup.h"
#include "framework/screens/UIManager.h"
#include "framework/views/DefaultSceneTransition.h"
#include "liveops/FeatureInstancesManager.h"
#include "persistence/OwedPurchases.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/players/LeaderboardManager.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/session/AppleAuthProvider.h"
#include "persistence/session/EmailPasswordAuthProvider.h"
#include "persistence/session/GooglePlayAuthProvider.h"
#include "persistence/session/NakamaServer.h"
#include "platform/core/AtEnd.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/Sleep.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/AdsManager.h"
#include "sdk_bridge/Grindle.h"
#include "server_client/messages/Accounts.h"
#include "start/OmbrikDataConfigurator.h"

namespace ombrik {

DESCRIBE(NakamaManager, _nakamaServer, _maxMergeConflictWeight, _debugSupportedProviders,
         _iOSSupportedProviders, _AndroidSupportedProviders)

namespace {

constexpr int FramesBetweenTicks = 120;
constexpr double LongestBetweenTicks = 2;  // seconds, also on a slow device
constexpr const char* TeskerKey = "TeskerID";
constexpr double LongestStart = 15;   // seconds for the first login and the first read together
constexpr double LongestSearch = 10;  // seconds until the server has answered before a login

// What happens to the player's account.
enum class Phase {
    Playing,
    LoggingOut,      // he wants to, and may still have to stay
    GoingElsewhere,  // he has chosen another account, and the server may still refuse it
    Loading,         // other records
    ComingBack,      // they are there, and the main scene isn't
};

Ref<NakamaManager> instance;
Phase phase = Phase::Playing;
Announcement<> playerChanged;
double lastTick = 0;
const ResetHook reset([] {
    phase = Phase::Playing;
    playerChanged = {};
    lastTick = 0;
});

// Open pages get no updates until their scene goes: there are no records that they could show.
void LetPagesRest() {
    constexpr double forever = std::numeric_limits<double>::infinity();
    const auto ui = UIManager::Instance();
    if (!ui) return;
    for (const auto& component : ui->Owner()->GetComponentsInChildren<Component>())
        SleepUntil(*component, forever);
}

// A connection that has just come back may have no session yet, or one that is over and then leads to another account.
Task<> FindServer(Ref<NakamaServer> server, std::shared_ptr<DataManager> data) {
    const Task<> time = tasks::DelayRealtime(LongestSearch);
    const auto isOver = [=] { return time.IsDone() || !Device::IsInternetReachable(); };
    co_await tasks::Until([=] { return server->IsUserAuthenticated() || isOver(); });
    data->Wake();
    const Task<bool> sending = data->SendPendingData();
    co_await tasks::Until([=] { return sending.IsDone() || isOver(); });
}

// The server may have deleted the account though its answer got lost: then this device gets another one.
Task<> FindAccount(Ref<NakamaServer> server, std::string user, std::function<void()> isGone,
                   std::function<void()> isThere) {
    const auto device = co_await server->AuthenticateDevice();
    const bool isOther = device && device->Session() && device->Session()->UserId != user;
    isOther ? isGone() : isThere();
}

}  // namespace

Ref<NakamaManager> NakamaManager::Instance() { return instance; }

bool NakamaManager::ReloadingGame() { return phase != Phase::Playing && phase != Phase::ComingBack; }

std::unique_ptr<NakamaAuthProvider> NakamaUtils::ToNakamaAuthProvider(ELoginType loginType,
                                                                      Ref<NakamaServer> server) {
    switch (loginType) {
        case ELoginType::Apple:
            return std::make_unique<AppleAuthProvider>(server);
        case ELoginType::Google:
            return std::make_unique<GooglePlayAuthProvider>(server);
        case ELoginType::Email:
            return std::make_unique<EmailPasswordAuthProvider>(server);
    }
    throw OutOfRangeError("loginType");
}

void NakamaManager::OnCreated() {
    if (instance && instance != this) return Destroy(Owner());
    instance = this;
    Owner()->SurviveSceneChanges();
    Engine::Quitting().Add(this, &NakamaManager::PutAside);
    _nakamaServer->OnUserAuthenticated.Add(this, &NakamaManager::OnUserAuthenticated);
    _nakamaServer->OnAccountMerged.Add(this, &NakamaManager::OnAccountsMerged);
    AdsManager::RewardedVideo().CanPay = [] { return phase == Phase::Playing; };
    // The ad's buttons are none of the game's, but whoever closes it is here, and takes what it pays along.
    AdsManager::RewardedVideo().OnClosed.Add(this, [this] {
        if (_dataManager) _dataManager->Touch();
    });
}

Task<> NakamaManager::InitializeAsync() {
    if (_isInitialized) co_return;
    co_await StartServerAsync(std::make_shared<OmbrikDataConfigurator>());
    _playerProfileManager = MakeOwned<ombrik::PlayerProfileManager>(_nakamaServer);
    _leaderboardManager = MakeOwned<ombrik::LeaderboardManager>(_nakamaServer);
    _featureInstancesManager = MakeOwned<ombrik::FeatureInstancesManager>(_nakamaServer);
    _isInitialized = true;
}

Task<> NakamaManager::PostInitializeAsync() {
    if (_featureInstancesManager) _featureInstancesManager->OnServicesPostInitialization();
    return Task<>::Completed();
}

Task<> NakamaManager::StartServerAsync(std::shared_ptr<IDataConfigurator> configurator) {
    if (!configurator) {
        NakamaLog::LogError(
            "DataConfigurator is null, please assign a DataConfigurator to the NakamaManager when "
            "calling StartServer()");
        configurator = std::make_shared<DummyDataConfig>();
    }
    _configurator = configurator;
    const double start = Clock::UnscaledTime();
    if (_dataManager) _dataManager->Dispose();
    _nakamaServer->StartServer(TeskerID(), GetSupportedPlatformAuthProviders(), NAKAMA_ENVIRONMENT);
    const auto data = std::make_shared<DataManager>(_nakamaServer);
    _dataManager = data;
    // Not while the game starts: services and pages would find no records in the middle of it, and stay broken.
    _dataManager->CanReplace = [this] {
        const bool isStarting = BaseGameContext::Instance() && !UIManager::Instance();
        return !isStarting && (!CanReload || CanReload());
    };
    _dataManager->OnReplaced = [this] { ReloadGame(); };
    configurator->InstallData(*_dataManager);

    const TaskSource<> outcome;
    _nakamaServer->SubscribeOnInitFinishedEvent([outcome] { outcome.TrySetResult(); });
    const Task<> time = tasks::DelayRealtime(LongestStart);
    co_await tasks::WhenAny({outcome.Task(), time});
    co_await data->LoadAll(LongestStart - (Clock::UnscaledTime() - start));
    if (data != _dataManager || !data->IsLoaded()) co_return;  // the player has left the account meanwhile
    const bool isReloading = phase == Phase::Loading;
    configurator->OnDataLoaded(isReloading);
    phase = isReloading ? Phase::ComingBack : Phase::Playing;
}

// The connection is back. If the account is another one, its records are loaded.
void NakamaManager::OnUserAuthenticated() {
    if (_playerProfileManager) _playerProfileManager->ReloadProfile();
    if (!_isInitialized || ReloadingGame()) return;
    _dataManager->Wake();
    // The old session may have been over, and its questions refused.
    _featureInstancesManager->FetchActiveLiveFeaturesAsync();
}

void NakamaManager::OnAccountsMerged(AccountMergeOption decision) {
    if (decision == AccountMergeOption::KeepOther) ReloadGame();
}

// The player stays after all, unless other records are being loaded meanwhile.
void NakamaManager::Stay() {
    if (phase == Phase::LoggingOut || phase == Phase::GoingElsewhere) phase = Phase::Playing;
    OnUserAuthenticated();  // there may be another account, of which nobody was told
}

void NakamaManager::ReloadGame() {
    const Phase before = std::exchange(phase, Phase::Loading);
    if (before == Phase::Loading || before == Phase::ComingBack) return;  // the running reload does it
    LetPagesRest();
    ReloadAsync().Forget();
}

Task<> NakamaManager::ReloadAsync() {
    const AtEnd end([] { phase = Phase::Playing; });
    while (phase == Phase::Loading && !BaseGameContext::Instance()) co_await StartServerAsync(_configurator);
    while (phase == Phase::Loading) {  // another restart may be running that began before the records changed
        co_await BaseGameContext::Instance()->RestartAsync(std::make_shared<DefaultSceneTransition>());
        co_await tasks::DelayRealtime(0.5);
    }
    Grindle::DeliverUnfinished();  // what the store has sold meanwhile
}

// A run may end while it isn't decided yet whose records the next lobby shows.
Task<> NakamaManager::OnBeforeSceneLoadAsync(std::string) {
    co_await tasks::Until([] { return phase != Phase::LoggingOut && phase != Phase::GoingElsewhere; });
    // Again if the account was left meanwhile: without records the scene would be broken.
    while (phase == Phase::Loading) co_await StartServerAsync(_configurator);
}

Announcement<>& NakamaManager::OnPlayerChanged() { return playerChanged; }

void NakamaManager::TellOfPlayer() {
    if (phase == Phase::ComingBack) playerChanged.Raise();
}

Ref<PlayerProfileManager> NakamaManager::PlayerProfileManager() const { return _playerProfileManager.get(); }
Ref<LeaderboardManager> NakamaManager::LeaderboardManager() const { return _leaderboardManager.get(); }
Ref<FeatureInstancesManager> NakamaManager::FeatureInstancesManager() const {
    return _featureInstancesManager.get();
}

NakamaHttpClient& NakamaManager::GetClient() const { return _nakamaServer->Client(); }
std::string NakamaManager::UserId() const { return _nakamaServer ? _nakamaServer->UserId() : std::string(); }

std::string NakamaManager::TeskerID() const {
    if (!Preferences::Has(TeskerKey)) Preferences::SetText(TeskerKey, Device::NewUuid());
    return Preferences::GetText(TeskerKey);
}

void NakamaManager::SetTeskerID(const std::string& id) { Preferences::SetText(TeskerKey, id); }

const std::vector<ELoginType>& NakamaManager::GetSupportedPlatformLoginTypes() const {
    if (Device::PlatformName() == "Android") return _AndroidSupportedProviders;
    return Device::PlatformName() == "iOS" ? _iOSSupportedProviders : _debugSupportedProviders;
}

std::vector<std::shared_ptr<NakamaAuthProvider>> NakamaManager::GetSupportedPlatformAuthProviders() const {
    std::vector<std::shared_ptr<NakamaAuthProvider>> providers;
    for (const ELoginType type : GetSupportedPlatformLoginTypes())
        providers.push_back(NakamaUtils::ToNakamaAuthProvider(type, _nakamaServer));
    return providers;
}

bool NakamaManager::IsLoggedIn() const { return _nakamaServer->IsLinked(); }

void NakamaManager::SetEmailCredentials(const std::string& email, const std::string& password) {
    if (const auto provider = _nakamaServer->GetAuthProvider<EmailPasswordAuthProvider>())
        provider->SetEmailAndPassword(email, password);
}

Task<bool> NakamaManager::LogIn(ELoginType loginType) {
    const Task<> search = FindServer(_nakamaServer, _dataManager);
    const Task<> moment = tasks::DelayRealtime(0.5);  // mostly that is enough, and the player needn't be told
    co_await tasks::Until([=] { return search.IsDone() || moment.IsDone(); });
    if (!search.IsDone()) {
        const AtEnd stopWaiting(ProcessingPopup::Show(LongestSearch));
        co_await search;
    }
    if (ReloadingGame()) co_return false;
    const auto handler = std::make_shared<NakamaAccountMergeHandler>(_dataManager);
    handler->OnMergeConflict = [this](const std::string& otherUserId, const ServerRecords& otherRecords,
                                      std::function<void(AccountMergeOption)> close) {
        OnMergeConflict(otherUserId, otherRecords, [close](AccountMergeOption decision) {
            if (decision == AccountMergeOption::KeepOther && phase == Phase::Playing)
                phase = Phase::GoingElsewhere;
            close(decision);
        });
    };
    bool isLinked = false;
    switch (loginType) {
        case ELoginType::Apple:
            isLinked = co_await _nakamaServer->LinkProvider<AppleAuthProvider>(handler);
            break;
        case ELoginType::Google:
            isLinked = co_await _nakamaServer->LinkProvider<GooglePlayAuthProvider>(handler);
            break;
        case ELoginType::Email:
            isLinked = co_await _nakamaServer->LinkProvider<EmailPasswordAuthProvider>(handler);
            break;
    }
    if (!isLinked && phase == Phase::GoingElsewhere) Stay();
    if (isLinked && _playerProfileManager) _playerProfileManager->ReloadProfile();
    if (isLinked)
        Grindle::TrackCustomEventWithContext("log_in", {}, "custom", {AnalyticsProvider::TeskerAnalytics});
    co_return isLinked;
}

void NakamaManager::OnMergeConflict(const std::string&, const ServerRecords& otherRecords,
                                    std::function<void(AccountMergeOption)> close) {
    const int score = GetArbitratingWeight(otherRecords);
    Log::Information(Format("Merge conflict score: {0}", score));
    if (std::abs(score) < _maxMergeConflictWeight)
        return _configurator->OpenCloudSaveSelectAccountPopUp(otherRecords, std::move(close));
    const AccountMergeOption option =
        score < 0 ? AccountMergeOption::KeepOther : AccountMergeOption::KeepCurrent;
    Log::Information(Format("Merge conflict {0}! ", option));
    close(option);
}

int NakamaManager::GetArbitratingWeight(const ServerRecords& otherRecords) const {
    int score = 0;
    for (const auto& other : otherRecords) {
        const auto mine = _dataManager->GetData(other->GetType());
        const int weight = other->GetArbitratingWeight();
        if (mine) score += other->CompareTo(*mine) <= 0 ? weight : -weight;
    }
    return score;
}

Task<> NakamaManager::LogOut() {
    if (phase != Phase::Playing) co_return;
    phase = Phase::LoggingOut;
    const AtEnd end([] {  // also if the question to the player goes with its scene
        if (phase == Phase::LoggingOut) phase = Phase::Playing;
    });
    constexpr double shortestWait = 2;
    const auto stopWaiting = ProcessingPopup::Show(LongestStart);
    // If another device has deleted the account, this one has a new account, to which no login leads: nobody may leave that.
    const auto mayLeave = [this, user = UserId(), wasLoggedIn = IsLoggedIn()] {
        return UserId() == user && (IsLoggedIn() || !wasLoggedIn) && HasNothingPaidToLose();
    };
    _dataManager->Wake();
    const Task<bool> sending = _dataManager->SendPendingData();
    const Task<> time = tasks::DelayRealtime(LongestStart - shortestWait);
    co_await tasks::DelayRealtime(shortestWait);
    co_await tasks::Until([=] { return sending.IsDone() || time.IsDone(); });
    stopWaiting();
    const bool isSent = sending.IsDone() && sending.Result();
    if (mayLeave() && (isSent || co_await ConfirmLogOut()) && mayLeave())
        LeaveAccount();
    else
        Stay();
}

// If the server lacks a purchase, tells the player that he can't log out. The store may deliver until the last moment.
bool NakamaManager::HasNothingPaidToLose() const {
    if (OwedPurchases::HaveAllArrived()) return true;
    if (PopupSystem::Current())
        WarningPopup::Tell(Localization::GetTranslation("l_logout"),
                           Localization::GetTranslation("l_logout_purchase"));
    return false;
}

// Asks the player, because some changes aren't on the server, and would be lost.
Task<bool> NakamaManager::ConfirmLogOut() {
    if (!PopupSystem::Current()) co_return false;
    co_return co_await ConfirmationPopup::AskForLeave(Localization::GetTranslation("l_logout_unsent"),
                                                      Localization::GetTranslation("l_logout"));
}

void NakamaManager::DeleteAccountAndRestart(std::function<void(int, const std::string&)> onResponseError,
                                            std::function<void(const std::exception&)> onGenericError) {
    // Called when the server has deleted the account. If the player has logged out meanwhile, the device has another id, and
    // nothing is left to do.
    const auto leave = [self = Ref(this), device = _nakamaServer->DeviceId()] {
        if (self->_nakamaServer->DeviceId() == device) self->LeaveAccount();
    };
    const auto check = [=, server = _nakamaServer, user = UserId()](std::function<void()> tell) {
        FindAccount(server, user, leave, std::move(tell)).Forget();
    };
    GetClient().DeleteAccount(
        DeleteAccountRequest(), [leave](const auto&) { leave(); },
        [=](const ApiResponseException& error) {
            const auto tell = [=, code = error.HttpStatusCode, text = std::string(error.what())] {
                onResponseError(code, text);
            };
            constexpr int serverFails = 500;
            error.HttpStatusCode < serverFails ? tell() : check(tell);
        },
        [=](const std::exception& error) {
            check([=, copy = Error(error.what())] {
                if (onGenericError) onGenericError(copy);
            });
        });
}

void NakamaManager::LeaveAccount() {
    if (const auto save = GetSaveGameService()) {  // the interrupted run goes with its account
        save->ResumeRunSave = {};
        save->SaveLocalData();
    }
    _dataManager->ClearData();
    _nakamaServer->ClearUserData();
    if (_playerProfileManager) _playerProfileManager->ForgetProfile();
    ReloadGame();
}

void NakamaManager::ReplaceData(std::unique_ptr<ServerBaseData> record) {
    if (_dataManager) _dataManager->ReplaceData(std::move(record));
}

Task<bool> NakamaManager::SavePendingData() {
    return _dataManager ? _dataManager->SavePendingData() : Task<bool>::From(false);
}

Task<std::shared_ptr<SharedData>> NakamaManager::LoadSharedData(std::string userId) {
    return _dataManager->LoadSharedData(std::move(userId));
}

void NakamaManager::Update() {
    if (_dataManager && Input::IsPointerPressed()) _dataManager->Touch();
    const double now = Clock::UnscaledTime();
    const bool isDue = Clock::FrameCount() % FramesBetweenTicks == 0 || now - lastTick >= LongestBetweenTicks;
    if (!_dataManager || !isDue) return;
    lastTick = now;
    _dataManager->Tick();
    if (_dataManager->IsLoaded() && phase == Phase::Playing) OwedPurchases::DeliverAll();
}

void NakamaManager::LateUpdate() {
    if (_dataManager) _dataManager->EndFrame();
}

bool NakamaManager::SavePendingDataNow() { return _dataManager && _dataManager->SavePendingDataNow(); }

void NakamaManager::PutAside() {
    if (_dataManager) _dataManager->PutAside();
}

void NakamaManager::OnApplicationPause(bool isPaused) {
    if (isPaused)
        PutAside();
    else if (_dataManager)
        _dataManager->Wake();
}

void NakamaManager::OnDestroyed() {
    if (_dataManager) _dataManager->Dispose();
}

void NakamaManager::LogMissing(const Type& type) const {
    if (ReloadingGame()) return;  // pages that tick ask for records until their scene has gone
    Log::Error(_dataManager ? "Data of type " + type.Name() + " not installed."
                            : "Nakama not initialized when asking data of type " + type.Name() + ".");
}

}  // namespace ombrik
