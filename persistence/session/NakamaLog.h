#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(NakamaLogLevel, Info, Warning, Error, None)

// Log lines about the connection to the game server. They never contain a token or a part of one.
class NakamaLog {
public:
    using LogLevel = NakamaLogLevel;
    static LogLevel Level;  // less important lines are left out

    static void LogInfo(std::string_view message);
    static void LogWarning(std::string_view message);
    static void LogError(std::string_view message);
    static void LogFailure(std::string_view message, const std::exception& caught);  // see Http.h
    static std::string GetColoredText(std::string text, std::string_view color) { return text; }
};

}  // namespace ombrik
