#pragma once

#include <string_view>

namespace ombrik {

// The log of the publisher SDK and its packages. Debug lines are off by default.
class TeskerLog {
public:
    static void EnableDebugLogs(bool enabled);
    static void LogDebug(std::string_view tag, std::string_view message);
    static void LogError(std::string_view tag, std::string_view message);
};

}  // namespace ombrik
