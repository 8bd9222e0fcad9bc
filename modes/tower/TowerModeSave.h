#pragma once

#include <optional>
#include <string>
#include <vector>

#include "items/currencies/TicketSubServiceBase.h"
#include "liveops/LiveFeatureSave.h"

namespace ombrik {

// How far the player has come in one event of the tower.
class TowerModeSave : public LiveFeatureSave, public ITicketSave {
    DESCRIBED_CLASS(TowerModeSave, LiveFeatureSave)

public:
    std::vector<PendingReward> GetPendingRewards() const override { return PendingRewards; }
    TransactionLocation Location() const override { return TransactionLocation::TowerMode; }

    std::int64_t& LastTimeTicketClaimed() override { return _lastTimeTicketClaimed; }
    int& TicketsBoughtToday() override { return _ticketsBoughtToday; }
    bool& FirstTimePlaying() override { return _firstTimePlaying; }
    void Save() override;  // with those of all live features

    // What the floors of a run gave, until it ends.
    void AddTowerReward(std::vector<PendingReward> rewards);
    void ClearTowerRewards() { GetAndClearTowerRewards(); }
    std::vector<std::vector<PendingReward>> GetAndClearTowerRewards();

    int CurrentFloor = -1;  // the last checkpoint that was won
    int BestFloorReached = 0;
    double DifficultySnapshot = 0;  // the player's power when the event began
    bool IsFirstOpening = false;    // the first visit was explained
    bool RewardsGranted = false;    // the chest at the top was shown
    std::vector<std::vector<PendingReward>> TowerRewardsPerFloor;
    std::vector<PendingReward> PendingRewards;

    // They travel with the record; the tower's pass has its own.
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
