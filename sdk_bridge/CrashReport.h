#pragma once

#include <functional>
#include <map>
#include <string>

namespace ombrik {

// Whether crash reports work.
class CrashReportInitializer {
public:
    // Called with whether the start succeeded: at once when it is over already.
    static void Subscribe(std::function<void(bool succeeded)> callback);
};

class CrashReportWrapper {
public:
    // Goes along with later crash reports.
    static void SetCustomData(const std::string& key, const std::string& value);
    static const std::map<std::string, std::string>& CustomData();
};

}  // namespace ombrik
