/*
 * Turns the offer configuration into live features and decides which of them may be shown.
 * Initialize fetches an answer and tries the texts in turn until Process can read one; items are
 * taken first, then campaigns, then offers, as each needs the ones before. Features are sorted
 * into active and invalid ones, and later checks can only move them from active to invalid.
 * Trigger offers a game event to the active features whose campaign allows it. Each change of the
 * set gives the client a new version number.
 */
#include "liveops/offers/FeatureClient.h"

#include <fmt/format.h>

#include <algorithm>

#include "liveops/offers/Campaign.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/offers/FeaturesConfig.h"
#include "liveops/offers/OfferJson.h"
#include "liveops/package/TeskerLiveSettings.h"
#include "liveops/payments/NonConsumablesHelper.h"
#include "liveops/tracking/OfferEvents.h"
#include "platform/core/Log.h"
#include "platform/data/TextCase.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker {

namespace {

// Returns a copy of the value. A missing key gives an empty value, thus a null pointer or an empty
// list, which callers rely on.
template <class Map>
typename Map::mapped_type Find(const Map& map, std::string_view key) {
    const auto found = map.find(key);
    return found == map.end() ? typename Map::mapped_type() : found->second;
}

// A service may say more than this version understands, but whoever writes offers wants to know.
void NameUnknownMembers(const std::string& source, std::string_view payload) {
    // Reads the payload a second time with strict rules and drops the result, so an unknown member
    // causes a warning but never rejects the configuration.
    auto options = OfferReadOptions();
    options.RefuseUnknown = true;
    options.TypeKey = "type";
    try {
        FeaturesConfig config;
        JsonReader(options).Read(config, Json::Parse(payload, {.AllowComments = true}));
    } catch (const JsonError& error) {
        Log::Warning(fmt::format("{}: {}", source, error.what()));
    }
}

// The step that spoils an offer, or the offer itself.
std::string FindFault(IFeature& feature) {
    // Only the first faulty step is named. Null steps are passed over, and a set without a faulty
    // step is named itself.
    if (const auto* set = dynamic_cast<const FeatureSet*>(&feature))
        for (const auto& step : set->Features)
            if (step && !step->IsDataValid()) return step->Id;
    return feature.Id;
}

}  // namespace

FeatureClient::FeatureClient()
    : _cache("teskerlive_local_offers_cache.json", TeskerLiveSettings::Load()->OffersConfig->OffersConfig()) {
    HasChanged();
}

void FeatureClient::HasChanged() {
    // The counter is shared by all clients, so a new client doesn't repeat the number of an
    // earlier one.
    static int versions = 0;
    _version = ++versions;
}

Task<> FeatureClient::Initialize() {
    // Kept as a member because Process passes it to listeners and to tracking, whichever text is
    // used in the end.
    _configResponse = co_await ConfigLoader::GetConfigAsync(_urlHandler.GetURL());
    const auto packaged = TeskerLiveSettings::Load()->OffersConfig->OffersConfig();
    // The first readable text wins. A text that can't be read leaves the client unchanged, since
    // Process parses into a local object before it stores anything.
    for (const ConfigText& each : TextsToTry(*_configResponse, _cache, packaged))
        if (Process(each)) co_return;
    Log::Error("TeskerLive: No cache or default data found");
}

bool FeatureClient::Process(const ConfigText& answer) {
    FeaturesConfig config;
    try {
        config = ReadOfferJson<FeaturesConfig>(answer.Text);
    } catch (const JsonError& error) {
        Log::Error(fmt::format("TeskerLive: unable to deserialize the config. using a default one\n{}: {}",
                               answer.Source, error.what()));
        return false;
    }
    _payload = answer.Text;
    NameUnknownMembers(answer.Source, _payload);
    // Stores only an answer that could be read, since it replaces the last good one.
    Guarded("the last offers", [&] { _cache.UpdateCacheIfNeeded(_payload); });
    _hasConfiguration = true;
    // Items must come before offers, because InitializeFeature looks them up.
    TakeItems(config);
    TakeOffers(config);
    // The version changes before the event, so its listeners already see the new one.
    HasChanged();

    RequestCompleted.Raise(*_configResponse);
    Grindle::AddTANSessionContextParameter("offer_cohort_id", config.Config.CohortIds);
    Grindle::AddTANSessionContextParameter("offer_ab_test_id", config.Config.AbTestIds);
    AnalyticsTracker::TrackOfferConfigStatus(_configResponse, TeskerLiveSettings::Version);
    return true;
}

