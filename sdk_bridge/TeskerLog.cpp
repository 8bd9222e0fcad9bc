/*
 * Passes lines to the engine's logger: errors unconditionally, debug lines only while hasDebugLogs
 * is set.
 */
#include "sdk_bridge/TeskerLog.h"

#include "framework/ILogger.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

bool hasDebugLogs = false;
// Without this hook the switch would keep its value across a reset.
const ResetHook reset([] { hasDebugLogs = false; });

}  // namespace

void TeskerLog::EnableDebugLogs(bool enabled) { hasDebugLogs = enabled; }

void TeskerLog::LogDebug(std::string_view tag, std::string_view message) {
    if (hasDebugLogs) EngineLogger().Log(message, tag);
}

void TeskerLog::LogError(std::string_view tag, std::string_view message) {
    EngineLogger().LogError(message, tag);
}

}  // namespace ombrik
