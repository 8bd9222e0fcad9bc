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

// A step of a chain, with all that is needed to give its goods after the payment.
struct ChainStep {
    DESCRIBED_RECORD(ChainStep)
    int Index = 0;
    bool IsLast = false;
    std::string ProductId;  // empty unless the store sells it
    std::vector<PendingReward> Rewards;
};

class ChainedOfferSave : public OfferSave {
    DESCRIBED_CLASS(ChainedOfferSave, OfferSave)

public:
    std::vector<PendingReward> GetPendingRewards() const override { return {}; }
    TransactionLocation Location() const override { return TransactionLocation::ChainedOffer; }
    bool CanTerminate(DateTime) const override { return !StoreStep; }
    bool IsGrandPrizeClaimable(const Tesker::IFeature& feature) const override;

    int CurrentStepIndex = 0;            // the step that can be bought now; in the end the number of steps
    std::optional<ChainStep> StoreStep;  // the step for which the store was asked and hasn't answered yet
    // Steps ahead that were paid for on another device, and given when its progress was lost: the player passes them by.
    std::vector<int> PaidSteps;
};

}  // namespace ombrik
