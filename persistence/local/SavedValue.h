#pragma once

#include <functional>
#include <string>
#include <utility>

#include "platform/data/DateTime.h"

namespace ombrik {

// Reads and writes a value of each type in the preferences; see LocalValues.
namespace savedValues {
int Read(const std::string& key, int defaultValue);
bool Read(const std::string& key, bool defaultValue);  // 1 or 0
float Read(const std::string& key, float defaultValue);
std::string Read(const std::string& key, const std::string& defaultValue);
DateTime Read(const std::string& key, DateTime defaultValue);
void Write(const std::string& key, int value);
void Write(const std::string& key, bool value);
void Write(const std::string& key, float value);
void Write(const std::string& key, const std::string& value);
void Write(const std::string& key, DateTime value);
}  // namespace savedValues

// A value with a place of its own in the device's preferences. It is read on first use and then kept here, so
// two handles on one key do not see each other's changes.
template <class T>
class SavedValue {
public:
    // With `saveOnChange` every assignment is written at once, the first read of a missing value included: it
    // writes the default. `onChanged` runs after each assignment and after the first read.
    SavedValue(std::string key, T defaultValue, bool saveOnChange, std::function<void()> onChanged = nullptr)
        : _key(std::move(key)),
          _value(std::move(defaultValue)),
          _saveOnChange(saveOnChange),
          _onChanged(std::move(onChanged)) {}

    const T& Value() {
        if (!_isLoaded) SetValue(savedValues::Read(_key, _value));
        return _value;
    }
    operator const T&() { return Value(); }

    void SetValue(T value) {
        _isLoaded = true;
        _value = std::move(value);
        if (_saveOnChange) savedValues::Write(_key, _value);
        if (_onChanged) _onChanged();
    }
    SavedValue& operator=(T value) {
        SetValue(std::move(value));
        return *this;
    }

    void Save() { savedValues::Write(_key, Value()); }

private:
    std::string _key;
    T _value;  // the default until it is loaded
    bool _isLoaded = false;
    bool _saveOnChange;
    std::function<void()> _onChanged;
};

using SavedInt = SavedValue<int>;
using SavedBool = SavedValue<bool>;
using SavedFloat = SavedValue<float>;
using SavedString = SavedValue<std::string>;
using SavedDateTime = SavedValue<DateTime>;

}  // namespace ombrik
