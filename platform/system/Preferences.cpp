/*
 * Keeps typed values in a map that is filled from a JSON file on first use and written back by
 * Flush. Each public method takes the mutex, and those that need the values call Load first; the
 * helpers expect the lock to be held and must not take it again. Changes only set a flag, which
 * tells Flush whether there is anything to write. A file that can't be parsed as a whole is read
 * line by line, and what is found replaces it.
 */
#include "platform/system/Preferences.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <mutex>
#include <sstream>
#include <variant>

#include "platform/core/Log.h"
#include "platform/data/Json.h"
#include "platform/data/Numbers.h"
#include "platform/system/Files.h"

namespace ombrik {

namespace {

constexpr const char* FileName = "preferences.json";

using Value = std::variant<int, float, std::string>;
// Both ValueOf and ToText rely on this order: the index of a variant picks its name in the file.
constexpr const char* KindNames[] = {"int", "float", "text"};  // in the order of Value

std::mutex mutex;  // guards all below
// std::less<> lets a string_view be looked up without making a string of it.
std::map<std::string, Value, std::less<>> values;
bool isLoaded = false;
bool hasChanged = false;

Value ValueOf(const std::string& kind, const Json& json) {
    if (kind == KindNames[0]) return ToInt(static_cast<double>(json.AsInteger()));
    if (kind == KindNames[1]) return static_cast<float>(json.AsDouble());
    if (kind == KindNames[2]) return json.AsString();
    throw JsonError(fmt::format("\"{}\" is no kind of value", kind));
}

// What is no number counts as missing: a slider would keep it for ever. Earlier versions wrote it as null.
void Keep(const std::string& key, const std::string& kind, const Json& json) {
    if (json.IsNull()) return;
    Value value = ValueOf(kind, json);
    const float* number = std::get_if<float>(&value);
    if (!number || !std::isnan(*number)) values[key] = std::move(value);
}

// Flush writes a line for each entry, so that a damaged one takes no other along.
void LoadWhatIsReadable(const std::string& text) {
    std::istringstream lines(text);
    std::size_t kind = 0;
    for (std::string line; std::getline(lines, line);) {
        const auto begin = line.find_first_not_of(' '), end = line.find_last_not_of(", ");
        if (begin == line.npos || end == line.npos) continue;
        // The end of one object leads to the next kind, even if the line that names it is damaged:
        // after the "int" entries the kind goes from 0 to 1, and what follows is read as float. It
        // stays at 2 after the last one.
        if (line[begin] == '}') kind = std::min(kind + 1, std::size(KindNames) - 1);
        try {
            // Makes a document of its own from each line: `"a": 1,` loses its comma and becomes
            // `{"a": 1}`, and `"int": {` becomes `{"int": {}}`. A lone brace doesn't parse and
            // ends in the catch below.
            const Json entry = Json::Parse("{" + line.substr(0, end + 1) + (line[end] == '{' ? "}}" : "}"));
            const auto& [key, json] = entry.AsObject().at(0);
            const auto head = std::ranges::find(KindNames, key);
            // A text shows its kind by itself; for a number the object that it stands in decides.
            if (!json.IsObject())
                Keep(key, KindNames[json.IsString() ? 2 : kind], json);
            else if (head != std::end(KindNames))
                kind = head - std::begin(KindNames);
        } catch (const std::exception&) {
            continue;
        }
    }
}

// One object for each kind of value, because JSON does not tell 1 from 1.0.
std::string ToText() {
    Json::Members kinds;
    for (const char* kind : KindNames) kinds.emplace_back(kind, Json::Members());
    for (const auto& [key, value] : values) {
        Json json = std::visit([](const auto& held) { return Json(held); }, value);
        kinds[value.index()].second.AsObject().emplace_back(key, std::move(json));
    }
    return Json(std::move(kinds)).ToText({.Indent = 4});
}

void Load() {
    if (isLoaded) return;
    values.clear();
    hasChanged = false;
    if (const auto text = Files::Read(FileName)) {
        try {
            const Json kinds = Json::Parse(*text);
            for (const auto& [kind, entries] : kinds.AsObject()) {
                for (const auto& [key, json] : entries.AsObject()) Keep(key, kind, json);
            }
        } catch (const JsonError& error) {
            // Some entries may have been kept before the error, so the reading by line starts from
            // nothing.
            values.clear();
            LoadWhatIsReadable(*text);
            // Has the next Flush write the values even if replacing the file fails here.
            hasChanged = true;
            Log::Error(fmt::format("The preferences are damaged; {} of them can still be read: {}",
                                   values.size(), error.what()));
            Guarded("keeping the damaged preferences", [] {
                Log::Information("The damaged file is kept as " +
                                 Files::Replace(FileName, ToText()).string());
            });
        }
    }
    // Set last: if reading the file throws, the next use tries again.
    isLoaded = true;
}

template <class T>
T Get(std::string_view key, T defaultValue) {
    std::lock_guard lock(mutex);
    Load();
    const auto found = values.find(key);
    // get_if gives null for a value of another type, which then counts as missing.
    const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : std::move(defaultValue);
}

void Set(std::string_view key, Value value) {
    std::lock_guard lock(mutex);
    Load();
    const auto [kept, isNew] = values.try_emplace(std::string(key), value);
    // An equal value of the same type leaves nothing to flush. An int 1 and a float 1 differ, so
    // setting one over the other changes the type that is kept.
    if (!isNew && kept->second == value) return;
    kept->second = std::move(value);
    hasChanged = true;
}

}  // namespace

int Preferences::GetInt(std::string_view key, int defaultValue) { return Get(key, defaultValue); }
float Preferences::GetFloat(std::string_view key, float defaultValue) { return Get(key, defaultValue); }
std::string Preferences::GetText(std::string_view key, std::string_view defaultValue) {
    // Get needs one of the types in Value, and string_view is none of them.
    return Get(key, std::string(defaultValue));
}

bool Preferences::Has(std::string_view key) {
    std::lock_guard lock(mutex);
    Load();
    // True for a value of any type, so GetInt may still give its default for a key that is there.
    return values.contains(key);
}

void Preferences::SetInt(std::string_view key, int value) { Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { Set(key, value); }
void Preferences::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

void Preferences::Delete(std::string_view key) {
    std::lock_guard lock(mutex);
    Load();
    const auto found = values.find(key);
    if (found == values.end()) return;
    values.erase(found);
    hasChanged = true;
}

void Preferences::DeleteAll() {
    std::lock_guard lock(mutex);
    // Without loading first, the next use would read the file and bring the old values back.
    Load();
    values.clear();
    hasChanged = true;
}

bool Preferences::Flush() {
    std::lock_guard lock(mutex);
    if (!hasChanged) return true;
    try {
        Files::Write(FileName, ToText());
        // Reached only if the write did not throw; otherwise the flag stays set, and the result is
        // false.
        hasChanged = false;
    } catch (const FileError& error) {
        Log::Error(fmt::format("The preferences were not saved. {}", error.what()));
    }
    return !hasChanged;
}

void Preferences::Reload() {
    std::lock_guard lock(mutex);
    // The old values stay in the map until the next Load clears them.
    isLoaded = false;
    hasChanged = false;
}

}  // namespace ombrik