void FeatureClient::TakeItems(const FeaturesConfig& config) {
    for (const auto& item : config.Items) {
        if (!item) continue;
        // The first item with a given id or name stays; later duplicates are ignored.
        _itemsById.try_emplace(item->Id, item);
        _itemsByName.try_emplace(item->Name, item);
    }
    _nonConsumables.SkuToItems = config.NonConsumableProductToItems.Android;
    for (const auto& [sku, items] : _nonConsumables.SkuToItems) {
        // Builds the reverse lookup. If S1 holds A and B, and S2 holds only A, then A leads to S1
        // and S2, and B to S1.
        for (const std::string& item : items) _nonConsumables.ItemToSkus[item].push_back(sku);
    }
}

void FeatureClient::TakeOffers(const FeaturesConfig& config) {
    // A copy, as each campaign replaces entries of it with its own begun chains.
    std::vector<std::shared_ptr<ServerFeature>> offers = config.Offers;
    for (const ServerCampaign& record : config.Campaigns) {
        const auto campaign = record.ToValidFormat();
        // All campaigns must have done this, and be in the map, before the loop below builds
        // features that look for them.
        campaign->SyncServerFeaturesWithProgression(offers);
        if (campaign->Name.empty())
            Log::Error("TeskerLive: Campaign name is null or empty");
        else
            _campaigns.insert_or_assign(campaign->Name, campaign);
    }
    for (const auto& offer : offers) {
        if (offer) Guarded("The offer " + offer->Id, [&] { InitializeFeature(offer->ToValidFormat()); });
    }
}

void FeatureClient::InitializeFeature(const std::shared_ptr<IFeature>& feature) {
    // Without any items in the configuration the entries are left as they are, rather than filled
    // with null.
    if (!_itemsById.empty()) feature->SetupItems([this](const std::string& id) { return GetItemById(id); });
    bool isActive = feature->IsDataValid();
    if (!isActive) {
        Log::Warning(
            fmt::format("TeskerLive: \"{}\" is no offer: \"{}\" needs a trigger, a whole price and a reward",
                        feature->Id, FindFault(*feature)));
    }
    // An offer that names no campaign needs none. Faulty data is kept from SetupFeature, so it
    // can't set the class that a campaign expects.
    if (isActive && !feature->Campaign.empty()) {
        const auto campaign = Find(_campaigns, feature->Campaign);
        isActive = campaign && campaign->SetupFeature(feature);
        if (isActive) feature->CampaignId = campaign->Id;
        if (!campaign) {
            Log::Warning(fmt::format("TeskerLive: Campaign {} not found for feature {}", feature->Campaign,
                                     feature->Name));
        }
    }
    if (isActive) {
        _activeFeatures.push_back(feature);
        // Of two offers with the same id both are active, but only the first is found by it.
        _featuresById.try_emplace(feature->Id, feature);
    } else {
        feature->InvalidateFeature();
        _invalidFeatures.push_back(feature);
    }
}

void FeatureClient::Keep(const std::function<bool(const std::shared_ptr<IFeature>&)>& isValid) {
    // A copy, since listeners may change the list.
    const auto features = _activeFeatures;
    // Growth of this list is the sign that something was rejected; without it the lookup and the
    // version stay as they are.
    const std::size_t before = _invalidFeatures.size();
    for (auto feature = features.rbegin(); feature != features.rend(); ++feature) {
        // A feature that is already invalid is skipped, so it isn't listed twice.
        if ((*feature)->Status() == FeatureStatus::InvalidData || isValid(*feature)) continue;
        _invalidFeatures.push_back(*feature);
        (*feature)->InvalidateFeature();
    }
    if (_invalidFeatures.size() == before) return;
    std::erase_if(_activeFeatures,
                  [](const auto& each) { return each->Status() == FeatureStatus::InvalidData; });
    // Rebuilt rather than trimmed: when the first of two offers with the same id goes, the second
    // takes its place in the lookup.
    _featuresById.clear();
    for (const auto& feature : _activeFeatures) _featuresById.try_emplace(feature->Id, feature);
    HasChanged();
}

