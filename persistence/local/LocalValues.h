#pragma once

#include <optional>
#include <string>

#include "platform/data/DateTime.h"

namespace ombrik {

// Preferences that go together with rewards. A copy of them reaches the disk in one step with the records of the same
// flush, so a killed game has claimed and been paid, or neither. Setting one is cheap and forces no write.
class LocalValues {
public:
    static int GetInt(const std::string& key, int defaultValue = 0);
    static float GetFloat(const std::string& key, float defaultValue = 0);
    static std::string GetText(const std::string& key, const std::string& defaultValue = {});
    static DateTime GetDate(const std::string& key, DateTime defaultValue = {});
    static void SetInt(const std::string& key, int value);
    static void SetFloat(const std::string& key, float value);
    static void SetText(const std::string& key, const std::string& value);
    static void SetDate(const std::string& key,
                        DateTime value);  // a text: 100-nanosecond steps since 1601, UTC

    // How often one was set, for whoever wants to know whether anything is new.
    static int Changes();
    // For the records' journal: all that were ever set; none when nothing was set since the last call.
    static std::optional<std::string> TakeChanges();
    // What the journal has takes their place. Only the first time: later on memory knows better.
    static void Restore(const std::optional<std::string>& text);
};

}  // namespace ombrik
