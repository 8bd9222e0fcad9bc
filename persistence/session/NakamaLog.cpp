/*
 * Puts a common prefix before log lines and drops those below the chosen level.
 */
#include "persistence/session/NakamaLog.h"

#include <fmt/format.h>

#include "platform/core/Log.h"
#include "platform/system/Http.h"

namespace ombrik {

// By default info lines and warnings are dropped; None would drop errors too.
NakamaLogLevel NakamaLog::Level = NakamaLogLevel::Error;

void NakamaLog::LogInfo(std::string_view message) {
    if (Level <= LogLevel::Info) Log::Information(fmt::format("[Nakama] {}", message));
}

void NakamaLog::LogWarning(std::string_view message) {
    if (Level <= LogLevel::Warning) Log::Warning(fmt::format("[Nakama] {}", message));
}

void NakamaLog::LogError(std::string_view message) {
    if (Level <= LogLevel::Error) Log::Error(fmt::format("[Nakama] {}", message));
}

void NakamaLog::LogFailure(std::string_view message, const std::exception& caught) {
    // The qualifier selects the free function; without it, this method would call itself without
    // end.
    if (Level <= LogLevel::Error) ombrik::LogFailure(fmt::format("[Nakama] {}", message), caught);
}

}  // namespace ombrik
