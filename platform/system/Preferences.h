#pragma once

#include <string>
#include <string_view>

namespace ombrik {

// Small values that the device keeps between runs. Reads come from memory; changes are seen at once and reach
// the disk with the next flush: the engine flushes when the game pauses and when it quits. May be used from
// any thread.
class Preferences {
public:
    // A missing key and a value of another type give the default.
    static int GetInt(std::string_view key, int defaultValue = 0);
    static float GetFloat(std::string_view key, float defaultValue = 0);
    static std::string GetText(std::string_view key, std::string_view defaultValue = {});
    static bool Has(std::string_view key);

    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);
    static void Delete(std::string_view key);
    static void DeleteAll();

    // Writes what changed. A failure is logged, and the next flush tries again. True once the disk has everything.
    static bool Flush();
    // Forgets what is in memory and was not flushed; the next use reads the file again, as a new run would.
    static void Reload();
};

}  // namespace ombrik
