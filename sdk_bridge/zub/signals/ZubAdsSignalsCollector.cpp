/*
 * Follows each ad from its request to its closing and turns this into signals for the network. The
 * On... methods keep the state of the newest ad in _latest, one slot for each placement; OnLoaded
 * and OnClosed also pass an entry to Note, which merges it by impression into two histories.
 * OnImpression, OnClicked, OnReview and OnIncident only leave values in the slot for OnClosed to
 * pick up, so they have to come before it. Histories, revenue and clicks are written to the
 * preferences and read back by the constructor. AddTo writes the whole state into the signals.
 */
#include "sdk_bridge/zub/signals/ZubAdsSignalsCollector.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/TextCase.h"
#include "sdk_bridge/Analytics.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/zub/ZubLogger.h"
#include "sdk_bridge/zub/signals/ZubSignalsHelper.h"

namespace ombrik {

DESCRIBE(ZubAdData, Id, Placement, AdNetwork, Cpm, CreativeId, ReviewCreativeId, IsShown, IsClicked, Duration,
         IsSkipped, Date, PromotedAppId)
DESCRIBE(ZubAdsAmount, FsAmount, RvAmount)

namespace {

using Helper = ZubSignalsHelper;

// Indexed by Placement, like ClickKeys and _latest, so the order must stay Fs, then Rv.
constexpr std::array<const char*, 2> PlacementNames{"fs", "rv"};
constexpr std::array<const char*, 2> ClickKeys{"fs_click_count_key", "rv_click_count_key"};
constexpr const char* FirstAdsKey = "first_ad_sessions_key";
constexpr const char* PreviousAdsKey = "prev_ad_session_key";
constexpr const char* RevenueKey = "total_ads_revenue_key";

// Nothing stored gives an empty list.
std::vector<ZubAdData> LoadAds(const char* key) {
    std::vector<ZubAdData> ads;
    const std::string text = Preferences::GetText(key);
    if (!text.empty())
        Guarded(key, [&] {
            const Json list = Json::Parse(text);
            for (const Json& each : list.AsArray()) JsonReader().Read(ads.emplace_back(), each);
        });
    // Cuts from the end, so the earliest entries stay.
    if (ads.size() > ZubAdsSignalsCollector::SESSION_CAPACITY)
        ads.resize(ZubAdsSignalsCollector::SESSION_CAPACITY);
    return ads;
}

// Writes the described fields and not the result of Describe, which lacks the Id. After a restart
// the Id is still needed to merge new events into the first ads.
void SaveAds(const char* key, const auto& ads) {
    Json::Array list;
    for (const ZubAdData& ad : ads) list.push_back(JsonWriter().Write(ad));
    Preferences::SetText(key, Json(std::move(list)).ToText());
}

Json DescribeAll(const auto& ads) {
    Json::Array list;
    for (const ZubAdData& ad : ads) list.push_back(ad.Describe());
    return list;
}

// Returns false if no entry has this Id; the caller then decides whether there is room for a new
// one.
bool MergeInto(auto& ads, const ZubAdData& ad) {
    const auto known = std::ranges::find(ads, ad.Id, &ZubAdData::Id);
    if (known == ads.end()) return false;
    known->MergeWith(ad);
    return true;
}

}  // namespace

Json ZubAdData::Describe() const {
    // Keeps three states apart: true gives 1, false gives 0, and an unknown flag stays without a
    // value.
    const auto toNumber = [](const std::optional<bool>& value) {
        return value ? std::optional<int>(*value) : std::nullopt;
    };
    Json map = Json::Members();
    map.Set("placement", Placement);
    Helper::Skip(map, "crea_id", CreativeId);
    Helper::Skip(map, "review_crea_id", ReviewCreativeId);
    Helper::Skip(map, "ad_network", AdNetwork);
    Helper::Skip(map, "cpm", Cpm);
    Helper::Skip(map, "date", Date);
    Helper::Skip(map, "duration", Duration);
    map.Set("is_shown", IsShown ? 1 : 0);
    Helper::Skip(map, "is_clicked", toNumber(IsClicked));
    Helper::Skip(map, "is_skipped", toNumber(IsSkipped));
    Helper::Skip(map, "promoted_app_id", PromotedAppId);
    return map;
}

void ZubAdData::MergeWith(const ZubAdData& newer) {
    // A member counts as unknown while it equals its default. For the optional ones that is "no
    // value", so a Cpm of 0 or an IsClicked of false is known and stays. Example: an ad loaded
    // with a Cpm of 2.5 and closed with 3.1 keeps 2.5, but gets IsClicked and Duration from the
    // closing, as OnLoaded leaves them unset.
    const auto fill = [&](auto ZubAdData::*member) {
        if (this->*member == std::decay_t<decltype(this->*member)>()) this->*member = newer.*member;
    };
    fill(&ZubAdData::AdNetwork);
    fill(&ZubAdData::Cpm);
    fill(&ZubAdData::CreativeId);
    fill(&ZubAdData::ReviewCreativeId);
    fill(&ZubAdData::IsClicked);
    fill(&ZubAdData::Duration);
    fill(&ZubAdData::IsSkipped);
    fill(&ZubAdData::PromotedAppId);
    // These two are overwritten: the closing replaces the date of the load and turns IsShown from
    // false to true.
    Date = newer.Date;
    IsShown = newer.IsShown;
}

// The list of the previous session has to be read here, before the first Note overwrites its key
// with the ads of this session. It is kept as finished JSON since it no longer changes. If a
// session notes no ad, the key still holds the list of an earlier one.
ZubAdsSignalsCollector::ZubAdsSignalsCollector()
    : _totalRevenue(Helper::Load<ZubAdsAmount>(RevenueKey)),
      _firstSessionAdsList(LoadAds(FirstAdsKey)),
      _prevSessionAdsList(DescribeAll(LoadAds(PreviousAdsKey))) {
    // Only the clicks are restored into the slots; load index and session revenue start anew.
    for (const Placement placement : {Fs, Rv})
        _latest[placement].ClickCount = Preferences::GetInt(ClickKeys[placement]);
    RefreshPurchases();
}

void ZubAdsSignalsCollector::OnLoadRequest(Placement placement, const AdAnalyticsInfo& ad) {
    ++_loadRequestCount;
    // _currentAdId is shared by both placements and holds the newest request of either, while each
    // slot keeps its own.
    _currentAdId = _latest[placement].ImpressionId = ad.ImpressionId;
}

void ZubAdsSignalsCollector::OnLoaded(Placement placement, const AdLoadedEventAnalyticsInfo& ad) {
    // Starts at 1, so after the first load it is 2.
    ++_latest[placement].LoadIndex;
    // IsClicked, Duration and IsSkipped stay unset, so that MergeWith can fill them in when the ad
    // closes.
    Note({.Id = ad.ImpressionId,
          .Placement = PlacementNames[placement],
          .AdNetwork = ad.AdNetworkName,
          .Cpm = placement == Fs ? ad.InterstitialCpm : ad.RewardedVideoCpm,
          .CreativeId = ad.Creative,
          .Date = Helper::DateText(Clock::UtcNow())});
}

void ZubAdsSignalsCollector::OnImpression(const ImpressionAnalyticsInfo& ad) {
    // Without a revenue the slot keeps its old value. The revenue is held in Cpm and is added to
    // the sums only in OnClosed.
    if (!ad.Revenue) return;
    if (ad.AdUnitFormat == ImpressionAdUnitFormat::Interstitial) _latest[Fs].Cpm = *ad.Revenue;
    if (ad.AdUnitFormat == ImpressionAdUnitFormat::RewardedVideo) _latest[Rv].Cpm = *ad.Revenue;
}

void ZubAdsSignalsCollector::OnShown(Placement placement) {
    // Click and review belong to a single showing. Without this reset OnClosed would write those
    // of the ad before into the new entry.
    _latest[placement].IsClicked = false;
    _latest[placement].ReviewCreativeId.clear();
    if (placement == Rv) _isRvSkipped = false;
}

void ZubAdsSignalsCollector::OnClicked(Placement placement) {
    _latest[placement].IsClicked = true;
    ++_latest[placement].ClickCount;
}

void ZubAdsSignalsCollector::OnClosed(Placement placement, const AdClosedEventAnalyticsInfo& ad) {
    Latest& latest = _latest[placement];
    // A missing reward counts as skipped.
    _isRvSkipped = !ad.AdReward.value_or(false);  // an interstitial sets it too
    const ZubAdData closed{.Id = ad.ImpressionId,
                           .Placement = PlacementNames[placement],
                           .AdNetwork = ad.AdNetworkName,
                           .Cpm = latest.Cpm,
                           .CreativeId = ad.Creative,
                           .ReviewCreativeId = latest.ReviewCreativeId,
                           .IsShown = true,
                           .IsClicked = latest.IsClicked,
                           .Duration = ad.AdDuration / 1000,
                           .IsSkipped = placement == Rv && _isRvSkipped,
                           .Date = Helper::DateText(Clock::UtcNow()),
                           .PromotedAppId = latest.PromotedAppId};
    // If no new revenue was reported for this impression, that of the last one is added again.
    latest.SessionRevenue += latest.Cpm;
    (placement == Fs ? _totalRevenue.FsAmount : _totalRevenue.RvAmount) += latest.Cpm;
    // The entry above already has its copy. Clearing it here keeps the app from being credited to
    // the next ad of this placement.
    latest.PromotedAppId.clear();
    // Normally meets the entry that OnLoaded made for the same impression and completes it;
    // otherwise it adds a new one.
    Note(closed);
    Helper::Save(RevenueKey, _totalRevenue);
    // Clicks are counted in OnClicked but stored here, when the ad closes.
    Preferences::SetInt(ClickKeys[placement], latest.ClickCount);
    RefreshPurchases();
}

void ZubAdsSignalsCollector::OnReview(Placement placement, const AdReviewAnalyticsInfo& review) {
    _latest[placement].ReviewCreativeId = review.AdReviewCreativeId;
}

void ZubAdsSignalsCollector::OnIncident(const AdIncidentAnalyticsInfo& incident) {
    const std::string& application = incident.userDefinedApplication;
    ZubLogger::LogDebug(Format("AdIncident Info: reason='{0}', promotedApp='{1}', creativeId='{2}'",
                               incident.reportReasons, application, incident.creativeId));
    // Only a report that names an app is of use. The reasons are searched as text, so the word may
    // stand among others.
    if (incident.reportReasons.find("USER_DEFINED_APP") == std::string::npos || application.empty() ||
        EqualIgnoringCase(application, "Unknown"))
        return;
    if (incident.adFormat == "Interstitial") _latest[Fs].PromotedAppId = application;
    if (incident.adFormat == "Rewarded") _latest[Rv].PromotedAppId = application;
}

// Keeps the newest ads of this session and the first ads of all sessions, each up to the capacity.
// With 25 different ads after a new installation, the queue holds ads 6 to 25 and the first list
// ads 1 to 20.
void ZubAdsSignalsCollector::Note(const ZubAdData& ad) {
    if (!MergeInto(_activeSessionAdsQueue, ad)) {
        if (_activeSessionAdsQueue.size() >= SESSION_CAPACITY) _activeSessionAdsQueue.pop_front();
        _activeSessionAdsQueue.push_back(ad);
    }
    // Stored under the key of the previous session, because that is what this one will be at the
    // next start.
    SaveAds(PreviousAdsKey, _activeSessionAdsQueue);
    if (!MergeInto(_firstSessionAdsList, ad)) {
        // A full list takes no new ads but still merges news about those it has. Nothing changed
        // here, so there is nothing to save.
        if (_firstSessionAdsList.size() >= SESSION_CAPACITY) return;
        _firstSessionAdsList.push_back(ad);
    }
    SaveAds(FirstAdsKey, _firstSessionAdsList);
}

// Rebuilds the whole list. It runs at construction and after each closed ad, so a purchase shows
// up in the signals after the next closing.
void ZubAdsSignalsCollector::RefreshPurchases() {
    Json::Array purchases;
    for (const ProductReceivedInfo& product : UserPurchasedProducts::All()) {
        if (purchases.size() >= SESSION_CAPACITY) break;
        Json entry = Json::Members();
        Helper::Skip(entry, "id", product.ProductId);
        entry.Set("type", NameOf(product.ProductType));
        // A price means nothing without its currency, so it is left out if the code is empty.
        if (!product.LocalizedPriceInfo.isoCurrencyCode.empty())
            entry.Set("price", product.LocalizedPriceInfo.price);
        Helper::Skip(entry, "currency", product.LocalizedPriceInfo.isoCurrencyCode);
        purchases.push_back(std::move(entry));
    }
    _userPurchase = std::move(purchases);
}

void ZubAdsSignalsCollector::AddTo(Json& signals) const {
    const Latest &fs = _latest[Fs], &rv = _latest[Rv];
    signals.Set("fs_load_index", fs.LoadIndex);
    signals.Set("rv_load_index", rv.LoadIndex);
    signals.Set("fs_count_since_install", AnalyticsStorageHelper::GetShowInterstitialCount());
    signals.Set("rv_count_since_install", AnalyticsStorageHelper::GetShowRewardedVideoCount());
    signals.Set("fs_click_count_since_install", fs.ClickCount);
    signals.Set("rv_click_count_since_install", rv.ClickCount);
    // The first pair counts from the start of this session, the second from the stored totals;
    // OnClosed raises both by the same amount.
    signals.Set("rev_gen", Json::Members{{"fs", fs.SessionRevenue}, {"rv", rv.SessionRevenue}});
    signals.Set("rev_gen_since_install",
                Json::Members{{"fs", _totalRevenue.FsAmount}, {"rv", _totalRevenue.RvAmount}});
    Helper::Skip(signals, "tan_impression_id", _currentAdId);
    Helper::Skip(signals, "tan_fs_impression_id", fs.ImpressionId);
    Helper::Skip(signals, "tan_rv_impression_id", rv.ImpressionId);
    signals.Set("count_req", _loadRequestCount);
    signals.Set("has_last_click", Json::Members{{"fs", fs.IsClicked ? 1 : 0}, {"rv", rv.IsClicked ? 1 : 0}});
    // Described anew at each call, since entries can still change through merging. The list of the
    // previous session below is fixed.
    signals.Set("last_x_session_desc", DescribeAll(_activeSessionAdsQueue));
    signals.Set("prev_x_session_desc", _prevSessionAdsList);
    signals.Set("first_x_session_desc", DescribeAll(_firstSessionAdsList));
    signals.Set("has_skip_prior_rv", _isRvSkipped ? 1 : 0);
    if (_userPurchase) signals.Set("purchase_since_install", *_userPurchase);
}

}  // namespace ombrik
