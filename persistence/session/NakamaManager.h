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
#include "platform/core/Announcement.h"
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

// The entry to the game server and to the player's saved records.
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
    // Replaces the record of that class, and saves the new one. To save the present one, call its Save.
    void ReplaceData(std::unique_ptr<ServerBaseData> record);
    // Starts saving at once. True once everything that was saved so far is on the disk. The server gets it, too.
    Task<bool> SavePendingData();
    // The same, but blocks until then: for whoever has to answer the store or the system.
    bool SavePendingDataNow();
    // The shared record of another player; null if it can't be read.
    Task<std::shared_ptr<SharedData>> LoadSharedData(std::string userId);
    // Null before the start.
    const std::shared_ptr<DataManager>& Data() const { return _dataManager; }

    // True from the start of a logout or a change of the account until the new records are loaded, or the player stays.
    // What runs in every frame pauses meanwhile.
    static bool ReloadingGame();
    // Set by a run, so that no reload interrupts a battle.
    std::function<bool()> CanReload;
    // Loads the records again, and then restarts the game's scene.
    void ReloadGame();
    // Other records have been loaded, and all services with an OnBeforeSceneLoadAsync have read theirs, but the main scene
    // isn't back yet: whoever else remembers something of the player reads it anew.
    static Announcement<>& OnPlayerChanged();
    static void TellOfPlayer();  // raises it if that is so

    // All are null before the start.
    Ref<ombrik::PlayerProfileManager> PlayerProfileManager() const;
    Ref<ombrik::LeaderboardManager> LeaderboardManager() const;
    Ref<ombrik::FeatureInstancesManager> FeatureInstancesManager() const;

    NakamaHttpClient& GetClient() const;
    std::string UserId() const;  // empty without a session
    // Names this installation of the game to the publisher, whatever account it has.
    std::string TeskerID() const;
    void SetTeskerID(const std::string& id);

    // The identities with which players can log in on this platform.
    const std::vector<ELoginType>& GetSupportedPlatformLoginTypes() const;
    std::vector<std::shared_ptr<NakamaAuthProvider>> GetSupportedPlatformAuthProviders() const;
    // Whether the account can be found again from other devices.
    bool IsLoggedIn() const;
    // Call this before a login by email.
    void SetEmailCredentials(const std::string& email, const std::string& password);
    // Links that identity to the account. If it belongs to another account already, the player chooses
    // between the two.
    Task<bool> LogIn(ELoginType loginType);
    // Sends everything that was saved, and begins with a new account on this device. Without a connection the
    // player has to confirm, and can't log out at all while the server doesn't know what he has bought for real money.
    Task<> LogOut();
    // If the server fails, calls one of the two callbacks, and nothing has changed.
    void DeleteAccountAndRestart(
        std::function<void(int statusCode, const std::string& message)> onResponseError,
        std::function<void(const std::exception& error)> onGenericError);

    // Chooses the account with the clearly higher weight, or else lets the player decide.
    void OnMergeConflict(const std::string& otherUserId, const ServerRecords& otherRecords,
                         std::function<void(AccountMergeOption)> close);
    int GetArbitratingWeight(const ServerRecords& otherRecords) const;

    // For scenes without the game's context, which otherwise calls InitializeAsync.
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
    bool HasNothingPaidToLose() const;
    static Task<bool> ConfirmLogOut();
    void LeaveAccount();
    void Stay();
    Task<> ReloadAsync();
    void PutAside();
    void LogMissing(const Type& type) const;

    Ref<NakamaServer> _nakamaServer;
    int _maxMergeConflictWeight = std::numeric_limits<int>::max();
    std::vector<ELoginType> _debugSupportedProviders;  // used on developers' machines
    std::vector<ELoginType> _iOSSupportedProviders;
    std::vector<ELoginType> _AndroidSupportedProviders;

    std::shared_ptr<IDataConfigurator> _configurator;
    std::shared_ptr<DataManager> _dataManager;
    Owned<ombrik::PlayerProfileManager> _playerProfileManager;
    Owned<ombrik::LeaderboardManager> _leaderboardManager;
    Owned<ombrik::FeatureInstancesManager> _featureInstancesManager;
    bool _isInitialized = false;
};

template <class T>
Ref<T> GetData() {
    const auto manager = NakamaManager::Instance();
    return manager ? manager->GetData<T>() : nullptr;
}

}  // namespace ombrik
