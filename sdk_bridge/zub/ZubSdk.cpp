/*
 * Passes the game's calls on to one replaceable plugin, which does the real work of the ad
 * network. SetPlugin has to come before Initialize, since calls without a plugin are dropped and
 * not repeated later. Initialize sends signals and parameters first and then runs Start, which
 * applies the stored switches and, in Standalone mode, starts the plugin with the callback proxy.
 * From then on events come back through that proxy to ZubSdkCallbacks, which hands them to the
 * subscribers.
 */
#include "sdk_bridge/zub/ZubSdk.h"

#include "platform/scene/Engine.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/zub/ZubLogger.h"
#include "sdk_bridge/zub/ZubSdkCallbacks.h"
#include "sdk_bridge/zub/signals/ZubPublisherSignals.h"

namespace ombrik {

namespace {

constexpr const char* TestAdsKey = "zub_test_ads_enabled";
constexpr const char* DebugModeKey = "zub_debug_mode_enabled";

std::shared_ptr<IZubVexaPlugin> plugin;
bool isInitialized = false;
const ResetHook reset([] {
    plugin = nullptr;
    isInitialized = false;
});

// Catches what parsing and forwarding throw, such as the JsonError for a text that is no JSON, and
// logs it. Errors of single handlers are caught earlier, in ZubSdkCallbacks.
class BackgroundEventCallbackProxy : public IZubVexaCallback {
public:
    // Called on the network's thread, which no exception may reach.
    void OnEvent(const std::string& propsStr) override {
        try {
            ZubSdkCallbacks::ForwardEvent(propsStr);
        } catch (const std::exception& error) {
            ZubLogger::LogError(std::string("Publisher callback execution failed: ") + error.what());
        }
    }
};
// Passed to the plugin by reference. As a global it outlives the call to Start, so events can
// still reach it later.
BackgroundEventCallbackProxy callbackProxy;

void Start(ZubSdkInitializationMode mode) {
    if (isInitialized) return;
    isInitialized = true;  // also if it fails: there is no second attempt
    try {
        // The switches go to the plugin before it starts, and in both modes. With debug mode on,
        // this also sends the sampling parameter.
        ZubSdk::SetTestAdsEnabled(ZubPreferences::IsTestAdsEnabled());
        ZubSdk::SetDebugModeEnabled(ZubPreferences::IsDebugModeEnabled());
        // With mediation the plugin is not started here and never gets the proxy from this code,
        // so ForwardEvent isn't reached through it.
        if (mode == ZubSdkInitializationMode::Standalone && plugin) plugin->Initialize(callbackProxy);
    } catch (const std::exception& error) {
        ZubLogger::LogError(std::string("ZubSdkInitializer initialization failed: ") + error.what());
    }
}

}  // namespace

// Just a stored 1 means on; any other number reads as off.
bool ZubPreferences::IsTestAdsEnabled() { return Preferences::GetInt(TestAdsKey) == 1; }
void ZubPreferences::SetTestAdsEnabled(bool enabled) { Preferences::SetInt(TestAdsKey, enabled ? 1 : 0); }
bool ZubPreferences::IsDebugModeEnabled() { return Preferences::GetInt(DebugModeKey) == 1; }
void ZubPreferences::SetDebugModeEnabled(bool enabled) { Preferences::SetInt(DebugModeKey, enabled ? 1 : 0); }

void ZubSdk::SetPlugin(std::shared_ptr<IZubVexaPlugin> newPlugin) { plugin = std::move(newPlugin); }

void ZubSdk::Initialize(ZubSdkInitializationMode initializationMode, bool consent,
                        const std::map<std::string, std::string>& extraParameters,
                        const ZubContextSignalsConfiguration& contextSignalsConfiguration) {
    ZubPublisherSignals::Initialize(consent, contextSignalsConfiguration);
    SetSdkParameter("enable_self_attribution_tracking", "true");
    // These follow the fixed parameter above, so a caller can send another value for the same key.
    for (const auto& [key, value] : extraParameters) SetSdkParameter(key, value);
    // Sent after the caller's parameters, so that an entry of theirs named tcf_mode is followed by
    // the value that matches the consent: "1" with it, "2" without.
    SetSdkParameter("tcf_mode", consent ? "1" : "2");
    Start(initializationMode);
}

bool ZubSdk::IsSdkInitialized() { return plugin && plugin->IsInitialized(); }

void ZubSdk::SetTestAdsEnabled(bool enabled) {
    if (plugin) plugin->SetTestMode(enabled);
}

void ZubSdk::SetDebugModeEnabled(bool enabled) {
    if (plugin) plugin->SetVerboseLogging(enabled);
    // Switching debug mode off sends no counterpart, so a percentage that was sent before is not
    // taken back here.
    if (enabled) SetSdkParameter("diagnostic_sampling_percentage", "100");
}

void ZubSdk::SetPublisherSignal(const std::string& key, const std::string& value) {
    if (plugin) plugin->SetPublisherSignal(key, value);
}

void ZubSdk::SetPublisherSignals(const std::string& json) {
    if (plugin) plugin->SetPublisherSignals(json);
}

void ZubSdk::SetSdkParameter(const std::string& key, const std::string& value) {
    if (plugin) plugin->SetSdkParameter(key, value);
}

std::optional<std::string> ZubSdk::LogSdkStateSnapshot() {
    return plugin ? plugin->LogSdkDebugInfo() : std::nullopt;
}

// Answers from the collected signals and not from the plugin, so it doesn't depend on one being
// set.
std::optional<std::string> ZubSdk::LogSdkDebugInfo() {
    return ZubPublisherSignals::GetLastCollectedSignals();
}

void ZubSdk::LoadInterstitial() {
    if (plugin) plugin->LoadInterstitial();
}
bool ZubSdk::IsInterstitialReady() { return plugin && plugin->IsInterstitialReady(); }
void ZubSdk::ShowInterstitial() {
    if (plugin) plugin->ShowInterstitial();
}

void ZubSdk::LoadRewardedAd() {
    if (plugin) plugin->LoadRewardedAd();
}
bool ZubSdk::IsRewardedAdReady() { return plugin && plugin->IsRewardedAdReady(); }
void ZubSdk::ShowRewardedAd() {
    if (plugin) plugin->ShowRewardedAd();
}

}  // namespace ombrik
