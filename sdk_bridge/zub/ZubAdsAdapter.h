#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "platform/core/Event.h"
#include "sdk_bridge/AnalyticsManager.h"
#include "sdk_bridge/zub/ZubSdkCallbacks.h"

namespace ombrik {

// Keeps one ad of each format loaded, shows it, and reports its events to AnalyticsManager under one
// impression id. If loading fails, or the network doesn't answer, it tries again after longer and longer pauses.
class ZubAdsAdapter {
public:
    explicit ZubAdsAdapter(Event<bool>& rewardedVideoLoaded);
    ~ZubAdsAdapter();

    void Start(bool consent);
    // False while an ad covers the screen.
    bool IsAdAvailable(bool isRewarded) const;
    // `onClosed` is always called: with whether the reward of a video was earned, or whether an interstitial was shown.
    // A video that is watched to its end after the adapter has lost patience still pays, by a second call.
    void Show(bool isRewarded, std::function<void()> onShown, std::function<void(bool)> onClosed);
    double SecondsSinceLastAd() const;  // counts both formats; infinite before the first ad
    // Loads ads that are due. Called in each frame.
    void Step();

private:
    static constexpr double FirstPause = 2, LongestPause = 64;  // in seconds
    static constexpr double Patience = 4;                       // until the network shows an ad
    static constexpr double LoadPatience = 30;                  // until it has loaded one
    // An ad whose end the network never reports would block all others for good. Only time in which the game runs
    // behind it counts: as long as it stands still, the ad may well be open.
    static constexpr double LongestAd = 180;

    struct Format {
        bool IsRewarded;
        AdAnalyticsInfo Impression;
        double Pause = FirstPause;
        std::optional<double> NextLoad;     // in unscaled time
        std::optional<double> RequestedAt;  // when it began to load; empty once the network has answered
        std::optional<double> AskedAt;      // when the network was asked to show it
        std::optional<double> ShownAt;
        double RunBehind = 0;  // seconds for which the game has run since then
        std::function<void()> OnShown;
        std::function<void(bool)> OnClosed;
        std::function<void(bool)> OnLateEnd;  // of an ad that was given up, though it may still be open
    };

    void Listen(Format& format, ZubSdkCallbacks::FormatEvents& events);
    void Load(Format& format);
    void OnLoaded(Format& format, const ZubAdInfo& ad);
    void OnLoadFailed(Format& format);
    void CheckPatience(Format& format);
    void OnDisplayed(Format& format);
    void OnHidden(Format& format, bool isRewarded);
    void ReportAvailability();
    bool IsShowing() const;

    Event<bool>& _rewardedVideoLoaded;
    std::array<Format, 2> _formats{Format{false}, Format{true}};
    bool _wasAvailable = false;
    double _steppedAt = 0;
    std::optional<double> _lastAdAt;
    std::vector<std::shared_ptr<const void>> _handlers;
};

}  // namespace ombrik
