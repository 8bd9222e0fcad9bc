#pragma once

#include <optional>
#include <string>
#include <vector>

#include "items/rewards/Rewards.h"

namespace ombrik {

// The contents of a battle pass. The game server has one for each season and each tower.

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
    // The reason why no pass can be made of it; empty if there is none.
    std::optional<std::string> FindFault() const;

    std::vector<int> Tiers;  // the progress at which each is reached
    std::vector<TrackData> Tracks;
};

struct MainBattlePassConfig : BattlePassConfig {
    DESCRIBED_RECORD(MainBattlePassConfig)
    int GracePeriodSeconds = 172800;  // at the end, when no new progress counts
};

}  // namespace ombrik
