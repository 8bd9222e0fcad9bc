#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "liveops/conditions/Conditionnal.h"
#include "liveops/conditions/CooldownTracker.h"
#include "liveops/package/CacheSystem.h"
#include "platform/data/Described.h"

namespace ombrik::Tesker {

class ServerFeature;

// What the device keeps of a campaign: its pause, and the chains that the player has begun, as they were then.
struct CampaignCache {
    DESCRIBED_RECORD(CampaignCache)
    void Add(const std::shared_ptr<ServerFeature>& feature);  // unless it is there
    void Remove(const std::shared_ptr<ServerFeature>& feature);
    // One of the same id or type comes instead of the new offer.
    bool IsValid(const ServerFeature& feature) const;

    std::vector<std::string> FeaturesId;
    int CooldownDuration = 0;  // in hours
    DateTime CooldownStartDate;
    std::vector<std::shared_ptr<ServerFeature>> Features;
};

// Offers of one kind that share conditions and a pause. A chain that the player has begun stays as it was, whatever offers
// come later.
class Campaign : public Conditionnal {
public:
    Campaign(std::string id, std::string name);

    const std::string Id;
    const std::string Name;
    std::unordered_set<std::string> OffersId;  // those that it takes

    // Puts the chains that have begun in the place of new offers. Before any feature is made of them.
    void SyncServerFeaturesWithProgression(std::vector<std::shared_ptr<ServerFeature>>& features) const;
    // Whether it takes the feature, and says why not.
    bool SetupFeature(const std::shared_ptr<IFeature>& feature);
    const std::vector<std::shared_ptr<IFeature>>& ActiveFeatures() const { return _activeFeatures; }
    const CampaignCache& GetCachedData() const { return _cache; }

    bool CanUse(ConditionFlags ignored = ConditionFlags::None) override;
    void Reset();

    Event<std::string, std::shared_ptr<IFeature>> ActiveFeatureStatusChanged;

private:
    const std::string& OwnId() const override { return Id; }
    Statuses& StatusesForConditions() override { return ActiveFeatureStatusChanged; }
    bool IsFeatureCompatibleWithCampaign(const IFeature& feature);
    void FollowChain(const std::string& status, const std::shared_ptr<IFeature>& feature);
    void BeginCooldown(int hours, DateTime start);
    void LoadCache();
    void SaveCache() const;

    const CacheSystem _file;
    CampaignCache _cache;
    CooldownTracker _cooldownTracker;
    std::vector<std::shared_ptr<IFeature>> _activeFeatures;
    std::string _featureClass;  // of the first one that was offered
    std::vector<ScopedConnection> _connections;
};

}  // namespace ombrik::Tesker
