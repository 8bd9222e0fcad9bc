#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/names/OfferType.h"
#include "platform/core/Announcement.h"
#include "platform/core/Object.h"
#include "platform/core/Ref.h"
#include "progression/battlepass/BattlePassConfig.h"

namespace ombrik {

class BattlePassPopup;
class IBattlePassProgressProvider;
class ITransaction;
struct BattlePassSave;

// The rewards that one track has given: the very gears that were drawn for random ones.
struct ClaimedRewards {
    TrackData Track;
    std::vector<PendingReward> Rewards;
    bool IsPreview = false;  // false: they were given; true: they would have been with the bought track
};

// Rewards in tiers, which the player's progress unlocks. Each track has rewards for each tier. A paid track
// gives nothing before it is bought, and then everything for the tiers reached so far.
class ABattlePass : public Object {
    DESCRIBED_CLASS(ABattlePass, Object)

public:
    using ClaimAction = std::function<std::vector<ClaimedRewards>()>;

    const BattlePassConfig& Config() const { return _config; }
    const BattlePassSave& Save() const { return *_save; }
    const TrackData* PremiumTrack() const;  // null when it has none
    bool IsAvailable(const TrackData& track) const;
    bool IsPremiumBought() const;

    // What a tier gives this player: gems take the place of what he has no use for any more, such as food.
    static std::vector<PendingReward> RewardsOf(const TrackData& track, int tier);

    int GetProgress() const;
    int GetTierProgress() const;  // the highest tier that was reached; -1 before the first
    bool HasUnclaimedRewards() const;
    // One entry for each track, in their order.
    std::vector<ClaimedRewards> PeekUnclaimedRewards() const;
    std::vector<ClaimedRewards> ClaimAllAvailableRewards();

    // The premium track's price; null if it isn't for sale, or no more: ask again at each change of phase. It only takes the
    // payment: BattlePassService notes the purchase.
    std::shared_ptr<ITransaction> GetIAPTransaction();
    void OnIapTransactionComplete(bool success, const std::string& trackName);

    virtual std::string PremiumIapProductId() const = 0;
    virtual OfferType PremiumOfferType() const = 0;
    // Called after a claim if the premium track isn't bought.
    virtual void OpenPremiumUpsellPopup(const ClaimedRewards& free, const ClaimedRewards& premium,
                                        ClaimAction retryClaim) = 0;
    virtual Ref<BattlePassPopup> OpenHubPopup() = 0;

    Announcement<> OnRewardsClaimed, OnProgressChanged;

    // Called by BattlePassService when the pass ends. From then on nothing is saved, but open rewards can still be claimed.
    void Dispose();
    // Call this after granting all open rewards in another way.
    void MarkAsClaimed();

protected:
    // The constructor of the final class has to call `Start` at its end.
    ABattlePass(std::shared_ptr<BattlePassSave> save, BattlePassConfig config,
                std::function<void()> saveAction, std::shared_ptr<IBattlePassProgressProvider> progress);
    void Start();
    std::vector<PendingReward> AllUnclaimedRewards() const;

    virtual void OnProgressBeenChanged() {}
    virtual void OnRewardsBeenClaimed() {}
    virtual void OnTierClaimed(const TrackData& track, int tier) {}
    virtual void OnTierUnlocked(const TrackData& track, int tier) {}

private:
    void HandleProgressChanged();
    void StoreSave() const;

    std::shared_ptr<BattlePassSave> _save;
    const BattlePassConfig _config;
    std::function<void()> _saveAction;
    std::shared_ptr<IBattlePassProgressProvider> _progress;
};

}  // namespace ombrik
