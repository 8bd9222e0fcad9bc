#include "sdk_bridge/AdsManager.h"

#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/Analytics.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/IGrindleBackend.h"

namespace ombrik {

namespace {

struct State {
    Ad Interstitial{false};
    Ad RewardedVideo{true};
    Event<> NotAvailable;
};

State state;
const ResetHook reset([] { state = State(); });

}  // namespace

void Ad::Show(std::function<void(bool)> onCompleted) {
    if (!Grindle::Backend().IsAdAvailable(_isRewarded)) {
        MainThread::Post([this, onCompleted] {
            auto& events = AnalyticsManager::Events();
            (_isRewarded ? events.OnRewardedVideoShowFailedEvent : events.OnInterstitialShowFailedEvent)
                .RaiseGuarded("AnalyticsManager", AdAnalyticsInfo());
            if (_isRewarded) state.NotAvailable.RaiseGuarded("AdsManager.OnRewardedVideoNotAvailable");
            if (onCompleted) onCompleted(false);
        });
        return;
    }
    Grindle::Backend().ShowAd(
        _isRewarded,
        [this] {
            ReportShown();
            OnShow.RaiseGuarded("Ad.OnShow");
        },
        [this, onCompleted](bool result) {
            ReportClosed(result);
            OnClosed.RaiseGuarded("Ad.OnClosed");
            if (onCompleted) onCompleted(result);
        });
}

void Ad::ReportShown() {
    _isRewarded ? AnalyticsStorageHelper::CountRewardedVideo() : AnalyticsStorageHelper::CountInterstitial();
    _impression = {.ImpressionId = Device::NewUuid(), .AdNetworkName = "local"};
    _shownAt = Clock::UnscaledTime();
    auto& events = AnalyticsManager::Events();
    (_isRewarded ? events.OnRewardedVideoShownEvent : events.OnInterstitialShownEvent)
        .RaiseGuarded("AnalyticsManager", _impression);
    const auto format =
        _isRewarded ? ImpressionAdUnitFormat::RewardedVideo : ImpressionAdUnitFormat::Interstitial;
    events.OnImpressionTrackedEvent.RaiseGuarded("AnalyticsManager", {_impression, format, std::nullopt});
}

void Ad::ReportClosed(bool result) {
    const int milliseconds = RoundToInt((Clock::UnscaledTime() - _shownAt) * 1000);
    const auto reward = _isRewarded ? std::optional(result) : std::nullopt;
    auto& events = AnalyticsManager::Events();
    (_isRewarded ? events.OnRewardedVideoClosedEvent : events.OnInterstitialDismissedEvent)
        .RaiseGuarded("AnalyticsManager", {_impression, milliseconds, reward});
}

Ad& AdsManager::Interstitial() { return state.Interstitial; }
Ad& AdsManager::RewardedVideo() { return state.RewardedVideo; }
Event<>& AdsManager::OnRewardedVideoNotAvailableEvent() { return state.NotAvailable; }

}  // namespace ombrik
