#pragma once

#include <string>
#include <vector>

#include "liveops/LiveFeatureSave.h"

namespace ombrik {

// The tiers of a track that can be claimed; none if `Start` is greater than `End`.
struct TrackRange {
    DESCRIBED_RECORD(TrackRange)
    int Start = 0;  // the first tier that hasn't been claimed
    int End = 0;    // the last tier that has been reached; -1 before the first
};

struct BattlePassSave {
    DESCRIBED_RECORD(BattlePassSave)
    bool HasBought(const std::string& trackId) const;

    bool FirstTime = true;
    std::vector<TrackRange> TrackRanges;  // by the tracks of the pass
    std::vector<std::string> PurchasedTracks;
};

// The pass of a season. Rewards that aren't claimed before its end are lost, unless the player is just looking at the pass.
class MainBattlePassSave : public LiveFeatureSave {
    DESCRIBED_CLASS(MainBattlePassSave, LiveFeatureSave)

public:
    std::vector<PendingReward> GetPendingRewards() const override { return PendingRewards; }
    TransactionLocation Location() const override {
        return TransactionLocation::MainBattlePassCollectRewards;
    }

    BattlePassSave Inner;
    int AccumulatedXP = 0;
    std::vector<PendingReward> PendingRewards;
};

// The pass of a tower. Its open rewards are pending rewards, so they are granted when the event ends. If the
// event then goes on after all, players keep what they bought, and nothing is granted twice.
class TowerBattlePassSave : public LiveFeatureSave {
    DESCRIBED_CLASS(TowerBattlePassSave, LiveFeatureSave)

public:
    std::vector<PendingReward> GetPendingRewards() const override { return PendingRewards; }
    TransactionLocation Location() const override { return TransactionLocation::BattlePassCollectRewards; }
    bool CanTerminate(DateTime) const override { return !HasEnded; }
    bool StaysAfterEnd() override {
        PendingRewards.clear();
        return HasEnded = true;
    }

    BattlePassSave Inner;
    std::vector<PendingReward> PendingRewards;
    bool HasEnded = false;
};

}  // namespace ombrik
