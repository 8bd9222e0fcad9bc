#pragma once

#include <optional>
#include <string>

#include "platform/data/DateTime.h"

namespace ombrik {

// Preferences that are set together with rewards. A copy of them reaches the disk in one step with the records that are
// saved in the same frame, so that a killed game has set them and granted the reward, or neither. Setting one is cheap.
class LocalValues {
public:
    static int GetInt(const std::string& key, int defaultValue = 0);
    static float GetFloat(const std::string& key, float defaultValue = 0);
    static std::string GetText(const std::string& key, const std::string& defaultValue = {});
    static DateTime GetDate(const std::string& key, DateTime defaultValue = {});
    static void SetInt(const std::string& key, int value);
    static void SetFloat(const std::string& key, float value);
    static void SetText(const std::string& key, const std::string& value);
    // A text: 100-nanosecond steps since 1601, UTC.
    static void SetDate(const std::string& key, DateTime value);

    // Counts all calls that set a value, so that callers can tell whether there is anything new.
    static int Changes();
    // For the records' journal: all values that were ever set. Empty if none was set since the last call.
    static std::optional<std::string> TakeChanges();
    // At the start of the program, sets the values that the journal has. Later calls do nothing: those in memory are newer.
    static void Restore(const std::optional<std::string>& text);
    // Quests belong to the account, all other values to the device. Puts the quests of `from` aside, and takes up those of
    // `to`. `from` is empty if that account never comes back, `to` for a new account.
    static void ChangeAccount(const std::string& from, const std::string& to);
    // For a logout: the values stay, and the journal of the next account gets them.
    static void KeepForNextAccount();
};

}  // namespace ombrik
