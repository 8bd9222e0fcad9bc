#pragma once

#include <functional>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/IService.h"
#include "persistence/DataManager.h"
#include "persistence/NakamaEnvironment.h"
#include "persistence/session/AccountTypes.h"
#include "platform/scene/Component.h"
#include "platform/scene/Owned.h"

namespace ombrik {

class FeatureInstancesManager;
class IDataConfigurator;
class LeaderboardManager;
class NakamaAuthProvider;
class NakamaHttpClient;
class NakamaServer;
class PlayerProfileManager;

struct NakamaUtils {
    static std::unique_ptr<NakamaAuthProvider> ToNakamaAuthProvider(ELoginType loginType,
                                                                    Ref<NakamaServer> server);
};

// The way to the game server and to what the player has saved.
class NakamaManager : public Component,
                      public IService,
                      public IPostInitialization,
                      public ISceneAwareServiceAsync {
    DESCRIBED_CLASS(NakamaManager, Component)

public:
    static constexpr NakamaEnvironmentType NAKAMA_ENVIRONMENT = NakamaEnvironmentType::Prod;
    static NakamaEnvironmentType GetEnvironment() { return NAKAMA_ENVIRONMENT; }
    static Ref<NakamaManager> Instance();

    // Null, with an error in the log, before the records are loaded.
    template <class T>
    Ref<T> GetData() const {
        const Ref<T> record = _dataManager ? _dataManager->GetData<T>() : nullptr;
        if (!record) LogMissing(T::StaticType());
        return record;
    }
    // Puts the record in place of the one of its class, and saves it. To save the present one, call its Save.
    void ReplaceData(std::unique_ptr<ServerBaseData> record);
    // True once everything saved so far is on the disk. The server is told at once too.
    Task<bool> SavePendingData();
    // Returns when the disk has it, or false. For pause, quit, and what is answered outside the game.
    bool SavePendingDataNow();
    // Another player's; null when it can't be read.
    Task<std::shared_ptr<SharedData>> LoadSharedData(std::string userId);
    // What else travels with the records; null before the start.
    const std::shared_ptr<DataManager>& Data() const { return _dataManager; }

    // True from the start of a logout or a change of the account until the new records are loaded. What ticks
    // pauses meanwhile.
    static bool ReloadingGame();
    // A run sets it, so that nobody is thrown out of a battle by a reload.
    std::function<bool()> CanReload;
    // Loads the records anew, and with them the game.
    void ReloadGame();

    // All are null before the start.
    Ref<ombrik::PlayerProfileManager> PlayerProfileManager() const;
    Ref<ombrik::LeaderboardManager> LeaderboardManager() const;
    Ref<ombrik::FeatureInstancesManager> FeatureInstancesManager() const;

    NakamaHttpClient& GetClient() const;
    std::string UserId() const;  // empty without a session
    // Names this installation of the game to the publisher, whatever account it has.
    std::string TeskerID() const;
    void SetTeskerID(const std::string& id);

    // With what the player can log in on this platform.
    const std::vector<ELoginType>& GetSupportedPlatformLoginTypes() const;
    std::vector<std::shared_ptr<NakamaAuthProvider>> GetSupportedPlatformAuthProviders() const;
    // Whether the account can be found again from other devices.
    bool IsLoggedIn() const;
    // Before a login with them.
    void SetEmailCredentials(const std::string& email, const std::string& password);
    // Links that identity to the account. When it belongs to another one already, the player chooses between
    // the two.
    Task<bool> LogIn(ELoginType loginType);
    // Sends what was saved, and begins anew on this device. Without a connection the player has to confirm
    // it.
    Task<> LogOut();
    // Calls one of the two when the server doesn't do it; then nothing has changed.
    void DeleteAccountAndRestart(
        std::function<void(int statusCode, const std::string& message)> onResponseError,
        std::function<void(const std::exception& error)> onGenericError);

    // Chooses between two accounts by their weights, or lets the player do it when they don't differ enough.
    void OnMergeConflict(const std::string& otherUserId, const ServerRecords& otherRecords,
                         std::function<void(AccountMergeOption)> close);
    int GetArbitratingWeight(const ServerRecords& otherRecords) const;

    // For a scene without the game's context, which calls InitializeAsync.
    Task<> StartServerAsync(std::shared_ptr<IDataConfigurator> configurator);

    std::string Name() const override { return "NakamaManager"; }
    bool IsInitialized() const override { return _isInitialized; }
    Task<> InitializeAsync() override;
    Task<> PostInitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string) override { return Task<>::Completed(); }
    Task<> OnBeforeSceneLoadAsync(std::string sceneName) override;

    void OnCreated() override;
    void Update() override;
    void LateUpdate() override;
    void OnApplicationPause(bool isPaused) override;
    void OnDestroyed() override;

private:
    void OnUserAuthenticated();
    void OnAccountsMerged(AccountMergeOption decision);
    static Task<bool> ConfirmLogOut();
    void LeaveAccount();
    Task<> ReloadAsync();
    bool IsReloadUnderWay() const { return _reload && !_reload->IsDone(); }
    void SaveNow() { SavePendingDataNow(); }
    void LogMissing(const Type& type) const;

    Ref<NakamaServer> _nakamaServer;
    int _maxMergeConflictWeight = std::numeric_limits<int>::max();
    std::vector<ELoginType> _debugSupportedProviders;  // on a developer's machine
    std::vector<ELoginType> _iOSSupportedProviders;
    std::vector<ELoginType> _AndroidSupportedProviders;

    std::shared_ptr<IDataConfigurator> _configurator;
    std::shared_ptr<DataManager> _dataManager;
    Owned<ombrik::PlayerProfileManager> _playerProfileManager;
    Owned<ombrik::LeaderboardManager> _leaderboardManager;
    Owned<ombrik::FeatureInstancesManager> _featureInstancesManager;
    std::optional<Task<>> _reload;  // the latest
    bool _isInitialized = false;
};

template <class T>
Ref<T> GetData() {
    const auto manager = NakamaManager::Instance();
    return manager ? manager->GetData<T>() : nullptr;
}

}  // namespace ombrik
