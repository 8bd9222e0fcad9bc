#pragma once

#include <string>
#include <vector>

#include "actions/perks/APerkSO.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "liveops/instances/FeatureHandle.h"
#include "modes/tower/TowerModeConfig.h"
#include "modes/tower/TowerModeSave.h"
#include "modes/tower/TowerModeTicketSubService.h"
#include "platform/content/Asset.h"
#include "platform/core/Announcement.h"
#include "platform/scene/Owned.h"

namespace ombrik {

namespace Items {
class CurrencyService;
}
class ATimerView;
class BattlePassService;
class ChapterSettings;
class FactionPanel;
class FloorEnvironment;
class GearService;
class NakamaManager;
class RemoteConfigService;
class TimerManager;
class TowerModeInstance;
class TroopSetSO;
class TroopSetsSO;

class TowerModeSettings : public Asset {
    DESCRIBED_CLASS(TowerModeSettings, Asset)

public:
    Ref<TroopSetsSO> TroopSets;                       // one for each floor
    Ref<ombrik::ChapterSettings> ChapterSettings;     // how the tower looks and sounds
    std::vector<Ref<FloorEnvironment>> FloorPrefabs;  // for the fights of a run, in this order
    Ref<FloorEnvironment> CheckpointPrefab;
    Ref<ATimerView> WaveTimerViewPrefab;
    Ref<FactionPanel> FactionPanelPrefab;
    bool PerksEnabled = false;  // whether perks are offered before each floor
    bool PerksEnabledOnlyOnCheckpoint = false;
    Ref<ombrik::PerksSet> PerksSet;
    OrderedMap<PerkSetId, Ref<ombrik::PerksSet>> PerksSets;
};

// The tower's event, floors and rewards. Most functions may only be called while there is a tower. It is open
// during the server's event, if the remote configuration has one.
class TowerModeService : public Service {
    DESCRIBED_CLASS(TowerModeService, Service)

public:
    TowerModeService();
    Task<> InitializeAsync() override;

    FeatureHandle<TowerModeInstance>& TowerModeInstanceHandle() const;
    // Called when the event begins; creates its save. After the end of the event a running run can still use
    // the tower, but nothing counts any more. The tower stays closed if there is a save that this version doesn't know.
    void Activate(const LiveFeatureDefinition& feature);
    void Deactivate();
    bool IsActive() const { return _isActive && !_feature->IsOver(); }
    std::string EventId() const { return _feature ? _feature->ID : std::string(); }  // of the latest one
    Announcement<> OnProgressChanged;                                                // a checkpoint was won

    const TowerModeSettings& Settings() const { return *_settings; }
    TowerModeSave& Save() const;  // raises an InvalidOperationError before the first event
    // Null before the first event.
    Ref<TowerModeTicketSubService> TicketSubService() const { return _tickets.get(); }

    // Floors are identified by their index, from 0 at the bottom.
    const TowerModeChapterData& GetCurrentChapterData() const { return _config.Chapters.at(0); }
    const TowerModeFloorData& GetFloorData(int floor) const {
        return GetCurrentChapterData().Floors.at(floor);
    }
    int GetFloorCount() const { return static_cast<int>(GetCurrentChapterData().Floors.size()); }
    // The floors of the next run, up to the next checkpoint. Empty if the tower is finished.
    std::vector<int> GetNextFloorIndexes() const;
    int FloorsBelowRun() const;  // players count from the ground, not from where the run begins
    int GetBestFloorIndex() const { return Save().BestFloorReached; }
    bool IsFinish() const { return IsLastFloor(GetBestFloorIndex()); }
    bool IsLastFloor(int floor) const { return floor >= GetFloorCount() - 1; }
    std::vector<int> GetAllCheckpoints() const;
    int GetCheckpointCount() const { return static_cast<int>(GetAllCheckpoints().size()); }
    int GetCheckpointRawIndex(int floor) const;  // its index among the checkpoints; -1 if it is none
    int GetTier() const;
    Ref<TroopSetSO> GetTroopSetSo(int index) const;

    // The tower's pass pays for checkpoints. Minors have none, and get what the floor itself holds.
    void AddTowerReward(int floor);                              // call it when the floor was won
    std::vector<PendingReward> GetTowerRewardsPerFloor() const;  // also removes them from the save
    std::vector<std::vector<PendingReward>> GetAllRewardsInCheckpoints() const;

    // Whether the tower's page has something to claim or to play.
    bool RefreshNotifPill() const;

private:
    void OnPlayerChanged();
    void FollowEvent();
    void OnEventTerminated(LiveFeatureDefinition event);
    void LoadConfig();
    bool LoadSave();  // false if only another version of the game can read it
    std::vector<PendingReward> RewardsOf(int floor) const;

    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NakamaManager> _nakamaManager;
    Inject<GearService> _gearService;
    Inject<BattlePassService> _battlePassService;
    Inject<Items::CurrencyService> _currencyService;
    Inject<TimerManager> _timerManager;
    Ref<TowerModeSettings> _settings;
    TowerModeConfig _config;
    std::optional<LiveFeatureDefinition> _feature;  // of the latest event
    std::shared_ptr<TowerModeSave> _save;
    Owned<TowerModeTicketSubService> _tickets;
    bool _isActive = false;
};

Ref<TowerModeService> GetTowerModeService();

}  // namespace ombrik
