#pragma once

namespace ombrik {

class ABTestingClaimAllOverhaul;
class ABTestingGetAllGearsRVConfig;
class ShopCandidatePool;
struct ShopRollContext;

// How an offer of all gears at once behaves.
struct ClaimAllPolicy {
    static ClaimAllPolicy From(const ABTestingClaimAllOverhaul& config);

    bool PersistsAcrossRerolls = false;
    bool UsesPity = false;  // each time without such an offer makes the next one likelier
    bool IgnoresGridSpaceRequirement = false;
    bool SkipsCuratedComposition = false;
    bool GraysOutInsteadOfHiding = false;
};

// Decides whether the player may take all offered gears at once.
class ClaimAllOfferResolver {
public:
    void BeginVisit() { _activeThisVisit = false; }
    void NoteClaimed() { _activeThisVisit = false; }

    // Whether an earlier offer of this visit goes on.
    bool IsPersisting(const ClaimAllPolicy& policy, bool withClaimAll) const {
        return policy.PersistsAcrossRerolls && withClaimAll && _activeThisVisit;
    }
    bool Resolve(const ShopRollContext& context, ABTestingGetAllGearsRVConfig& config,
                 const ClaimAllPolicy& policy, float pityIncrement, bool withClaimAll, bool persisting,
                 bool bestGearWasOffered);
    // Makes the pool worth its price.
    static void CuratePool(const ShopRollContext& context, ShopCandidatePool& pool,
                           const ABTestingGetAllGearsRVConfig& config);

private:
    static bool Roll(const ShopRollContext& context, ABTestingGetAllGearsRVConfig& config,
                     const ClaimAllPolicy& policy, float pityIncrement);

    bool _activeThisVisit = false;
};

}  // namespace ombrik
