#pragma once

#include <functional>
#include <map>
#include <string>

namespace ombrik {

// Tells whether crash reports work.
class CrashReportInitializer {
public:
    // The callback gets whether the start has succeeded, at once if it is over already.
    static void Subscribe(std::function<void(bool succeeded)> callback);
};

class CrashReportWrapper {
public:
    // Added to all later crash reports.
    static void SetCustomData(const std::string& key, const std::string& value);
    static const std::map<std::string, std::string>& CustomData();
};

}  // namespace ombrik
