#pragma once

#include <optional>

#include "liveops/LiveFeatureSave.h"

namespace ombrik {

namespace Tesker {
class IFeature;
}

// What the player has reached in one run of an offer.
class OfferSave : public LiveFeatureSave {
    DESCRIBED_CLASS(OfferSave, LiveFeatureSave)

public:
    virtual bool IsGrandPrizeClaimable(const Tesker::IFeature& feature) const = 0;

    bool IsCompleted = false;
};

// A step of a chain, with all that has to be known to give it when it is paid.
struct ChainStep {
    DESCRIBED_RECORD(ChainStep)
    int Index = 0;
    bool IsLast = false;
    std::string ProductId;  // empty, unless the store sells it
    std::vector<PendingReward> Rewards;
};

class ChainedOfferSave : public OfferSave {
    DESCRIBED_CLASS(ChainedOfferSave, OfferSave)

public:
    std::vector<PendingReward> GetPendingRewards() const override { return {}; }
    TransactionLocation Location() const override { return TransactionLocation::ChainedOffer; }
    bool CanTerminate(DateTime) const override { return !StoreStep; }
    bool IsGrandPrizeClaimable(const Tesker::IFeature& feature) const override;

    int CurrentStepIndex = 0;            // the one that can be bought; the number of steps after the last
    std::optional<ChainStep> StoreStep;  // the store was asked for it and hasn't answered yet
};

}  // namespace ombrik
