#pragma once

#include "framework/IService.h"
#include "framework/Inject.h"
#include "persistence/local/LocalGameSave.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class GearService;
class NakamaManager;
class RemoteConfigService;

// Holds everything that only this device keeps, and counts how fights end.
//
//     GetSaveGameService()->CharacterData.SetCharacterBoolToTrue(id);
//     GetSaveGameService()->SaveLocalData();
class SaveGameService : public Service, public IPostInitialization, public LocalGameSave {
    DESCRIBED_CLASS(SaveGameService, Service)

public:
    Task<> InitializeAsync() override;
    Task<> PostInitializeAsync() override;

    // Data that can't be read are kept in a file of their own, and replaced by the defaults.
    void Load();
    // The data reach the disk together with the records that are saved in the same frame.
    void SaveLocalData();
    void SaveAllData();

    // With `shouldSetMissionFlag` false, as for a fight that was left before its end, the mission's flag isn't set.
    void TrackEndGame(bool isWin, bool shouldSetMissionFlag);
    // For analytics: whether the fight was won, and the power of the player's gears.
    static inline Announcement<bool, double> FightTracked;
    // Starts a new day for the videos that multiply rewards, if it is due.
    void ResetMultiplyRewardRVDailyCount();

    // They convert saves of versions before 3.5.0 and 4.0.0. Nothing calls them today: a start doesn't look for such saves.
    void Migration350();
    void Migration400();

private:
    void OnPlayerChanged();
    void SetMissionResultFlags(bool isWin);

    Inject<ombrik::GearService> _gearService;
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NakamaManager> _nakamaManager;
};

// Null if there is no context.
Ref<SaveGameService> GetSaveGameService();

}  // namespace ombrik
