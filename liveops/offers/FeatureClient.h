#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "liveops/offers/IFeature.h"
#include "liveops/package/CacheSystem.h"
#include "liveops/package/ConfigLoader.h"
#include "platform/core/Announcement.h"
#include "platform/core/Task.h"
#include "platform/data/OrderedMap.h"

namespace ombrik::Tesker {

class Campaign;
struct FeaturesConfig;

// All offers that the service has for this player: the answer of this start, or else the last one that can be read.
class FeatureClient {
public:
    FeatureClient();

    Task<> Initialize();
    // Whether an answer was read. Without one the lists are empty, and nothing can be said about offers that have ended.
    bool HasConfiguration() const { return _hasConfiguration; }
    // Changes whenever the active features have changed, even by a reload.
    int Version() const { return _version; }
    const std::optional<Tesker::ConfigResponse>& ConfigResponse() const { return _configResponse; }
    const std::string& Payload() const { return _payload; }  // the text that was read

    // Shows the features with this trigger that can be used.
    void Trigger(std::string_view trigger);
    // Makes features invalid whose items are unknown or owned already, or which the game refuses.
    void RefreshValidity();
    void ValidateFeatures();  // only asks the game

    const std::vector<std::shared_ptr<IFeature>>& GetActiveFeatures() const { return _activeFeatures; }
    const std::vector<std::shared_ptr<IFeature>>& GetInvalidFeatures() const { return _invalidFeatures; }
    std::vector<std::shared_ptr<Campaign>> GetCampaigns() const;
    // Null when there is none.
    std::shared_ptr<IFeature> GetFeatureById(std::string_view id) const;  // an active one
    std::shared_ptr<Item> GetItemById(std::string_view id) const;
    std::shared_ptr<Item> GetItemByName(std::string_view name) const;
    bool ShouldDisplayBadge(const std::shared_ptr<IFeature>& feature) const;

    // Store products that unlock items for good, and the names of these items; empty for other products and items.
    std::vector<std::string> GetNonConsumableSkusByItemName(std::string_view name) const;
    std::vector<std::string> GetNonConsumableItemNamesBySku(std::string_view productId) const;
    bool IsItemNonConsumable(const Item* item) const;

    void ResetCampaigns();

    Announcement<std::string> EventFired;  // with the trigger in lower case
    Question<bool, std::shared_ptr<IFeature>> CustomFeatureValidation;
    Announcement<Tesker::ConfigResponse> RequestCompleted;

private:
    bool Process(const ConfigText& answer);  // false if it can't be read
    void TakeItems(const FeaturesConfig& config);
    void TakeOffers(const FeaturesConfig& config);
    void InitializeFeature(const std::shared_ptr<IFeature>& feature);
    // Moves all other features to the invalid ones.
    void Keep(const std::function<bool(const std::shared_ptr<IFeature>&)>& isValid);
    bool IsAccepted(const std::shared_ptr<IFeature>& feature) const;  // whether the game accepts it
    bool IsValid(const std::shared_ptr<IFeature>& feature) const;
    bool CanCampaignBeUsed(const IFeature& feature) const;
    void HasChanged();

    CacheSystem _cache;
    OfferUrlHandler _urlHandler;
    std::optional<Tesker::ConfigResponse> _configResponse;
    std::string _payload;
    bool _hasConfiguration = false;
    int _version = 0;
    std::vector<std::shared_ptr<IFeature>> _activeFeatures, _invalidFeatures;
    OrderedMap<std::string, std::shared_ptr<IFeature>> _featuresById;
    OrderedMap<std::string, std::shared_ptr<Campaign>> _campaigns;  // by name
    OrderedMap<std::string, std::shared_ptr<Item>> _itemsById, _itemsByName;
    struct NonConsumableMapping {
        OrderedMap<std::string, std::vector<std::string>> SkuToItems, ItemToSkus;
    };
    NonConsumableMapping _nonConsumables;
};

}  // namespace ombrik::Tesker
