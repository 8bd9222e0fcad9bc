#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "collection/summon/BannerLinkedFeature.h"
#include "collection/summon/TimeLimitedRV.h"
#include "common/names/ItemId.h"
#include "items/currencies/CurrencySO.h"
#include "items/prices/ITransaction.h"
#include "items/rewards/RewardSO.h"

namespace ombrik {

struct GachaBannerModifier;

DESCRIBED_ENUM(SummonType, X1, X10)

// One rarity of a banner: its probability, and what it can give. Gears that the banner lists itself have no table.
struct SummonCategory {
    Ref<RaritySO> Rarity;
    float Percentage = 0;
    bool IsGXP = false;
    Ref<RewardSO> Reward;
    std::vector<std::shared_ptr<ItemDrop>> Drops;  // their percentages count inside the category

    float GetPercentageForDrop(const ItemDrop& drop) const;
    float GetPercentagePerGear() const;
};

// What players summon from: prices, chances and rewards for many summons. Remote tables change it in memory.
class BannerSO : public Asset {
    DESCRIBED_CLASS(BannerSO, Asset)

public:
    static constexpr std::array RaritiesID{"common_rarity", "uncommon_rarity", "rare_rarity", "epic_rarity",
                                           "legendary_rarity"};

    std::string GetLocalizedName() const;
    std::string GetRawLocalizedName() const;
    std::string GetDescription() const;  // names the guaranteed rarities
    std::vector<SummonCategory> GetDropCategories() const;
    void OnSummoned(int amount) const;

    // The price to offer: the first that the player can pay. Minors see a price in gems only if there is no other.
    const std::shared_ptr<ITransaction>& GetFirstPurchasableTransaction(SummonType type) const;
    bool HasSummonPurchasable() const;  // whether the player can pay a price that he is offered
    bool HasFreeSummonPurchasable() const;
    static bool IsGemTransaction(const std::shared_ptr<ITransaction>& transaction);
    std::shared_ptr<ITransaction> GetFirstX1TimedFeature() const;  // an ITimedFeature, or null
    bool HasSpecificCurrency() const { return bool(_token); }

    const Ref<CurrencySO>& Token() const { return _token; }  // may be null
    const std::vector<std::shared_ptr<BannerLinkedFeature>>& Features() const {
        return _bannerLinkedFeatures;
    }
    bool HasLimitedRV() const { return _hasLimitedRV; }
    ombrik::TimeLimitedRV& TimeLimitedRV();
    Color ButtonArtworkColor() const { return _buttonArtworkColor; }
    Color ButtonArtworkGlowColor() const { return _buttonArtworkGlowColor; }

    void ApplyModifier(const GachaBannerModifier& modifier);

    std::string ID;
    ombrik::TransactionLocation TransactionLocation{};
    Ref<ombrik::Screen> Screen;
    std::optional<Color> PageColor;  // of the page behind its portal
    Ref<Sprite> ButtonArtwork;
    Ref<RewardSO> BannerReward;

protected:
    void OnLoaded() override;  // refuses rewards that its page can't show

private:
    void ModifySummonCost(std::vector<std::shared_ptr<ITransaction>>& transactions, int cost) const;
    void ModifyRates(const GachaBannerModifier& modifier) const;
    void ModifyPity(int summons) const;
    void ModifyTimers(const GachaBannerModifier& modifier);

    std::string _nameLocKey;
    Ref<CurrencySO> _token;
    Color _buttonArtworkColor, _buttonArtworkGlowColor;
    // None is empty.
    std::vector<std::shared_ptr<ITransaction>> _summonX1Transactions, _summonX10Transactions;
    std::vector<std::shared_ptr<BannerLinkedFeature>> _bannerLinkedFeatures;
    bool _hasLimitedRV = false;
    std::unique_ptr<ombrik::TimeLimitedRV> _timeLimitedRVReference;
};

namespace BannerUtility {
bool CanTryToShowRV(BannerSO& banner);
bool ShouldShowNotifForBanner(BannerSO& banner);
}  // namespace BannerUtility

}  // namespace ombrik
