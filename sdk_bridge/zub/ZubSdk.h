#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "platform/data/Enumeration.h"
#include "sdk_bridge/zub/IZubVexaPlugin.h"

namespace ombrik {

struct ZubContextSignalsConfiguration;

// Standalone: the bridge starts the network and gets its events. WithMediation: other code does.
DESCRIBED_ENUM(ZubSdkInitializationMode, WithMediation, Standalone)

// Two switches for developers. They are stored on the device and take effect at the next start.
class ZubPreferences {
public:
    static bool IsTestAdsEnabled();
    static void SetTestAdsEnabled(bool enabled);
    static bool IsDebugModeEnabled();
    static void SetDebugModeEnabled(bool enabled);
};

// The bridge to the publisher's own ad network. Without a plugin its functions do nothing, and return false or nothing.
class ZubSdk {
public:
    static constexpr const char* PluginVersion = "2.0.3";

    // Sends the first signals and parameters, and starts the network. Only the first call counts.
    static void Initialize(ZubSdkInitializationMode initializationMode, bool consent,
                           const std::map<std::string, std::string>& extraParameters,
                           const ZubContextSignalsConfiguration& contextSignalsConfiguration);
    static bool IsSdkInitialized();

    static void SetTestAdsEnabled(bool enabled);
    static void SetDebugModeEnabled(bool enabled);
    static void SetPublisherSignal(const std::string& key, const std::string& value);
    static void SetPublisherSignals(const std::string& json);
    static void SetSdkParameter(const std::string& key, const std::string& value);
    static void SetExtraParameters(const std::string& json) { SetPublisherSignals(json); }
    static void SetExtraParameter(const std::string& key, const std::string& value) {
        SetSdkParameter(key, value);
    }

    static std::optional<std::string> LogSdkStateSnapshot();  // the network's report
    static std::optional<std::string> LogSdkDebugInfo();      // the signals that were sent last

    static void LoadInterstitial();
    static bool IsInterstitialReady();
    static void ShowInterstitial();
    static void LoadRewardedAd();
    static bool IsRewardedAdReady();
    static void ShowRewardedAd();

    // Sets the ad network that the bridge uses.
    static void SetPlugin(std::shared_ptr<IZubVexaPlugin> plugin);
};

}  // namespace ombrik
