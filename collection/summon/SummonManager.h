#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "collection/summon/SummonResult.h"
#include "common/utility/Singleton.h"

namespace ombrik {

class BannerSO;
class IGachaDataProvider;
class RewardSO;

// Summons from the banners and books what came. Whoever asks for a summon has paid for it.
class SummonManager : public Singleton<SummonManager> {
    DESCRIBED_CLASS(SummonManager, Singleton<SummonManager>)

public:
    void Initialize(const IGachaDataProvider& modifiers);

    Ref<BannerSO> GetBannerByID(const std::string& id) const;  // or null
    const std::vector<Ref<BannerSO>>& GetAllBanners() const { return _allBanners; }
    // Those on the summon page.
    const std::vector<Ref<BannerSO>>& GetCurrentBanners() const { return _currentBanners; }
    bool HasFreeSummonUp() const;

    // An override replaces the random rewards, even if it is empty.
    SummonResult Summon(BannerSO& banner, int amount,
                        std::optional<std::vector<RewardData>> overrideRewards = std::nullopt);
    // These join the rewards that are waiting already.
    void SetNextSummonOverride(const std::vector<RewardAmountPair>& rewards);

    Ref<RewardSO> GetDropsForRarity(const Ref<RaritySO>& rarity) const;  // or null
    RewardData GetRandomGearOfRarity(const Ref<RaritySO>& rarity, TransactionLocation location) const;

    void OnCreated() override;

private:
    std::vector<RewardData> Roll(const BannerSO& banner, int amount);
    static void Report(const RewardData& reward);

    std::vector<Ref<BannerSO>> _allBanners;
    std::vector<Ref<BannerSO>> _currentBanners;
    std::vector<Ref<RewardSO>> _allDrops;  // the gears of each rarity
    std::vector<RewardAmountPair> _rewardOverride;
};

}  // namespace ombrik
