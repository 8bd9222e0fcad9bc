#pragma once

#include <string>

#include "platform/data/Json.h"
#include "sdk_bridge/zub/ZubEvent.h"

namespace ombrik {

// An ad as the network reports it.
struct ZubAdInfo {
    std::string Name, Id, AdFormat;
    double Revenue = 0;
    std::string CreativeId;

    std::string ToText() const;
};

// A load that failed.
struct ZubErrorInfo {
    int Code = -1;
    std::string Message;

    std::string ToText() const;
};

// Events of the ad network. Impressions are raised on the network's thread, all others on the main thread, in
// the next frame.
class ZubSdkCallbacks {
public:
    struct FormatEvents {
        ZubEvent<ZubAdInfo> OnAdLoaded;
        ZubEvent<ZubErrorInfo> OnAdLoadFailed;
        ZubEvent<ZubAdInfo> OnAdDisplayed, OnAdClicked, OnAdImpression;
    };
    struct InterstitialEvents : FormatEvents {
        ZubEvent<ZubAdInfo> OnAdHidden;
    };
    struct RewardedEvents : FormatEvents {
        ZubEvent<bool, ZubAdInfo> OnAdHidden;  // whether the player earned the reward
    };

    static inline ZubEvent<bool> OnSdkInitialized;  // whether the network started
    static inline InterstitialEvents Interstitial;
    static inline RewardedEvents Rewarded;

    // Raises the event that the text describes. Raises a JsonError if the text is no JSON.
    static void ForwardEvent(const std::string& eventPropsStr);
};

// Reads values whose type the network chooses. Missing or unreadable values give the default.
class ZubSdkUtils {
public:
    static std::string GetStringFromDictionary(const Json& map, std::string_view key,
                                               std::string defaultValue);
    static bool GetBoolFromDictionary(const Json& map, std::string_view key, bool defaultValue);
    static double GetDoubleFromDictionary(const Json& map, std::string_view key, double defaultValue);
    static int GetIntFromDictionary(const Json& map, std::string_view key, int defaultValue);
};

}  // namespace ombrik
