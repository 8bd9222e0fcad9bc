#include "persistence/session/NakamaManager.h"

#include "framework/BaseGameContext.h"
#include "framework/views/DefaultSceneTransition.h"
#include "persistence/OmbrikDataConfigurator.h"
#include "persistence/session/NakamaServer.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"

namespace ombrik {

DESCRIBE(NakamaManager, _nakamaServer)

namespace {

constexpr int framesBetweenTicks = 120;
constexpr double longestStart = 15;  // seconds for the first login and the first read together

Ref<NakamaManager> instance;
bool isReloading = false;
const ResetHook reset([] { isReloading = false; });

}  // namespace

Ref<NakamaManager> NakamaManager::Instance() { return instance; }

bool NakamaManager::ReloadingGame() { return isReloading; }

void NakamaManager::OnCreated() {
    instance = this;
    Engine::Quitting().Add(this, &NakamaManager::SaveNow);
}

Task<> NakamaManager::InitializeAsync() {
    if (_isInitialized) co_return;
    co_await StartServerAsync();
    _isInitialized = true;
}

Task<> NakamaManager::StartServerAsync() {
    const double start = Clock::UnscaledTime();
    if (_dataManager) _dataManager->Dispose();
    _nakamaServer->StartServer();
    _dataManager = std::make_shared<DataManager>(_nakamaServer);
    _dataManager->CanReplace = [this] { return !CanReload || CanReload(); };
    _dataManager->OnReplaced = [this] { ReloadGame(); };
    OmbrikDataConfigurator().InstallData(*_dataManager);

    const TaskSource<> outcome;
    _nakamaServer->SubscribeOnInitFinishedEvent([outcome] { outcome.TrySetResult(); });
    const Task<> time = tasks::DelayRealtime(longestStart);
    co_await tasks::WhenAny({outcome.Task(), time});
    co_await _dataManager->LoadAll(longestStart - (Clock::UnscaledTime() - start));
    isReloading = false;
}

void NakamaManager::ReloadGame() {
    isReloading = true;
    if (const auto context = BaseGameContext::Instance())
        context->RestartAsync(std::make_shared<DefaultSceneTransition>()).Forget();
    else
        StartServerAsync().Forget();  // a scene without the game's context
}

Task<> NakamaManager::OnBeforeSceneLoadAsync(std::string) {
    return isReloading ? StartServerAsync() : Task<>::Completed();
}

void NakamaManager::ReplaceData(std::unique_ptr<ServerBaseData> record) {
    if (_dataManager) _dataManager->ReplaceData(std::move(record));
}

Task<bool> NakamaManager::SavePendingData() {
    return _dataManager ? _dataManager->SavePendingData() : Task<bool>::From(false);
}

void NakamaManager::Update() {
    if (_dataManager && Clock::FrameCount() % framesBetweenTicks == 0) _dataManager->Tick();
}

void NakamaManager::LateUpdate() {
    if (_dataManager) _dataManager->EndFrame();
}

void NakamaManager::SaveNow() {
    if (_dataManager) _dataManager->SavePendingDataNow();
}

void NakamaManager::OnApplicationPause(bool isPaused) {
    if (isPaused) SaveNow();
}

void NakamaManager::OnDestroyed() {
    if (_dataManager) _dataManager->Dispose();
}

void NakamaManager::LogMissing(const Type& type) const {
    Log::Error(_dataManager ? "Data of type " + type.Name() + " not installed."
                            : "Nakama not initialized when asking data of type " + type.Name() + ".");
}

}  // namespace ombrik
