#pragma once

#include <array>
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "platform/data/Described.h"
#include "platform/data/Json.h"
#include "sdk_bridge/AnalyticsManager.h"

namespace ombrik {

// One ad, identified by its impression.
struct ZubAdData {
    DESCRIBED_RECORD(ZubAdData)
    std::string Id;
    std::string Placement;  // "fs" or "rv"
    std::string AdNetwork;
    std::optional<double> Cpm;
    std::string CreativeId, ReviewCreativeId;
    bool IsShown = false;
    std::optional<bool> IsClicked;
    std::optional<int> Duration;  // seconds
    std::optional<bool> IsSkipped;
    std::string Date;
    std::string PromotedAppId;

    Json Describe() const;  // for the network
    // Keeps the known values, but takes over whether and when the ad was shown.
    void MergeWith(const ZubAdData& newer);
};

struct ZubAdsAmount {
    DESCRIBED_RECORD(ZubAdsAmount)
    double FsAmount = 0, RvAmount = 0;
};

// Collects for the ad network which ads the player has seen, and his purchases. The history is kept over restarts.
class ZubAdsSignalsCollector {
public:
    static constexpr std::size_t SESSION_CAPACITY = 20;
    enum Placement { Fs, Rv };  // interstitials and rewarded videos

    ZubAdsSignalsCollector();

    void OnLoadRequest(Placement placement, const AdAnalyticsInfo& ad);
    void OnLoaded(Placement placement, const AdLoadedEventAnalyticsInfo& ad);
    void OnImpression(const ImpressionAnalyticsInfo& ad);
    void OnShown(Placement placement);
    void OnClicked(Placement placement);
    void OnClosed(Placement placement, const AdClosedEventAnalyticsInfo& ad);
    void OnReview(Placement placement, const AdReviewAnalyticsInfo& review);
    void OnIncident(const AdIncidentAnalyticsInfo& incident);

    void AddTo(Json& signals) const;

private:
    // The latest ad of a placement, and numbers for all of them.
    struct Latest {
        std::string ImpressionId, ReviewCreativeId, PromotedAppId;
        bool IsClicked = false;
        double Cpm = 0;
        int LoadIndex = 1;
        int ClickCount = 0;  // since the installation
        double SessionRevenue = 0;
    };

    void Note(const ZubAdData& ad);
    void RefreshPurchases();

    std::array<Latest, 2> _latest;
    ZubAdsAmount _totalRevenue;
    std::string _currentAdId;
    int _loadRequestCount = 0;
    bool _isRvSkipped = false;
    std::vector<ZubAdData> _firstSessionAdsList;
    std::deque<ZubAdData> _activeSessionAdsQueue;
    Json _prevSessionAdsList;
    std::optional<Json> _userPurchase;
};

}  // namespace ombrik
