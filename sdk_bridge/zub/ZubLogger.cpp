/*
 * Drops lines above the current level, then gives the rest to the custom logger or, if none is
 * set, to the engine's log with the tag in front.
 */
#include "sdk_bridge/zub/ZubLogger.h"

#include "platform/core/Log.h"
#include "platform/scene/Engine.h"

namespace ombrik {

ZubLogger::LogLevel ZubLogger::CurrentLogLevel = LogLevel::Debug;
std::shared_ptr<ZubLogger::ICustomLogger> ZubLogger::CustomLogger;

namespace {

constexpr const char* Tag = "[ZubSdk]";
const ResetHook reset([] {
    ZubLogger::CurrentLogLevel = ZubLogger::LogLevel::Debug;
    ZubLogger::CustomLogger = nullptr;
});

}  // namespace

void ZubLogger::Log(const std::string& message, LogLevel level) {
    // The order of the enum matters here: at Warning (2), Debug (3) is dropped and Error (1)
    // passes, while None (0) drops all three.
    if (level > CurrentLogLevel) return;
    // The local copy keeps the logger alive until its call has returned.
    if (const auto logger = CustomLogger) {
        logger->Log(Tag, message, level);
        return;
    }
    const std::string line = std::string(Tag) + " " + message;
    if (level == LogLevel::Error)
        ombrik::Log::Error(line);
    else if (level == LogLevel::Warning)
        ombrik::Log::Warning(line);
    else
        ombrik::Log::Information(line);
}

}  // namespace ombrik
