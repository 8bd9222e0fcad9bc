#pragma once

#include <optional>
#include <string>
#include <vector>

#include "items/currencies/TicketSubServiceBase.h"
#include "liveops/LiveFeatureSave.h"

namespace ombrik {

// The player's progress in one event of the tower.
class TowerModeSave : public LiveFeatureSave, public ITicketSave {
    DESCRIBED_CLASS(TowerModeSave, LiveFeatureSave)

public:
    std::vector<PendingReward> GetPendingRewards() const override { return PendingRewards; }
    TransactionLocation Location() const override { return TransactionLocation::TowerMode; }

    std::int64_t& LastTimeTicketClaimed() override { return _lastTimeTicketClaimed; }
    int& TicketsBoughtToday() override { return _ticketsBoughtToday; }
    bool& FirstTimePlaying() override { return _firstTimePlaying; }
    void Save() override;  // saves it together with all live features

    // Collects the rewards of the run's floors until the run ends.
    void AddTowerReward(std::vector<PendingReward> rewards);
    void ClearTowerRewards() { GetAndClearTowerRewards(); }
    std::vector<std::vector<PendingReward>> GetAndClearTowerRewards();

    int CurrentFloor = -1;  // the last checkpoint that was won
    int BestFloorReached = 0;
    double DifficultySnapshot = 0;  // the player's power at the start of the event
    bool IsFirstOpening = false;    // despite the name: the first visit has been explained
    bool RewardsGranted = false;    // the chest at the top has been opened
    std::vector<std::vector<PendingReward>> TowerRewardsPerFloor;
    std::vector<PendingReward> PendingRewards;

    // These are only kept because the stored record has them; the tower's pass has its own save.
    std::optional<std::vector<std::string>> PurchasedTrackNames;
    OrderedMap<int, std::vector<PendingReward>> PendingRewardsPerTrack;
    std::vector<PendingReward> LockedPendingRewards;
    int Progress = 0;
    OrderedMap<int, int> Claimed;

private:
    std::int64_t _lastTimeTicketClaimed = 0;
    int _ticketsBoughtToday = 0;
    bool _firstTimePlaying = false;
};

}  // namespace ombrik
