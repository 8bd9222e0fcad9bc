#pragma once

#include <string>
#include <vector>

#include "liveops/LiveFeatureSave.h"

namespace ombrik {

// The tiers of a track that can be claimed: none while `Start` is behind `End`.
struct TrackRange {
    DESCRIBED_RECORD(TrackRange)
    int Start = 0;  // the first one that wasn't claimed yet
    int End = 0;    // the last one that was reached; -1 before the first
};

struct BattlePassSave {
    DESCRIBED_RECORD(BattlePassSave)
    bool HasBought(const std::string& trackId) const;

    bool FirstTime = true;
    std::vector<TrackRange> TrackRanges;  // by the tracks of the pass
    std::vector<std::string> PurchasedTracks;
};

// A season. What wasn't claimed when it ends is lost, unless the player is looking at it.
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

// The pass of a tower. What can be claimed is pending, and so is paid when the event ends. If it goes on after all, players still
// have what they bought, and nothing is paid again.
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
