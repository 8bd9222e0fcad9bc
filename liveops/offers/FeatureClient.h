#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "liveops/offers/IFeature.h"
#include "platform/core/Task.h"

namespace ombrik::Tesker {

class Campaign;
class FeaturesConfig;
struct ConfigResponse;

// All offers that the service has for this player, from the request of this start, or the last good answer.
class FeatureClient {
public:
    FeatureClient();
    ~FeatureClient();

    Task<> Initialize();
    // Whether an answer was read. Without one the lists are empty, which says nothing about what has ended.
    bool HasConfiguration() const { return _hasConfiguration; }
    // Another number whenever the active features have changed, over reloads too.
    int Version() const { return _version; }

    // Shows what has this trigger and can be used.
    void Trigger(std::string_view trigger);
    // Features whose items are unknown or owned already, or that the game refuses, become invalid.
    void RefreshValidity();
    void ValidateFeatures();  // asks the game alone

    const std::vector<std::shared_ptr<IFeature>>& GetActiveFeatures() const { return _activeFeatures; }
    const std::vector<std::shared_ptr<IFeature>>& GetInvalidFeatures() const { return _invalidFeatures; }
    std::vector<std::shared_ptr<Campaign>> GetCampaigns() const;
    // Null when there is none.
    std::shared_ptr<IFeature> GetFeatureById(std::string_view id) const;
    std::shared_ptr<Item> GetItemById(std::string_view id) const;
    std::shared_ptr<Item> GetItemByName(std::string_view name) const;
    bool ShouldDisplayBadge(const std::shared_ptr<IFeature>& feature) const;

    // Store products that unlock items for good, and these items; empty for others.
    std::vector<std::string> GetNonConsumableSkusByItemName(std::string_view name) const;
    std::vector<std::string> GetNonConsumableItemNamesBySku(std::string_view productId) const;
    bool IsItemNonConsumable(const Item* item) const;

    void ResetCampaigns();

    Event<std::string> EventFired;  // each trigger, in lower case
    Question<bool, std::shared_ptr<IFeature>> CustomFeatureValidation;
    Event<ConfigResponse> RequestCompleted;

private:
    bool _hasConfiguration = false;
    int _version = 0;
    std::vector<std::shared_ptr<IFeature>> _activeFeatures, _invalidFeatures;
};

}  // namespace ombrik::Tesker
