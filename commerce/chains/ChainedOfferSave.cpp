/*
 * Describes the saved progress of a chain and tells whether the player stands at its last step.
 */
#include "commerce/chains/ChainedOfferSave.h"

#include "liveops/offers/FeatureSet.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(OfferSave, IsCompleted)
DESCRIBE(ChainStep, Index, IsLast, ProductId, Rewards)
DESCRIBE(ChainedOfferSave, CurrentStepIndex, StoreStep, PaidSteps)

bool ChainedOfferSave::IsGrandPrizeClaimable(const Tesker::IFeature& feature) const {
    // With five steps this holds at index 4, but no longer at 5, when all are bought.
    if (const auto* chain = dynamic_cast<const Tesker::NPO*>(&feature))
        return chain->TotalChainSteps() == CurrentStepIndex + 1;
    Log::Warning("Feature is not a NPO");
    return false;
}

}  // namespace ombrik
