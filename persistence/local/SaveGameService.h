#pragma once

#include "framework/IService.h"
#include "framework/Inject.h"
#include "persistence/local/LocalGameSave.h"

namespace ombrik {

class GameplayAnalyticsService;
class GameplayService;
class GearService;
class NakamaManager;
class RemoteConfigService;

// Has what only this device keeps, as its own members, and books how fights end.
//
//     GetSaveGameService()->CharacterData.SetCharacterBoolToTrue(id);
//     GetSaveGameService()->SaveLocalData();
class SaveGameService : public Service,
                        public IPostInitialization,
                        public ISceneAwareServiceAsync,
                        public LocalGameSave {
    DESCRIBED_CLASS(SaveGameService, Service)

public:
    Task<> InitializeAsync() override;
    Task<> PostInitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string) override { return Task<>::Completed(); }
    Task<> OnBeforeSceneLoadAsync(std::string sceneName) override;

    // What can't be read is kept as a file of its own, and begins anew here.
    void Load();
    // Reaches the disk together with the records that are saved in the same frame.
    void SaveLocalData();
    void SaveAllData();

    // A fight that was left before its end sets no flag for its mission.
    void TrackEndGame(bool isWin, bool shouldSetMissionFlag);
    // Videos that multiply rewards are counted by day.
    void ResetMultiplyRewardRVDailyCount();

    // For players of versions before 3.5.0 and 4.0.0.
    void Migration350();
    void Migration400();

private:
    void SetMissionFlag(bool isWin);

    Inject<ombrik::GearService> _gearService;
    Inject<GameplayService> _gameplayService;
    Inject<GameplayAnalyticsService> _gameplayAnalyticsService;
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NakamaManager> _nakamaManager;
};

// Null where there is none.
Ref<SaveGameService> GetSaveGameService();

}  // namespace ombrik
