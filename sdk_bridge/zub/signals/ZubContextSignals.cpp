/*
 * Starts a platform library for contextual signals once, then passes it a trigger whenever
 * RefreshSignal is called. The library answers through SaveSignals, which keeps the newest answer
 * under a lock for LatestSignals, while the member GetLatestSignals asks the library itself.
 * Separately, a converter turns a map of texts into typed JSON values.
 */
#include "sdk_bridge/zub/signals/ZubContextSignals.h"

#include <mutex>

#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "sdk_bridge/zub/ZubLogger.h"
#include "sdk_bridge/zub/ZubSdkCallbacks.h"

namespace ombrik {

namespace {

// Guards latestSignals alone, because the library may answer on another thread while LatestSignals
// copies the value.
std::mutex signalsLock;
Json latestSignals = Json::Members();
ZubContextSignalsConfiguration loadedConfiguration;
const ResetHook reset([] {
    ZubContextSignals::SaveSignals(Json::Members());
    loadedConfiguration = {};
});

}  // namespace

void ZubContextSignals::Initialize(const ZubContextSignalsConfiguration& config) {
    using Trigger = ZubContextSignalsTriggerNames;
    if (_isInitialized) return;
    // Stored before the checks, so a disabled configuration or one without a key can still be read
    // back afterwards.
    loadedConfiguration = config;
    if (!_platformSdk->IsSupported()) return;  // nobody misses a key where there is nothing to start
    if (!config.enabled) {
        ZubLogger::LogWarning("Ambrel could not be initialized because the configuration is disabled.");
        return;
    }
    if (config.licenseKey.empty()) {
        ZubLogger::LogWarning("Ambrel could not be initialized because the license key is empty.");
        return;
    }
    // A start refused above leaves the flag unset, so a later call with a usable configuration can
    // still succeed.
    _isInitialized = true;
    _platformSdk->Initialize(config.licenseKey, config.delay);
    ZubLogger::LogDebug(Format("Ambrel is set up with a delay of {0} ms", config.delay));
    RefreshSignal(Trigger::TriggerBeforeBidRequest, Trigger::Unknown);
}

void ZubContextSignals::RefreshSignal(const std::string& trigger, const std::string& id) {
    if (_isInitialized) _platformSdk->GetSignals(trigger, id, &ZubContextSignals::SaveSignals);
}

Json ZubContextSignals::GetLatestSignals() const {
    return _isInitialized ? _platformSdk->GetLatestSignals() : Json::Members();
}

const ZubContextSignalsConfiguration& ZubContextSignals::LoadedContextSignalsConfiguration() {
    return loadedConfiguration;
}

Json ZubContextSignals::LatestSignals() {
    const std::lock_guard lock(signalsLock);
    return latestSignals;
}

void ZubContextSignals::SaveSignals(Json signals) {
    const std::lock_guard lock(signalsLock);
    latestSignals = std::move(signals);
}

Json ZubDictionaryConverter::ConvertValues(const std::map<std::string, std::string>& values) {
    Json converted = Json::Members();
    for (const auto& [key, text] : values) {
        const Json entry = Json::Members{{key, text}};
        // Asking twice with opposite fallbacks tells a boolean from other text: "false" gives
        // false both times, but "abc" gives false and then true, so it goes on to the number
        // tests. Integers are tried before fractions, or a whole number would be stored as a
        // float.
        const bool isTrue = ZubSdkUtils::GetBoolFromDictionary(entry, key, false);
        if (isTrue || !ZubSdkUtils::GetBoolFromDictionary(entry, key, true))
            converted.Set(key, isTrue);
        else if (const auto whole = ParseInt(text))
            converted.Set(key, *whole);
        else if (const auto number = ParseDouble(text))
            converted.Set(key, static_cast<float>(*number));
        else
            converted.Set(key, text);
    }
    return converted;
}

}  // namespace ombrik
