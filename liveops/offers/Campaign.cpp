/*
 * Keeps the offers of a campaign consistent between sessions. The constructor loads the stored
 * pause and the begun chains; SyncServerFeaturesWithProgression then puts those chains in place of
 * rival offers from the service, and SetupFeature takes in the features built from the list. From
 * then on the campaign listens to its features: purchases within a chain, its completion and the
 * start of a pause change the cache, which is written to the file at once.
 */
#include "liveops/offers/Campaign.h"

#include <cxxabi.h>
#include <fmt/format.h>

#include <algorithm>
#include <typeinfo>

#include "liveops/conditions/Conditions.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/offers/FeaturesConfig.h"
#include "liveops/offers/OfferJson.h"
#include "liveops/package/TimeProvider.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik::Tesker {

DESCRIBE(CampaignCache, (FeaturesId, "featuresId"), (CooldownDuration, "cooldownDuration"),
         (CooldownStartDate, "cooldownStartDate"), (Features, "features"))

namespace {

// Gives the readable class name of the object behind the reference. The demangler allocates its
// result with malloc, hence std::free as the deleter; if it fails, the raw type name is used.
std::string ClassOf(const IFeature& feature) {
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(feature).name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : typeid(feature).name();
}

// An offer without conditions or without an end date is never over. The end moment itself already
// counts as over.
bool IsOver(const ServerFeature& feature) {
    const auto& conditions = feature.OfferConditions;
    return conditions && conditions->EndDate.IsSet() && conditions->EndDate <= TimeProvider::Now();
}

}  // namespace

void CampaignCache::Add(const std::shared_ptr<ServerFeature>& feature) {
    if (std::ranges::find(Features, feature) != Features.end()) return;
    Features.push_back(feature);
    FeaturesId.push_back(feature->Id);
}

// Matches by pointer, not by id: another record with the same id leaves both lists as they are.
// Otherwise one id goes with the record, so the lists stay in step.
void CampaignCache::Remove(const std::shared_ptr<ServerFeature>& feature) {
    if (std::erase(Features, std::shared_ptr(feature)) == 0) return;
    if (const auto id = std::ranges::find(FeaturesId, feature->Id); id != FeaturesId.end())
        FeaturesId.erase(id);
}

bool CampaignCache::IsValid(const ServerFeature& feature) const {
    // Stored entries are dereferenced here, so they must not be null; LoadCache drops those that
    // are.
    return std::ranges::find(FeaturesId, feature.Id) == FeaturesId.end() &&
           std::ranges::none_of(Features, [&](const auto& stored) { return stored->Type == feature.Type; });
}

Campaign::Campaign(std::string id, std::string name)
    : Id(std::move(id)),
      Name(std::move(name)),
      _file("teskerlive_campaigns_cache_" + FileNameOf(Name) + ".json") {
    LoadCache();
}

void Campaign::LoadCache() {
    // Starts from empty, so that after an empty file no pause and no chain of an earlier load
    // remains.
    _cache = {};
    Guarded("the campaign " + Name, [&] {
        const std::string text = _file.ReadCache();
        if (!text.empty()) _cache = ReadOfferJson<CampaignCache>(text);
    });
    // Removes chains that have ended, since they would keep new offers away for ever.
    const auto features = _cache.Features;
    // Loops over a copy, as both branches shrink the stored list.
    for (const auto& feature : features) {
        if (!feature)
            std::erase(_cache.Features, nullptr);
        else if (IsOver(*feature))
            _cache.Remove(feature);
    }
    // Ended chains are gone only from memory at this point; the file follows at the next save.
    _cooldownTracker.SetCooldownDurationInHours(_cache.CooldownDuration);
    _cooldownTracker.SetCooldownStartDate(_cache.CooldownStartDate);
}

void Campaign::SaveCache() const {
    Guarded("the campaign " + Name, [&] { _file.UpdateCacheIfNeeded(WriteOfferJson(_cache)); });
}

