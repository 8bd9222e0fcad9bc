/*
 * Keeps the progress of one event and collects a run's rewards floor by floor until they are taken
 * together. Each change to that list is saved at once.
 */
#include "modes/tower/TowerModeSave.h"

#include <utility>

#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TowerModeSave, CurrentFloor, IsFirstOpening, BestFloorReached, DifficultySnapshot,
         (_lastTimeTicketClaimed, "LastTimeTicketClaimed"), (_ticketsBoughtToday, "TicketsBoughtToday"),
         (_firstTimePlaying, "FirstTimePlaying"), RewardsGranted, TowerRewardsPerFloor, PurchasedTrackNames,
         PendingRewardsPerTrack, LockedPendingRewards, PendingRewards, Progress, Claimed)

void TowerModeSave::Save() {
    // Without a LiveOpsSave nothing is written, and the caller isn't told.
    if (const auto record = GetData<LiveOpsSave>()) record->Save();
}

void TowerModeSave::AddTowerReward(std::vector<PendingReward> rewards) {
    TowerRewardsPerFloor.push_back(std::move(rewards));
    Save();
}

std::vector<std::vector<PendingReward>> TowerModeSave::GetAndClearTowerRewards() {
    // Emptied before saving, so a second call returns nothing; the caller holds the only copy.
    auto rewards = std::exchange(TowerRewardsPerFloor, {});
    Save();
    return rewards;
}

}  // namespace ombrik
