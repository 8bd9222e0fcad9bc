#pragma once

#include <string>
#include <vector>

#include "actions/perks/APerkSO.h"
#include "liveops/LiveFeatureSave.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "modes/tower/TowerModeConfig.h"
#include "platform/content/Asset.h"
#include "platform/core/Event.h"

namespace ombrik {

class ATimerView;
class ChapterSettings;
class FactionPanel;
class FloorEnvironment;
class RemoteConfigService;
class TroopSetSO;
class TroopSetsSO;

class TowerModeSettings : public Asset {
    DESCRIBED_CLASS(TowerModeSettings, Asset)

public:
    Ref<TroopSetsSO> TroopSets;                       // one for each floor
    Ref<ombrik::ChapterSettings> ChapterSettings;     // how the tower looks and sounds
    std::vector<Ref<FloorEnvironment>> FloorPrefabs;  // by the fights of a run
    Ref<FloorEnvironment> CheckpointPrefab;
    Ref<ATimerView> WaveTimerViewPrefab;
    Ref<FactionPanel> FactionPanelPrefab;
    bool PerksEnabled = false;  // offered before each floor
    bool PerksEnabledOnlyOnCheckpoint = false;
    Ref<ombrik::PerksSet> PerksSet;
    OrderedMap<PerkSetId, Ref<ombrik::PerksSet>> PerksSets;
};

// How far the player has come in one event of the tower.
class TowerModeSave : public LiveFeatureSave {
    DESCRIBED_CLASS(TowerModeSave, LiveFeatureSave)

public:
    std::vector<PendingReward> GetPendingRewards() const override { return PendingRewards; }
    TransactionLocation Location() const override { return TransactionLocation::TowerMode; }

    int CurrentFloor = -1;  // the last checkpoint that was won
    int BestFloorReached = 0;
    double DifficultySnapshot = 0;                                 // the player's power when the event began
    std::vector<std::vector<PendingReward>> TowerRewardsPerFloor;  // of this run
    std::vector<ombrik::PendingReward> PendingRewards;
};

// Everything around the tower. Its queries are for as long as the tower is there.
class TowerModeService : public Service {
    DESCRIBED_CLASS(TowerModeService, Service)

public:
    TowerModeService();

    // The event has begun: `feature` is the key of its save. When it ends, a run that goes on still has its tower, but
    // nothing counts any more.
    void Activate(const std::string& feature);
    void Deactivate() { _isActive = false; }
    bool IsActive() const { return _isActive; }
    Event<> OnProgressChanged;  // a checkpoint was won

    const TowerModeSettings& Settings() const { return *_settings; }
    TowerModeSave& Save() const;  // raises an InvalidOperationError before the first event
    void StoreSave() const;       // after every change
    const TowerModeChapterData& GetCurrentChapterData() const { return _config.Chapters.at(0); }
    const TowerModeFloorData& GetFloorData(int floor) const {
        return GetCurrentChapterData().Floors.at(floor);
    }
    // The floors of the next run, up to the next checkpoint. None when the tower is won.
    std::vector<int> GetNextFloorIndexes() const;
    bool IsLastFloor(int floor) const { return floor + 1 == std::ssize(GetCurrentChapterData().Floors); }
    int GetTier() const;
    Ref<TroopSetSO> GetTroopSetSo(int index) const;

    void AddTowerReward(int floor);                              // it was won
    std::vector<PendingReward> GetTowerRewardsPerFloor() const;  // takes them out of the save
    void ClearTowerRewards() const;

private:
    Inject<RemoteConfigService> _remoteConfigService;
    Ref<TowerModeSettings> _settings;
    TowerModeConfig _config;
    std::shared_ptr<TowerModeSave> _save;
    bool _isActive = false;
};

Ref<TowerModeService> GetTowerModeService();

}  // namespace ombrik
