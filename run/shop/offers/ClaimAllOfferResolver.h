#pragma once

namespace ombrik {

class ABTestingClaimAllOverhaul;
class ABTestingGetAllGearsRVConfig;
class ShopCandidatePool;
struct ShopRollContext;

// Settings of the offer to buy all gears at once.
struct ClaimAllPolicy {
    static ClaimAllPolicy From(const ABTestingClaimAllOverhaul& config);

    bool PersistsAcrossRerolls = false;
    bool UsesPity = false;  // the probability rises each time when there is no such offer
    bool IgnoresGridSpaceRequirement = false;
    bool SkipsCuratedComposition = false;
    bool GraysOutInsteadOfHiding = false;
};

// Decides whether the player is offered all gears at once.
class ClaimAllOfferResolver {
public:
    void BeginVisit() { _activeThisVisit = false; }
    void NoteClaimed() { _activeThisVisit = false; }
    void NoteOffered(const ClaimAllPolicy& policy) { _activeThisVisit = policy.PersistsAcrossRerolls; }

    // Whether the offer was made earlier in this visit, and stays.
    bool IsPersisting(const ClaimAllPolicy& policy, bool withClaimAll) const {
        return policy.PersistsAcrossRerolls && withClaimAll && _activeThisVisit;
    }
    bool Resolve(const ShopRollContext& context, ABTestingGetAllGearsRVConfig& config,
                 const ClaimAllPolicy& policy, float pityIncrement, bool withClaimAll, bool persisting,
                 bool bestGearWasOffered);
    // Replaces gears so that together they are worth the price.
    static void CuratePool(const ShopRollContext& context, ShopCandidatePool& pool,
                           const ABTestingGetAllGearsRVConfig& config);

private:
    static bool Roll(const ShopRollContext& context, ABTestingGetAllGearsRVConfig& config,
                     const ClaimAllPolicy& policy, float pityIncrement);

    bool _activeThisVisit = false;
};

}  // namespace ombrik
