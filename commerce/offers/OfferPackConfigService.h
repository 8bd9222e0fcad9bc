#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/names/OfferType.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "items/rewards/Rewards.h"
#include "platform/content/Asset.h"
#include "platform/core/Event.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class ItemService;
class RemoteConfigService;
struct OfferRewardData;
struct ProductReceivedInfo;

// The choices of an offer for which players pick the contents.
struct CustomizableOfferRewards {
    DESCRIBED_RECORD(CustomizableOfferRewards)
    RewardAmountPair BaseReward;
    std::vector<RewardAmountPair> SelectableRewards;
    int SelectionAmount = 0;
};

// Packs of one family come and go by the same rules, and share a popup. A rank or summon pyramid is there on its days of the
// week; a starter pack goes some days after the player has seen it.
DESCRIBED_ENUM(OfferFamily, None, StarterPack, RankPyramid, SummonPyramid, Customizable)

struct OfferPackConfig {
    DESCRIBED_RECORD(OfferPackConfig)
    using Days = std::vector<std::vector<RewardAmountPair>>;

    OfferFamily Family = OfferFamily::None;
    std::string ProductKey;   // in the store
    std::string UnlockTabId;  // the tab of the lobby with which it opens
    Days Rewards;             // one list for each day
    int StockAmount = 1;      // how often it can be claimed; below 1: without limit
    std::optional<ombrik::CustomizableOfferRewards> CustomizableOfferRewards;
};

class OfferPackSO : public Asset {
    DESCRIBED_CLASS(OfferPackSO, Asset)

public:
    void OnLoaded() override;

    OrderedMap<OfferType, OfferPackConfig> Configs;
};

// The offers that players can have, as designers and the remote configuration want them. IOfferService has their rules.
class OfferPackConfigService : public Service {
    DESCRIBED_CLASS(OfferPackConfigService, Service)

public:
    OfferPackConfigService();
    Task<> InitializeAsync() override;

    // Raises a NotFoundError when there is no such offer.
    const OfferPackConfig& GetOfferConfig(OfferType offerType) const { return _configs.at(offerType); }
    bool HasOffer(OfferType offerType) const { return _configs.contains(offerType); }
    OfferFamily FamilyOf(OfferType offerType) const;  // None when there is no such offer
    std::vector<OfferType> GetConfiguredOfferTypes() const;
    std::vector<OfferType> GetConfiguredOfferTypes(OfferFamily family) const;

    // The rewards as they are saved. Empty for an offer whose rewards have options, because options can't be saved.
    using SavedDays = std::vector<std::vector<OfferRewardData>>;
    std::optional<SavedDays> CreateRewardsSnapshot(OfferType offerType) const;
    std::optional<OfferPackConfig::Days> TryCreateRewards(const SavedDays& days) const;

private:
    void ApplyOverrides(const std::string& json);
    void ResolveProducts();
    void OnPurchaseConcluded(const ProductReceivedInfo& product, bool succeeded) const;

    Inject<RemoteConfigService> _remoteConfigService;
    Inject<ItemService> _itemService;
    Ref<OfferPackSO> _settings;
    OrderedMap<OfferType, OfferPackConfig> _configs;
    ScopedConnection _purchases;
};

}  // namespace ombrik
