/*
 * Hands requests for ads to the backend and turns its replies into events and a final result for
 * the caller. When no ad is available, the failure events come first and then the result false.
 * Otherwise opening and closing are announced in turn, and the result follows once it may be paid
 * out.
 */
#include "sdk_bridge/AdsManager.h"

#include "platform/core/Task.h"
#include "platform/scene/Engine.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/Analytics.h"
#include "sdk_bridge/AnalyticsManager.h"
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

// Everything is taken by value because the coroutine goes on after the callback that started it
// has returned, when references to its locals would dangle.
Task<> CompleteLater(std::function<bool()> canPay, std::function<void(bool)> onCompleted, bool result) {
    co_await tasks::Until(canPay);
    onCompleted(result);
}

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
            // Set before the event, as it is cleared before OnClosed, so that listeners who ask
            // IsOpen get the new state.
            _isOpen = true;
            _isRewarded ? AnalyticsStorageHelper::CountRewardedVideo()
                        : AnalyticsStorageHelper::CountInterstitial();
            OnShow.RaiseGuarded("Ad.OnShow");
        },
        [this, onCompleted](bool result) {
            _isOpen = false;
            OnClosed.RaiseGuarded("Ad.OnClosed");
            if (!onCompleted) return;
            // Without a CanPay function the result is delivered at once. If it says no, the result
            // is held back, though the ad already counts as closed.
            if (!CanPay || CanPay())
                onCompleted(result);
            else
                CompleteLater(CanPay, onCompleted, result).Forget();
        });
}

Ad& AdsManager::Interstitial() { return state.Interstitial; }
Ad& AdsManager::RewardedVideo() { return state.RewardedVideo; }
Event<>& AdsManager::OnRewardedVideoNotAvailableEvent() { return state.NotAvailable; }

}  // namespace ombrik
