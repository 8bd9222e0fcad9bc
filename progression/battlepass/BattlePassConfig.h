#pragma once

#include <optional>
#include <string>
#include <vector>

#include "items/rewards/Rewards.h"

namespace ombrik {

// What a battle pass is made of; the game server has one for each season and each tower.

struct TierRewardsData {
    DESCRIBED_RECORD(TierRewardsData)
    std::vector<PendingReward> TierRewards;
};

struct TrackData {
    DESCRIBED_RECORD(TrackData)
    enum TrackType { Free, IAP };

    std::string ID;
    int Type = Free;
    std::vector<TierRewardsData> TrackRewards;  // one for each tier, or fewer
};

struct BattlePassConfig {
    DESCRIBED_RECORD(BattlePassConfig)
    // Why no pass can be made of it, or nothing.
    std::optional<std::string> FindFault() const;

    std::vector<int> Tiers;  // the progress with which each is reached
    std::vector<TrackData> Tracks;
};

struct MainBattlePassConfig : BattlePassConfig {
    DESCRIBED_RECORD(MainBattlePassConfig)
    int GracePeriodSeconds = 172800;  // at the end, without new progress
};

}  // namespace ombrik
