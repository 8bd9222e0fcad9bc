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

// What one track has given.
struct ClaimedRewards {
    TrackData Track;
    std::vector<PendingReward> Rewards;
    bool IsPreview = false;  // the track wasn't bought, and nothing was given
};

// A ladder of tiers that opens with the player's progress, and tracks that give something for each tier. All tracks open
// together, but a bought one only gives once it is bought, and then everything so far.
class ABattlePass : public Object {
    DESCRIBED_CLASS(ABattlePass, Object)

public:
    using ClaimAction = std::function<std::vector<ClaimedRewards>()>;

    const BattlePassConfig& Config() const { return _config; }
    const BattlePassSave& Save() const { return *_save; }
    const TrackData* PremiumTrack() const;  // null when it has none
    bool IsAvailable(const TrackData& track) const;
    bool IsPremiumBought() const;

    int GetProgress() const;
    int GetTierProgress() const;  // the highest tier that was reached; -1 before the first
    bool HasUnclaimedRewards() const;
    // One entry for each track, in their order.
    std::vector<ClaimedRewards> PeekUnclaimedRewards() const;
    std::vector<ClaimedRewards> ClaimAllAvailableRewards();

    // The price of the premium track; null for minors. It only takes the money: BattlePassService notes what was bought.
    std::shared_ptr<ITransaction> GetIAPTransaction() const;
    void OnIapTransactionComplete(bool success, const std::string& trackName);

    virtual std::string PremiumIapProductId() const = 0;
    virtual OfferType PremiumOfferType() const = 0;
    // After a claim without the premium track.
    virtual void OpenPremiumUpsellPopup(const ClaimedRewards& free, const ClaimedRewards& premium,
                                        ClaimAction retryClaim) = 0;
    virtual Ref<BattlePassPopup> OpenHubPopup() = 0;

    Announcement<> OnRewardsClaimed, OnProgressChanged;

    // For BattlePassService. From now on nothing is saved any more; what can still be claimed can be.
    void Dispose();
    // Somebody else has paid what could be claimed.
    void MarkAsClaimed();

protected:
    // The constructor of the final class ends with `Start`.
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
