#pragma once

#include <optional>
#include <string>

#include "platform/core/Event.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

// Where the player came from. Without a publisher all of it is unknown.
struct AttributionAnalyticsInfo {
    std::string AdId, Network, AdGroup, Campaign, Creative, ClickLabel, TrackerName, TrackerToken, CostType;
    std::optional<double> CostAmount;
    std::string CostCurrency;
};
struct AttributionData {
    std::string Name;
    std::string UserId;
};

// What happened to an ad. All records of one impression carry the same id.
struct AdAnalyticsInfo {
    std::string ImpressionId;
    std::string AdNetworkName;
    std::string Creative;
};
DESCRIBED_ENUM(ImpressionAdUnitFormat, RewardedVideo, Interstitial, Banner, Mrec, NativeAds, AppOpen)
struct ImpressionAnalyticsInfo : AdAnalyticsInfo {
    std::optional<ImpressionAdUnitFormat> AdUnitFormat;
    std::optional<double> Revenue;
};
struct AdLoadedEventAnalyticsInfo : ImpressionAnalyticsInfo {
    std::optional<double> InterstitialCpm;
    std::optional<double> RewardedVideoCpm;
};
struct AdClosedEventAnalyticsInfo : AdAnalyticsInfo {
    int AdDuration = 0;  // milliseconds
    std::optional<bool> AdReward;
};
struct AdReviewAnalyticsInfo {
    std::string AdReviewCreativeId;
};
struct AdIncidentAnalyticsInfo {
    std::string adFormat;  // "Interstitial" or "Rewarded"
    std::string userDefinedApplication, reportReasons, creativeId;
};

struct PerformanceMetricsAnalyticsInfo {
    int BadFrames = 0;
    int TerribleFrames = 0;
};

// A purchase that was reported to the game.
struct IIAPRewardedInfo {
    ProductReceivedInfo Product;
};
struct IIAPFailedInfo {
    ProductReceivedInfo Product;
    TeskerPurchaseFailureReason Reason = TeskerPurchaseFailureReason::Unknown;
};

// Events that pass through the analytics of the SDK, for other code that evaluates them. The adapter of the
// ad network reports ads, and Grindle reports games and purchases.
class AnalyticsManager {
public:
    struct EventList {
        Event<AttributionAnalyticsInfo> OnAttributionChangedEvent;

        Event<AdAnalyticsInfo> OnInterstitialLoadRequestEvent;
        Event<AdLoadedEventAnalyticsInfo> OnInterstitialLoadedEvent;
        Event<AdAnalyticsInfo> OnInterstitialShownEvent;
        Event<AdAnalyticsInfo> OnInterstitialClickedEvent;
        Event<AdClosedEventAnalyticsInfo> OnInterstitialDismissedEvent;
        Event<AdAnalyticsInfo> OnInterstitialShowFailedEvent;
        Event<AdReviewAnalyticsInfo> OnInterstitialAdReviewEvent;

        Event<AdAnalyticsInfo> OnRewardedVideoLoadRequestEvent;
        Event<AdLoadedEventAnalyticsInfo> OnRewardedVideoLoadedEvent;
        Event<AdAnalyticsInfo> OnRewardedVideoShownEvent;
        Event<AdAnalyticsInfo> OnRewardedVideoClickedEvent;
        Event<AdClosedEventAnalyticsInfo> OnRewardedVideoClosedEvent;
        Event<AdAnalyticsInfo> OnRewardedVideoShowFailedEvent;
        Event<AdReviewAnalyticsInfo> OnRewardedVideoAdReviewEvent;

        Event<ImpressionAnalyticsInfo> OnImpressionTrackedEvent;
        Event<AdIncidentAnalyticsInfo> OnAdIncident;

        Event<GameFinishedParameters> OnGameFinishedEvent;  // with the duration
        Event<PerformanceMetricsAnalyticsInfo> OnTrackPerformanceMetricsEvent;
        Event<IIAPRewardedInfo> OnPurchaseRewarded;
        Event<IIAPFailedInfo> OnPurchaseFailed;
    };
    static EventList& Events();

    // Empty before the attribution is known; the local backend never knows it.
    static std::optional<AttributionData> GetAttributionData() { return std::nullopt; }
};

}  // namespace ombrik