// The full check, which also needs known items and looks at what the player owns. ValidateFeatures
// only asks the custom validation again.
void FeatureClient::RefreshValidity() {
    Keep([this](const auto& feature) { return IsValid(feature); });
}

void FeatureClient::ValidateFeatures() {
    Keep([this](const auto& feature) { return IsAccepted(feature); });
}

bool FeatureClient::IsAccepted(const std::shared_ptr<IFeature>& feature) const {
    // No answer counts as consent.
    return CustomFeatureValidation.Ask(feature).value_or(true);
}

bool FeatureClient::IsValid(const std::shared_ptr<IFeature>& feature) const {
    if (!IsAccepted(feature)) return false;
    // Collects the entries that can be bought only once. An offer without such entries is accepted
    // without a look at earlier purchases.
    std::vector<ItemToQuantity> forGood;
    for (const ItemToQuantity& entry : feature->GetAllFeatureItems()) {
        const auto item = GetItemById(entry.ItemId);
        if (!item) {
            Log::Error(fmt::format("TeskerLive: Item {} not found in the config", entry.ItemId));
            Log::Warning(fmt::format("\"{}\" is no offer without it.", feature->Id));
            return false;
        }
        if (IsItemNonConsumable(item.get())) forGood.push_back(entry);
    }
    if (forGood.empty() || !NonConsumablesHelper::HasItemPurchased(forGood)) return true;
    Log::Information(
        fmt::format("TeskerLive feature {} : Non consumable Items are already owned", feature->Name));
    return false;
}

bool FeatureClient::CanCampaignBeUsed(const IFeature& feature) const {
    const auto campaign = Find(_campaigns, feature.Campaign);
    // An empty or unknown campaign name blocks nothing.
    return !campaign || campaign->CanUse();
}

void FeatureClient::Trigger(std::string_view trigger) {
    if (_activeFeatures.empty()) return;
    // Lowered here because HasTrigger expects it.
    const std::string name = ToLower(trigger);
    // Raised before the list is copied, so changes made by its listeners count. With no active
    // feature even this event is left out.
    EventFired.Raise(name);
    const auto features = _activeFeatures;  // a copy, since showing one may make others invalid
    for (const auto& feature : features) {
        // Checked again for each one, since a feature shown earlier in this loop may have made it
        // invalid.
        if (feature->Status() != FeatureStatus::InvalidData && CanCampaignBeUsed(*feature))
            feature->TryTrigger(name, false);
    }
}

std::vector<std::shared_ptr<Campaign>> FeatureClient::GetCampaigns() const {
    std::vector<std::shared_ptr<Campaign>> campaigns;
    for (const auto& [name, campaign] : _campaigns) campaigns.push_back(campaign);
    return campaigns;
}

std::shared_ptr<IFeature> FeatureClient::GetFeatureById(std::string_view id) const {
    return Find(_featuresById, id);
}
std::shared_ptr<Item> FeatureClient::GetItemById(std::string_view id) const { return Find(_itemsById, id); }
std::shared_ptr<Item> FeatureClient::GetItemByName(std::string_view name) const {
    return Find(_itemsByName, name);
}

bool FeatureClient::ShouldDisplayBadge(const std::shared_ptr<IFeature>& feature) const {
    // The feature ignores its frequency limit for a badge, but the campaign is asked with all its
    // conditions and its pause.
    return CanCampaignBeUsed(*feature) && feature->ShouldDisplayBadges();
}

std::vector<std::string> FeatureClient::GetNonConsumableSkusByItemName(std::string_view name) const {
    return Find(_nonConsumables.ItemToSkus, name);
}
std::vector<std::string> FeatureClient::GetNonConsumableItemNamesBySku(std::string_view productId) const {
    return Find(_nonConsumables.SkuToItems, productId);
}
bool FeatureClient::IsItemNonConsumable(const Item* item) const {
    // The lookup goes by item name, not by id, and a null item is never non-consumable.
    return item && _nonConsumables.ItemToSkus.contains(item->Name);
}

void FeatureClient::ResetCampaigns() {
    for (const auto& [name, campaign] : _campaigns) {
        // Clears the stored pause and chains, then the conditions. Features that are already
        // active stay in the lists.
        campaign->Reset();
        for (const auto& condition : campaign->Conditions) condition->Reset();
    }
}

}  // namespace ombrik::Tesker
