#pragma once

#include <exception>
#include <memory>
#include <string>

namespace ombrik {

// The log of the ad network's bridge. Can be used from any thread, but levels and loggers may only be set on
// the main thread, before the bridge starts.
class ZubLogger {
public:
    enum class LogLevel { None, Error, Warning, Debug };

    // Gets the lines instead of the engine's log.
    class ICustomLogger {
    public:
        virtual ~ICustomLogger() = default;
        virtual void Log(const std::string& tag, const std::string& message, LogLevel level) = 0;
    };

    static LogLevel CurrentLogLevel;  // less important lines are left out
    static std::shared_ptr<ICustomLogger> CustomLogger;

    static void LogError(const std::string& message) { Log(message, LogLevel::Error); }
    static void LogError(const std::exception& exception) { Log(exception.what(), LogLevel::Error); }
    static void LogWarning(const std::string& message) { Log(message, LogLevel::Warning); }
    static void LogDebug(const std::string& message) { Log(message, LogLevel::Debug); }
    static void Log(const std::string& message, LogLevel level);
};

}  // namespace ombrik
