/*
 * Stores single values under a key in the device's preferences, with one overload of Read and
 * Write for each type. Types without an entry kind of their own are converted: bool to a number,
 * DateTime to text. Each pair must keep to the same form, or values already stored can't be read
 * back.
 */
#include "common/utility/SavedValue.h"

#include "platform/data/Numbers.h"
#include "platform/system/Preferences.h"

namespace ombrik::savedValues {

int Read(const std::string& key, int defaultValue) { return Preferences::GetInt(key, defaultValue); }
// The default passes through as 0 or 1. A stored number other than 1 reads as false.
bool Read(const std::string& key, bool defaultValue) { return Preferences::GetInt(key, defaultValue) == 1; }
float Read(const std::string& key, float defaultValue) { return Preferences::GetFloat(key, defaultValue); }
std::string Read(const std::string& key, const std::string& defaultValue) {
    return Preferences::GetText(key, defaultValue);
}
DateTime Read(const std::string& key, DateTime defaultValue) {
    // Text that doesn't parse as a number gives the default, just as a missing entry does when its
    // text comes back empty.
    const auto fileTime = ParseInt64(Preferences::GetText(key));
    return fileTime ? DateTime::FromFileTime(*fileTime) : defaultValue;
}

void Write(const std::string& key, int value) { Preferences::SetInt(key, value); }
void Write(const std::string& key, bool value) { Preferences::SetInt(key, value); }
void Write(const std::string& key, float value) { Preferences::SetFloat(key, value); }
void Write(const std::string& key, const std::string& value) { Preferences::SetText(key, value); }
void Write(const std::string& key, DateTime value) {
    // The file time is written as decimal text, which Read parses back as a 64-bit integer.
    Preferences::SetText(key, std::to_string(value.ToFileTime()));
}

}  // namespace ombrik::savedValues
