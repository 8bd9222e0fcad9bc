/*
 * Runs the life of one interstitial and one rewarded video: load, show, close, load again. Start
 * subscribes to the network's events, and these move each Format on, with its optional times
 * telling what it is waiting for. Step does what no event triggers: it starts loads whose pause is
 * over and gives up on answers that don't come. A given-up ad goes through the same OnLoadFailed
 * or OnHidden as a real answer, so state, analytics and callbacks are handled in one place.
 */
#include "sdk_bridge/zub/ZubAdsAdapter.h"

#include <algorithm>
#include <limits>

#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/zub/ZubSdk.h"
#include "sdk_bridge/zub/signals/ZubContextSignals.h"

namespace ombrik {

namespace {

std::vector<ZubAdsAdapter*> adapters;
// After the frame's events: a video may have covered the game since the last frame, and they tell that it was shown.
const FrameHook step(FramePhase::Animation, 0, [] {
    for (ZubAdsAdapter* adapter : adapters) adapter->Step();
});

// Info is deduced from the events alone, which lets callers pass a braced list such as
// {format.Impression, milliseconds, reward}.
template <class Info>
void Report(bool isRewarded, Event<Info>& ofVideos, Event<Info>& ofInterstitials,
            const std::type_identity_t<Info>& info) {
    (isRewarded ? ofVideos : ofInterstitials).RaiseGuarded("AnalyticsManager", info);
}

}  // namespace

ZubAdsAdapter::ZubAdsAdapter(Event<bool>& rewardedVideoLoaded) : _rewardedVideoLoaded(rewardedVideoLoaded) {
    adapters.push_back(this);
}
ZubAdsAdapter::~ZubAdsAdapter() { std::erase(adapters, this); }

void ZubAdsAdapter::Start(bool consent) {
    // Subscribes before Initialize is called, so the answer to it can't be missed. After a failed
    // start nothing is requested, as NextLoad stays empty.
    _handlers.push_back(ZubSdkCallbacks::OnSdkInitialized.Add([this](bool hasStarted) {
        if (!hasStarted) return;
        for (Format& format : _formats) Load(format);
    }));
    Listen(_formats[false], ZubSdkCallbacks::Interstitial);
    Listen(_formats[true], ZubSdkCallbacks::Rewarded);
    // Kept out of Listen because the two events differ: only the one for videos says whether the
    // user earned the reward.
    _handlers.push_back(ZubSdkCallbacks::Interstitial.OnAdHidden.Add(
        [this](const ZubAdInfo&) { OnHidden(_formats[false], false); }));
    _handlers.push_back(ZubSdkCallbacks::Rewarded.OnAdHidden.Add(
        [this](bool rewardUser, const ZubAdInfo&) { OnHidden(_formats[true], rewardUser); }));
    ZubSdk::Initialize(ZubSdkInitializationMode::Standalone, consent, {}, {});
}

void ZubAdsAdapter::Listen(Format& format, ZubSdkCallbacks::FormatEvents& events) {
    _handlers.push_back(
        events.OnAdLoaded.Add([this, &format](const ZubAdInfo& ad) { OnLoaded(format, ad); }));
    _handlers.push_back(
        events.OnAdLoadFailed.Add([this, &format](const ZubErrorInfo&) { OnLoadFailed(format); }));
    _handlers.push_back(events.OnAdDisplayed.Add([this, &format](const ZubAdInfo&) { OnDisplayed(format); }));
    _handlers.push_back(events.OnAdClicked.Add([&format](const ZubAdInfo&) {
        auto& analytics = AnalyticsManager::Events();
        Report(format.IsRewarded, analytics.OnRewardedVideoClickedEvent, analytics.OnInterstitialClickedEvent,
               format.Impression);
    }));
    // The network calls this on a thread of its own.
    const auto report = [isRewarded = format.IsRewarded, &format](double revenue) {
        const auto unit =
            isRewarded ? ImpressionAdUnitFormat::RewardedVideo : ImpressionAdUnitFormat::Interstitial;
        AnalyticsManager::Events().OnImpressionTrackedEvent.RaiseGuarded("AnalyticsManager",
                                                                         {format.Impression, unit, revenue});
    };
    // A token that dies with _handlers, and so with the adapter. The posted task may run after
    // that, and `report` refers to a Format inside the adapter, so the task checks the token
    // first.
    const auto alive = std::make_shared<int>();
    _handlers.push_back(alive);
    _handlers.push_back(
        events.OnAdImpression.Add([report, stillThere = std::weak_ptr(alive)](const ZubAdInfo& ad) {
            MainThread::Post([report, stillThere, revenue = ad.Revenue] {
                if (!stillThere.expired()) report(revenue);
            });
        }));
}

bool ZubAdsAdapter::IsShowing() const {
    // AskedAt is set from Show until OnHidden, so the wait for the network counts as showing, and
    // an ad of one format blocks the other too.
    return std::ranges::any_of(_formats, [](const Format& format) { return format.AskedAt.has_value(); });
}

bool ZubAdsAdapter::IsAdAvailable(bool isRewarded) const {
    return !IsShowing() && (isRewarded ? ZubSdk::IsRewardedAdReady() : ZubSdk::IsInterstitialReady());
}

double ZubAdsAdapter::SecondsSinceLastAd() const {
    return _lastAdAt ? Clock::UnscaledTime() - *_lastAdAt : std::numeric_limits<double>::infinity();
}

void ZubAdsAdapter::Load(Format& format) {
    format.NextLoad.reset();
    format.RequestedAt = Clock::UnscaledTime();
    // The id made here stays with the ad through its load, show, click and close reports, until
    // the next Load replaces it.
    format.Impression = {.ImpressionId = Device::NewUuid(), .AdNetworkName = "zub"};
    auto& analytics = AnalyticsManager::Events();
    Report(format.IsRewarded, analytics.OnRewardedVideoLoadRequestEvent,
           analytics.OnInterstitialLoadRequestEvent, format.Impression);
    format.IsRewarded ? ZubSdk::LoadRewardedAd() : ZubSdk::LoadInterstitial();
}

void ZubAdsAdapter::OnLoaded(Format& format, const ZubAdInfo& ad) {
    format.Pause = FirstPause;
    format.NextLoad.reset();  // the answer to a request that was given up is welcome, too
    format.RequestedAt.reset();
    format.Impression.Creative = ad.CreativeId;
    AdLoadedEventAnalyticsInfo loaded{{format.Impression, std::nullopt, ad.Revenue}};
    (format.IsRewarded ? loaded.RewardedVideoCpm : loaded.InterstitialCpm) = ad.Revenue * 1000;
    auto& analytics = AnalyticsManager::Events();
    Report(format.IsRewarded, analytics.OnRewardedVideoLoadedEvent, analytics.OnInterstitialLoadedEvent,
           loaded);
    ReportAvailability();
}

void ZubAdsAdapter::OnLoadFailed(Format& format) {
    format.RequestedAt.reset();
    // Waits for the present pause, then doubles it: 2, 4, 8, 16, 32 and 64 seconds, then 64 each
    // time until a load succeeds.
    format.NextLoad = Clock::UnscaledTime() + format.Pause;
    format.Pause = std::min(format.Pause * 2, LongestPause);
}

void ZubAdsAdapter::Show(bool isRewarded, std::function<void()> onShown, std::function<void(bool)> onClosed) {
    Format& format = _formats[isRewarded];
    // Set before the network is asked, since OnDisplayed ignores an ad without it. If the network
    // does nothing, CheckPatience ends the attempt after 4 seconds and onClosed gets false.
    format.AskedAt = Clock::UnscaledTime();
    format.OnShown = std::move(onShown);
    format.OnClosed = std::move(onClosed);
    // From here on, the late end of an earlier ad of this format no longer pays.
    format.OnLateEnd = nullptr;
    isRewarded ? ZubSdk::ShowRewardedAd() : ZubSdk::ShowInterstitial();
    ReportAvailability();
}

void ZubAdsAdapter::OnDisplayed(Format& format) {
    if (!format.AskedAt) return;
    format.ShownAt = Clock::UnscaledTime();
    format.RunBehind = 0;
    auto& analytics = AnalyticsManager::Events();
    Report(format.IsRewarded, analytics.OnRewardedVideoShownEvent, analytics.OnInterstitialShownEvent,
           format.Impression);
    if (format.OnShown) format.OnShown();
}

void ZubAdsAdapter::OnHidden(Format& format, bool isRewarded) {
    // The ad was given up before, and its caller has had an answer. Only an earned reward is still
    // passed on, and only once, as the callback is taken out.
    if (!format.AskedAt) {
        if (const auto onLateEnd = std::exchange(format.OnLateEnd, nullptr); onLateEnd && isRewarded)
            onLateEnd(true);
        return;
    }
    // The state is cleared before any callback runs, so onClosed may call Show again without its
    // new values being wiped.
    const auto shownAt = std::exchange(format.ShownAt, std::nullopt);
    const auto onClosed = std::exchange(format.OnClosed, nullptr);
    format.AskedAt.reset();
    auto& analytics = AnalyticsManager::Events();
    if (shownAt) {
        _lastAdAt = Clock::UnscaledTime();
        // An ad open for 3.25 seconds is reported as 3250.
        const int milliseconds = RoundToInt((Clock::UnscaledTime() - *shownAt) * 1000);
        const auto reward = format.IsRewarded ? std::optional(isRewarded) : std::nullopt;
        Report(format.IsRewarded, analytics.OnRewardedVideoClosedEvent,
               analytics.OnInterstitialDismissedEvent, {format.Impression, milliseconds, reward});
    } else {
        Report(format.IsRewarded, analytics.OnRewardedVideoShowFailedEvent,
               analytics.OnInterstitialShowFailedEvent, format.Impression);
    }
    // Comes after the reports above, because Load replaces the impression they refer to.
    Load(format);
    ReportAvailability();
    // An interstitial passes true if it was shown. A video needs the reward as well, so closing it
    // early passes false.
    if (onClosed) onClosed(shownAt && (isRewarded || !format.IsRewarded));
}

void ZubAdsAdapter::Step() {
    constexpr double longestFrame = 1;  // a longer one has stood still
    // If the game stood still for 60 seconds behind a video, RunBehind grows by 1 only.
    const double passed = std::min(Clock::UnscaledTime() - _steppedAt, longestFrame);
    _steppedAt = Clock::UnscaledTime();
    for (Format& format : _formats) {
        format.RunBehind += passed;
        if (format.NextLoad && *format.NextLoad <= Clock::UnscaledTime()) Load(format);
        CheckPatience(format);
    }
}

void ZubAdsAdapter::CheckPatience(Format& format) {
    const auto isOver = [](std::optional<double> since, double seconds) {
        return since && Clock::UnscaledTime() - *since > seconds;
    };
    if (isOver(format.RequestedAt, LoadPatience)) OnLoadFailed(format);
    // Before the ad appears, plain time counts against Patience; once it is shown, only RunBehind
    // counts against LongestAd.
    const bool isStuck = format.ShownAt ? format.RunBehind > LongestAd : isOver(format.AskedAt, Patience);
    if (!isStuck) return;
    // Copied first, because OnHidden empties OnClosed. The caller may thus get false now and true
    // later.
    format.OnLateEnd = format.OnClosed;
    OnHidden(format, false);
}

void ZubAdsAdapter::ReportAvailability() {
    const bool isAvailable = IsAdAvailable(true);
    // Raises the event only on a change. Showing an interstitial also makes a loaded video
    // unavailable until it closes.
    if (std::exchange(_wasAvailable, isAvailable) != isAvailable)
        _rewardedVideoLoaded.RaiseGuarded("Grindle.RewardedVideoLoaded", isAvailable);
}

}  // namespace ombrik
