#pragma once

#include <functional>
#include <memory>

#include "framework/IService.h"
#include "persistence/DataManager.h"
#include "platform/scene/Component.h"

namespace ombrik {

class NakamaServer;

// The way to the game server and to what the player has saved.
class NakamaManager : public Component, public IService, public ISceneAwareServiceAsync {
    DESCRIBED_CLASS(NakamaManager, Component)

public:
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
    // What else travels with the records; null before the start.
    const std::shared_ptr<DataManager>& Data() const { return _dataManager; }

    // True from the start of a logout or a change of the account until the new records are loaded. What ticks pauses
    // meanwhile.
    static bool ReloadingGame();
    // A run sets it, so that nobody is thrown out of a battle by a reload.
    std::function<bool()> CanReload;
    // Loads the records anew, and with them the game.
    void ReloadGame();

    std::string Name() const override { return "NakamaManager"; }
    bool IsInitialized() const override { return _isInitialized; }
    Task<> InitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string) override { return Task<>::Completed(); }
    Task<> OnBeforeSceneLoadAsync(std::string sceneName) override;

    void OnCreated() override;
    void Update() override;
    void LateUpdate() override;
    void OnApplicationPause(bool isPaused) override;
    void OnDestroyed() override;

private:
    Task<> StartServerAsync();
    void SaveNow();
    void LogMissing(const Type& type) const;

    Ref<NakamaServer> _nakamaServer;
    std::shared_ptr<DataManager> _dataManager;
    bool _isInitialized = false;
};

template <class T>
Ref<T> GetData() {
    const auto manager = NakamaManager::Instance();
    return manager ? manager->GetData<T>() : nullptr;
}

}  // namespace ombrik
