#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "platform/data/Json.h"

namespace ombrik {

// Set for each deployment. Without a key there are no contextual signals.
struct ZubContextSignalsConfiguration {
    static constexpr std::uint32_t DefaultDelay = 150;

    bool enabled = true;
    std::string licenseKey;
    std::uint32_t delay = DefaultDelay;  // milliseconds
};

// The names of events that are signalled.
struct ZubContextSignalsTriggerNames {
    static constexpr const char* TriggerBeforeBidRequest = "before_bid_request";
    static constexpr const char* TriggerADLoadRequest = "ad_load_request";
    static constexpr const char* TriggerADLoaded = "ad_loaded";
    static constexpr const char* TriggerADShown = "ad_shown";
    static constexpr const char* TriggerADShowFailed = "ad_show_failed";
    static constexpr const char* TriggerADClicked = "ad_clicked";
    static constexpr const char* TriggerADClosed = "ad_closed";
    static constexpr const char* Unknown = "unknown";  // used if there is no ad
};

// A vendor's library for contextual signals. It may answer on any thread.
class IZubContextSignals {
public:
    virtual ~IZubContextSignals() = default;
    virtual bool IsSupported() const { return true; }
    virtual void Initialize(const std::string& licenseKey, std::uint32_t delay) = 0;
    virtual void GetSignals(const std::string& trigger, const std::string& adId,
                            std::function<void(Json signals)> callback) = 0;
    virtual Json GetLatestSignals() const = 0;
};

// Used where there is no such library: it does nothing and knows nothing.
class ZubContextSignalsUnsupportedPlatform : public IZubContextSignals {
public:
    static constexpr bool IsInitialized = false;
    static constexpr const char* ContextSignalsVersion = "";
    static constexpr const char* ContextSignalsLicenseKey = "";

    bool IsSupported() const override { return false; }
    void Initialize(const std::string&, std::uint32_t) override {}
    void GetSignals(const std::string&, const std::string&, std::function<void(Json)>) override {}
    Json GetLatestSignals() const override { return Json::Members(); }
};

// Starts the library once, tells it about events, and keeps its latest answer.
class ZubContextSignals {
public:
    explicit ZubContextSignals(std::unique_ptr<IZubContextSignals> platformSdk =
                                   std::make_unique<ZubContextSignalsUnsupportedPlatform>())
        : _platformSdk(std::move(platformSdk)) {}

    void Initialize(const ZubContextSignalsConfiguration& config);
    void RefreshSignal(const std::string& trigger, const std::string& id);
    Json GetLatestSignals() const;

    static bool IsSdkInitialized() { return ZubContextSignalsUnsupportedPlatform::IsInitialized; }
    static std::string SDKLicenseKey() {
        return ZubContextSignalsUnsupportedPlatform::ContextSignalsLicenseKey;
    }
    static std::string SDKVersion() { return ZubContextSignalsUnsupportedPlatform::ContextSignalsVersion; }

    static const ZubContextSignalsConfiguration& LoadedContextSignalsConfiguration();
    static Json LatestSignals();  // of the last answer
    static void SaveSignals(Json signals);

private:
    bool _isInitialized = false;
    std::unique_ptr<IZubContextSignals> _platformSdk;
};

// Converts texts that contain a boolean, an integer or a number.
class ZubDictionaryConverter {
public:
    static Json ConvertValues(const std::map<std::string, std::string>& values);
};

}  // namespace ombrik
