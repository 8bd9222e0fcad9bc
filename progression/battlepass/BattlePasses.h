/*
 * Declares the two kinds of pass, which share the logic of ABattlePass and add a product, an offer
 * type and popups of their own. The season's pass creates its progress provider and takes
 * experience through AddProgress, while the tower's is handed a provider from outside. The tower's
 * pass also mirrors its unclaimed rewards into its save, through the hooks for progress and
 * claims.
 */
#pragma once

#include "progression/battlepass/ABattlePass.h"
#include "progression/battlepass/BattlePassProgress.h"

namespace ombrik {

// The pass of a season.
class MainBattlePass : public ABattlePass {
    DESCRIBED_CLASS(MainBattlePass, ABattlePass)

public:
    // For analytics: whether the track is a paid one, the tier from 0, and the season.
    static Event<bool, int, std::string>& TierUnlocked();

    MainBattlePass(const std::shared_ptr<MainBattlePassSave>& save, BattlePassConfig config,
                   const std::function<void()>& saveAction, std::string seasonId);
    // Goes to the provider that the base was built with, so the pass and this call work on the
    // same progress.
    void AddProgress(int amount) { _progress->AddProgress(amount); }

    std::string PremiumIapProductId() const override { return "com.ombrik.pass.main"; }
    OfferType PremiumOfferType() const override { return OfferType::MAIN_BATTLE_PASS_PREMIUM_TRACK; }
    void OpenPremiumUpsellPopup(const ClaimedRewards& free, const ClaimedRewards& premium,
                                ClaimAction retryClaim) override;
    Ref<BattlePassPopup> OpenHubPopup() override;

protected:
    void OnTierUnlocked(const TrackData& track, int tier) override;

private:
    // Private, because the provider has to be built on the same save that is passed beside it.
    MainBattlePass(const std::shared_ptr<MainBattlePassSave>& save, BattlePassConfig config,
                   const std::function<void()>& saveAction, std::string seasonId,
                   std::shared_ptr<MainBattlePassProgressProvider> progress);

    // Sent along with TierUnlocked.
    std::string _seasonId;
    // Shared with the base, and kept in its concrete type for AddProgress.
    std::shared_ptr<MainBattlePassProgressProvider> _progress;
};

// The pass of a tower: a tier for each of its checkpoints.
class TowerModeBattlePass : public ABattlePass {
    DESCRIBED_CLASS(TowerModeBattlePass, ABattlePass)

public:
    TowerModeBattlePass(const std::shared_ptr<TowerBattlePassSave>& save, BattlePassConfig config,
                        std::function<void()> saveAction,
                        std::shared_ptr<IBattlePassProgressProvider> progress);

    std::string PremiumIapProductId() const override { return "com.ombrik.pass.towerfund"; }
    OfferType PremiumOfferType() const override { return OfferType::FUND_PREMIUM_TRACK; }
    void OpenPremiumUpsellPopup(const ClaimedRewards& free, const ClaimedRewards& premium,
                                ClaimAction retryClaim) override;
    Ref<BattlePassPopup> OpenHubPopup() override;

protected:
    // The list is replaced as a whole and not added to, so a reward that stays unclaimed over
    // several changes is not listed twice.
    void OnProgressBeenChanged() override { _towerSave->PendingRewards = AllUnclaimedRewards(); }
    // Without this the save would still list rewards that have been granted.
    void OnRewardsBeenClaimed() override { _towerSave->PendingRewards.clear(); }

private:
    // The base knows the Inner part; PendingRewards lies beside it, hence the pointer to the
    // whole.
    std::shared_ptr<TowerBattlePassSave> _towerSave;
};

}  // namespace ombrik
