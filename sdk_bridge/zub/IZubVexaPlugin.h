#pragma once

#include <optional>
#include <string>

namespace ombrik {

// Gets the events of the ad network: one flat JSON object for each, on a thread of the network.
class IZubVexaCallback {
public:
    virtual ~IZubVexaCallback() = default;
    virtual void OnEvent(const std::string& propsStr) = 0;
};

// The ad network behind the bridge. It only answers by events.
class IZubVexaPlugin {
public:
    virtual ~IZubVexaPlugin() = default;

    virtual void Initialize(IZubVexaCallback& callback) = 0;  // the callback lives as long as the program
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