void Campaign::Reset() {
    Guarded("the campaign " + Name, [&] { _file.DeleteCache(); });
    LoadCache();
}

void Campaign::SyncServerFeaturesWithProgression(
    std::vector<std::shared_ptr<ServerFeature>>& features) const {
    if (_cache.Features.empty()) return;
    // Null entries and offers of other campaigns stay. With offers A and B of this campaign and a
    // stored chain that has the id of A but another type than B, A is dropped and the list ends as
    // B, then the stored chain.
    std::erase_if(features, [&](const auto& feature) {
        return feature && feature->Campaign == Name && !_cache.IsValid(*feature);
    });
    features.insert(features.end(), _cache.Features.begin(), _cache.Features.end());
}

bool Campaign::CanUse(ConditionFlags ignored) {
    // The pause is asked about only if the conditions allow the use.
    return Conditionnal::CanUse(ignored) &&
           !_cooldownTracker.IsInCooldown(TimeProvider::Now(), _errorMessage);
}

bool Campaign::IsFeatureCompatibleWithCampaign(const IFeature& feature) {
    const std::string name = ClassOf(feature);
    if (_featureClass.empty()) _featureClass = name;
    if (name == _featureClass) return true;
    Log::Warning(
        fmt::format("All features in a campaign should be of the same type. For campaign {}, it should be {}",
                    Name, _featureClass));
    // Cuts off the namespace: "ombrik::Tesker::Offer" becomes "Offer". Without a colon, npos plus
    // one wraps to 0 and the whole name stays.
    Log::Warning(fmt::format("Trying to add a feature {} incompatible with campaign {}",
                             name.substr(name.rfind(':') + 1), Name));
    return false;
}

bool Campaign::SetupFeature(const std::shared_ptr<IFeature>& feature) {
    if (!IsFeatureCompatibleWithCampaign(*feature)) return false;
    // A chain that has begun stays, even if the service lists only newer ones.
    const bool hasBegun = std::ranges::find(_cache.FeaturesId, feature->Id) != _cache.FeaturesId.end();
    if (!hasBegun && !OffersId.contains(feature->Id)) {
        Log::Warning(fmt::format("Trying to add feature {} to a campaign that does not have this feature",
                                 feature->Id));
        return false;
    }
    // The handlers below capture this, so their connections are members and go away with the
    // campaign.
    _activeFeatures.push_back(feature);
    _connections.push_back(feature->StatusChanged.Add(
        [this](auto status, auto changed) { ActiveFeatureStatusChanged.Raise(status, changed); }));
    if (std::dynamic_pointer_cast<NPO>(feature)) {
        _connections.push_back(
            feature->StatusChanged.Add([this](auto status, auto changed) { FollowChain(status, changed); }));
    }
    if (const auto purchases = feature->GetCondition<PurchaseConditions>()) {
        _connections.push_back(
            purchases->CooldownStarted.Add([this](int hours, DateTime start) { SetCooldown(hours, start); }));
    }
    return true;
}

void Campaign::FollowChain(const std::string& status, const std::shared_ptr<IFeature>& feature) {
    // The cast can't fail, since SetupFeature connects this handler only to an NPO.
    const auto& record = std::dynamic_pointer_cast<NPO>(feature)->Server;
    // The first purchase in a chain stores its record, and later ones find it there. Other
    // statuses return early and cause no write.
    if (status == FeatureSetStatus::SubFeaturePurchaseSuccess)
        _cache.Add(record);
    else if (status == NPOStatus::NPOCompleted)
        _cache.Remove(record);
    else
        return;
    SaveCache();
}

void Campaign::SetCooldown(int hours, DateTime start) {
    // The tracker serves the running game; the copy in the cache restores the pause at the next
    // load.
    _cooldownTracker.SetCooldownDurationInHours(hours);
    _cooldownTracker.SetCooldownStartDate(start);
    _cache.CooldownDuration = hours;
    _cache.CooldownStartDate = start;
    SaveCache();
}

}  // namespace ombrik::Tesker
