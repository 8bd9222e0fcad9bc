/*
 * Sends each read and write to the accessor of LocalValues that fits its type. The overload is
 * chosen by the type of the default or the value, so a key has to be read with the type it was
 * written with.
 */
#include "persistence/local/SavedValue.h"

#include "persistence/local/LocalValues.h"

namespace ombrik::savedValues {

int Read(const std::string& key, int defaultValue) { return LocalValues::GetInt(key, defaultValue); }
// The default becomes 1 or 0 on its way in. Any stored number other than 1, such as 2, reads as
// false.
bool Read(const std::string& key, bool defaultValue) { return LocalValues::GetInt(key, defaultValue) == 1; }
float Read(const std::string& key, float defaultValue) { return LocalValues::GetFloat(key, defaultValue); }
std::string Read(const std::string& key, const std::string& defaultValue) {
    return LocalValues::GetText(key, defaultValue);
}
DateTime Read(const std::string& key, DateTime defaultValue) {
    return LocalValues::GetDate(key, defaultValue);
}

void Write(const std::string& key, int value) { LocalValues::SetInt(key, value); }
void Write(const std::string& key, bool value) { LocalValues::SetInt(key, value); }
void Write(const std::string& key, float value) { LocalValues::SetFloat(key, value); }
void Write(const std::string& key, const std::string& value) { LocalValues::SetText(key, value); }
void Write(const std::string& key, DateTime value) { LocalValues::SetDate(key, value); }

}  // namespace ombrik::savedValues
