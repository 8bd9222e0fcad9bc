#pragma once

#include <optional>
#include <string>

namespace ombrik {

// Hears what happens in the ad network, as one flat JSON object for each event, on a thread of the network's own.
class IZubVexaCallback {
public:
    virtual ~IZubVexaCallback() = default;
    virtual void OnEvent(const std::string& propsStr) = 0;
};

// The ad network itself, behind the bridge. It answers by events alone.
class IZubVexaPlugin {
public:
    virtual ~IZubVexaPlugin() = default;

    virtual void Initialize(IZubVexaCallback& callback) = 0;  // which lives as long as the program
    virtual bool IsInitialized() const = 0;
    virtual void SetPublisherSignal(const std::string& key, const std::string& value) = 0;
    virtual void SetPublisherSignals(const std::string& json) = 0;
    virtual void SetVerboseLogging(bool enabled) = 0;
    virtual void SetSdkParameter(const std::string& key, const std::string& value) = 0;
    virtual void SetTestMode(bool enabled) = 0;
    virtual std::optional<std::string> LogSdkDebugInfo() const = 0;  // a report of its state

    virtual void LoadInterstitial() = 0;
    virtual bool IsInterstitialReady() const = 0;
    virtual void ShowInterstitial() = 0;
    virtual void LoadRewardedAd() = 0;
    virtual bool IsRewardedAdReady() const = 0;
    virtual void ShowRewardedAd() = 0;
};

}  // namespace ombrik
