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

// Keeps one ad of each format ready, shows it, and reports its life to AnalyticsManager under one impression id. After a failure
// it asks again, with growing pauses.
class ZubAdsAdapter {
public:
    explicit ZubAdsAdapter(Event<bool>& rewardedVideoLoaded);
    ~ZubAdsAdapter();

    void Start(bool consent);
    // Not while another one covers the screen.
    bool IsAdAvailable(bool isRewarded) const;
    // `onClosed` is called in any case: with the reward of a video, or whether an interstitial was shown.
    void Show(bool isRewarded, std::function<void()> onShown, std::function<void(bool)> onClosed);
    double SecondsSinceLastAd() const;  // of either format; endless before the first one
    // Asks for ads whose time has come. Each frame does.
    void Step();

private:
    static constexpr double FirstPause = 2, LongestPause = 64;  // in seconds
    static constexpr double Patience = 4;                       // with a network that doesn't answer

    struct Format {
        bool IsRewarded;
        AdAnalyticsInfo Impression;
        double Pause = FirstPause;
        std::optional<double> NextLoad;  // in unscaled time
        std::optional<double> AskedAt;   // to show it
        std::optional<double> ShownAt;
        std::function<void()> OnShown;
        std::function<void(bool)> OnClosed;
    };

    void Listen(Format& format, ZubSdkCallbacks::FormatEvents& events);
    void Load(Format& format);
    void OnLoaded(Format& format, const ZubAdInfo& ad);
    void OnLoadFailed(Format& format);
    void OnDisplayed(Format& format);
    void OnHidden(Format& format, bool isRewarded);
    void ReportAvailability();
    bool IsShowing() const;

    Event<bool>& _rewardedVideoLoaded;
    std::array<Format, 2> _formats{Format{false}, Format{true}};
    bool _wasAvailable = false;
    std::optional<double> _lastAdAt;
    std::vector<std::shared_ptr<const void>> _handlers;
};

}  // namespace ombrik
