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

// What the device stores of a campaign: its pause, and the chains that the player has begun, in the state of that time.
struct CampaignCache {
    DESCRIBED_RECORD(CampaignCache)
    void Add(const std::shared_ptr<ServerFeature>& feature);  // does nothing if it is there
    void Remove(const std::shared_ptr<ServerFeature>& feature);
    // False if a stored offer with the same id or type takes the place of the new one.
    bool IsValid(const ServerFeature& feature) const;

    std::vector<std::string> FeaturesId;
    int CooldownDuration = 0;  // in hours
    DateTime CooldownStartDate;
    std::vector<std::shared_ptr<ServerFeature>> Features;
};

// Offers of one kind that share conditions and a pause. A chain that the player has begun stays as it was,
// even if the service sends other offers later.
class Campaign : public Conditionnal {
public:
    Campaign(std::string id, std::string name);

    const std::string Id;
    const std::string Name;
    std::unordered_set<std::string> OffersId;  // the offers that belong to it

    // Replaces new offers by chains that have begun. Call it before features are made of them.
    void SyncServerFeaturesWithProgression(std::vector<std::shared_ptr<ServerFeature>>& features) const;
    // Adds the feature. False, with the reason in the log, if it doesn't belong to the campaign.
    bool SetupFeature(const std::shared_ptr<IFeature>& feature);
    const CampaignCache& GetCachedData() const { return _cache; }

    bool CanUse(ConditionFlags ignored = ConditionFlags::None) override;
    void Reset();

    Event<std::string, std::shared_ptr<IFeature>> ActiveFeatureStatusChanged;

private:
    const std::string& OwnId() const override { return Id; }
    Statuses& StatusesForConditions() override { return ActiveFeatureStatusChanged; }
    bool IsFeatureCompatibleWithCampaign(const IFeature& feature);
    void FollowChain(const std::string& status, const std::shared_ptr<IFeature>& feature);
    void SetCooldown(int hours, DateTime start);
    void LoadCache();
    void SaveCache() const;

    const CacheSystem _file;
    CampaignCache _cache;
    CooldownTracker _cooldownTracker;
    std::vector<std::shared_ptr<IFeature>> _activeFeatures;
    std::string _featureClass;  // of the first feature that was added
    std::vector<ScopedConnection> _connections;
};

}  // namespace ombrik::Tesker
