/*
 * Keeps the custom values for crash reports in one map until a reset; Grindle::LogException copies
 * them into its event. Subscribe reports success inside the call.
 */
#include "sdk_bridge/CrashReport.h"

#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

std::map<std::string, std::string> customData;
const ResetHook reset([] { customData.clear(); });

}  // namespace

void CrashReportInitializer::Subscribe(std::function<void(bool)> callback) { callback(true); }

void CrashReportWrapper::SetCustomData(const std::string& key, const std::string& value) {
    customData[key] = value;
}

const std::map<std::string, std::string>& CrashReportWrapper::CustomData() { return customData; }

}  // namespace ombrik
