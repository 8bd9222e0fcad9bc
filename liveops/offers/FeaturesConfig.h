#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "liveops/conditions/Conditions.h"
#include "liveops/offers/Reward.h"
#include "liveops/offers/Spin.h"
#include "liveops/payments/Prices.h"
#include "platform/content/Asset.h"
#include "platform/data/OrderedMap.h"
#include "sdk_bridge/TransactionTypes.h"

namespace ombrik::Tesker {

class Campaign;
class IFeature;

// An offer as the service describes it. Campaigns keep these records for chains that have begun.
class ServerFeature : public Described,
                      public FeatureVisual,
                      public std::enable_shared_from_this<ServerFeature> {
    DESCRIBED_CLASS(ServerFeature, Described)

public:
    // Creates the offer that players see.
    virtual std::shared_ptr<IFeature> ToValidFormat() = 0;

    std::optional<Conditions> OfferConditions;
    std::string Id;
    std::string Name;
    std::string TechName;
    std::vector<std::string> Triggers;
    int Multiplier = 1;
    std::string Campaign;  // its name
    std::string Type;

protected:
    void ConvertToValidFormat(IFeature& feature) const;
};

class ServerOffer : public ServerFeature {  // "1PO"
    DESCRIBED_CLASS(ServerOffer, ServerFeature)

public:
    std::shared_ptr<IFeature> ToValidFormat() override;

    std::shared_ptr<Tesker::Reward> Reward;
    std::shared_ptr<IPrice> Price;
};

class ServerNPO : public ServerFeature {  // "2PO", "3PO", "NPO"
    DESCRIBED_CLASS(ServerNPO, ServerFeature)

public:
    std::shared_ptr<IFeature> ToValidFormat() override;
    // Empty, since a set is offered as a whole.
    std::vector<std::shared_ptr<IFeature>> GetFeature() const { return {}; }

    std::vector<std::shared_ptr<ServerFeature>> Features;
    bool OnePurchaseOnly = false;
    bool IsChained = false;
    bool IsEndless = false;
    std::shared_ptr<IPrice> BuyAllPrice;
};

class ServerSpin : public ServerFeature {  // "SPIN"
    DESCRIBED_CLASS(ServerSpin, ServerFeature)

public:
    std::shared_ptr<IFeature> ToValidFormat() override;

    std::vector<int> Probabilities;
    std::vector<std::shared_ptr<Reward>> Rewards;
    Tesker::SpinType SpinType = Tesker::SpinType::SPIN_FIRST;
    std::shared_ptr<IPrice> SpinPrice;
    std::shared_ptr<IPrice> RerollPrice;
    int RerollLimit = 0;
};

class ServerSpinSet : public ServerFeature {  // "SPIN_SET"
    DESCRIBED_CLASS(ServerSpinSet, ServerFeature)

public:
    std::shared_ptr<IFeature> ToValidFormat() override;

    std::vector<std::shared_ptr<ServerSpin>> Features;
};

struct ServerCampaign {
    DESCRIBED_RECORD(ServerCampaign)
    std::shared_ptr<Tesker::Campaign> ToValidFormat() const;

    std::string Id;
    std::string Name;
    std::vector<std::string> OfferIds;
    std::optional<Conditions> CampaignConditions;
};

// The remote configuration for which an answer was made.
struct TeskerConfig {
    DESCRIBED_RECORD(TeskerConfig)
    std::string ConfigurationId;
    std::string SegmentIds;
    std::string AbTestIds;
    std::string CohortIds;
    std::string CohortNames;
    std::string TreatmentIds;
    std::string VersionNumber;
};

// Store products that unlock items for good, and the names of these items.
struct NonConsumableProductToItems {
    DESCRIBED_RECORD(NonConsumableProductToItems)
    OrderedMap<std::string, std::vector<std::string>> Ios;
    OrderedMap<std::string, std::vector<std::string>> Android;
};

// One answer of the service.
struct FeaturesConfig {
    DESCRIBED_RECORD(FeaturesConfig)
    std::vector<std::shared_ptr<Item>> Items;
    std::vector<std::shared_ptr<ServerFeature>> Offers;
    TeskerConfig Config;
    std::vector<ServerCampaign> Campaigns;
    Tesker::NonConsumableProductToItems NonConsumableProductToItems;
};

DESCRIBED_ENUM(ItemType, CURRENCY, ITEM, PRODUCT)

// An item as the service describes it.
struct ItemConfig {
    DESCRIBED_RECORD(ItemConfig)
    std::string Id;
    std::string Name;
    std::string Description;
    std::string Sprite;
    ItemType Type = ItemType::CURRENCY;
};

// An answer that comes with the game, for a first start without a network: assets/liveops/Offers.json. It has
// the same format as those of the service.
class OffersConfigSO : public Asset {
    DESCRIBED_CLASS(OffersConfigSO, Asset)

public:
    const std::string& OffersConfig() const { return _offersConfig; }
    void CacheOffersData(std::string text) { _offersConfig = std::move(text); }
    void ClearCache() { _offersConfig.clear(); }

private:
    void OnLoaded() override;

    Json _items, _offers, _config, _campaigns, _nonConsumableProductToItems;
    std::string _offersConfig;
};

}  // namespace ombrik::Tesker
