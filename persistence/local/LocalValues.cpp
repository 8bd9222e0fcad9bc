/*
 * Keeps preferences in two places: each setter writes the value to the preferences and also notes
 * it in a copy, which TakeChanges hands out as JSON for the journal. Restore goes the other way
 * and replaces the noted preferences with those of a saved text. A list of keys among the
 * preferences makes it possible to delete values that this text doesn't have. Getters read the
 * preferences alone.
 */
#include "persistence/local/LocalValues.h"

#include <sstream>
#include <string_view>
#include <utility>

#include "persistence/local/QuestKeys.h"
#include "persistence/records/RecordBounds.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/OrderedMap.h"
#include "platform/scene/Engine.h"
#include "platform/system/Preferences.h"

namespace ombrik {

namespace {

struct LocalValuesCopy {
    DESCRIBED_RECORD(LocalValuesCopy)
    OrderedMap<std::string, int> Ints;
    OrderedMap<std::string, float> Floats;
    OrderedMap<std::string, std::string> Texts;
};
DESCRIBE(LocalValuesCopy, Ints, Floats, Texts)

// The preference that lists all keys, one per line, so that values are found that the journal doesn't contain.
constexpr const char* KeysKey = "LocalValues";

const std::string AsidePrefix = "QuestsOf:";  // before the account

LocalValuesCopy copy;
bool hasChanged = true;
int changes = 0;
bool isRestored = false;
const ResetHook reset([] {
    copy = {};
    hasChanged = true;
    isRestored = false;
});

template <class T>
void Note(OrderedMap<std::string, T>& values, const std::string& key, const T& value) {
    // The copy decides whether the key is already listed. Keys must not contain a line break,
    // which separates them in the list.
    if (!values.contains(key)) Preferences::SetText(KeysKey, Preferences::GetText(KeysKey) + key + '\n');
    values[key] = value;
    hasChanged = true;
    ++changes;
}

bool IsOfQuests(const std::string& key) {
    return std::ranges::any_of(questKeys::All, [&](std::string_view end) { return key.ends_with(end); });
}

void SetAll(const LocalValuesCopy& values) {
    for (const auto& [key, value] : values.Ints) LocalValues::SetInt(key, value);
    for (const auto& [key, value] : values.Floats) LocalValues::SetFloat(key, value);
    for (const auto& [key, value] : values.Texts) LocalValues::SetText(key, value);
}

}  // namespace

int LocalValues::GetInt(const std::string& key, int defaultValue) {
    return Preferences::GetInt(key, defaultValue);
}
float LocalValues::GetFloat(const std::string& key, float defaultValue) {
    return Preferences::GetFloat(key, defaultValue);
}
std::string LocalValues::GetText(const std::string& key, const std::string& defaultValue) {
    return Preferences::GetText(key, defaultValue);
}
DateTime LocalValues::GetDate(const std::string& key, DateTime defaultValue) {
    const auto fileTime = ParseInt64(Preferences::GetText(key));
    return fileTime ? DateTime::FromFileTime(*fileTime) : defaultValue;
}

void LocalValues::SetInt(const std::string& key, int value) {
    Preferences::SetInt(key, value);
    Note(copy.Ints, key, value);
}
void LocalValues::SetFloat(const std::string& key, float value) {
    Preferences::SetFloat(key, value);
    Note(copy.Floats, key, value);
}
void LocalValues::SetText(const std::string& key, const std::string& value) {
    Preferences::SetText(key, value);
    Note(copy.Texts, key, value);
}
void LocalValues::SetDate(const std::string& key, DateTime value) {
    SetText(key, std::to_string(value.ToFileTime()));
}

int LocalValues::Changes() { return changes; }

std::optional<std::string> LocalValues::TakeChanges() {
    // Clears the flag while testing it. The text holds the whole copy, not only what changed.
    if (!std::exchange(hasChanged, false)) return std::nullopt;
    return JsonWriter().Write(copy).ToText();
}

void LocalValues::Restore(const std::optional<std::string>& text) {
    // Works once until the next reset, even if the text turns out to be unreadable.
    if (std::exchange(isRestored, true)) return;
    LocalValuesCopy saved;
    std::vector<std::string> problems;  // a value that can't be read doesn't affect the others
    const bool isReadable = Guarded("restoring preferences", [&] {
        Json json = Json::Parse(text.value_or("{}"));
        if (std::string changes = KeepWithinBounds(KeysKey, json); !changes.empty())
            problems.push_back(std::move(changes));
        JsonReader({.Problems = &problems}).Read(saved, json);
    });
    if (!problems.empty()) Log::Warning(std::string(KeysKey) + ": " + problems.front());
    if (!isReadable) return;
    // Deletes whatever has been listed so far, so a value that was set before Restore and isn't in
    // the text is lost.
    std::istringstream keys(Preferences::GetText(KeysKey));
    for (std::string key; std::getline(keys, key);) Preferences::Delete(key);
    Preferences::Delete(KeysKey);
    // Has to be emptied before SetAll, or Note would take the keys for listed and not add them to
    // the new list.
    copy = {};
    SetAll(saved);
}

void LocalValues::ChangeAccount(const std::string& from, const std::string& to) {
    LocalValuesCopy quests;
    // Setting a key that exists doesn't insert, so the loop may go on. The value is kept aside
    // first, because it refers into the copy and becomes 0 with SetInt.
    for (const auto& [key, value] : copy.Ints) {
        if (!IsOfQuests(key)) continue;
        quests.Ints[key] = value;
        SetInt(key, 0);
    }
    for (const auto& [key, value] : copy.Texts) {
        if (!IsOfQuests(key)) continue;
        quests.Texts[key] = value;
        SetText(key, "");
    }
    if (!from.empty()) SetText(AsidePrefix + from, JsonWriter().Write(quests).ToText());
    // Going from A to B, A's quest values now lie under QuestsOf:A, and those once kept under
    // QuestsOf:B come back; if there are none, the quests stay at 0 or empty.
    SetAll(ReadJson<LocalValuesCopy>(GetText(AsidePrefix + to, "{}")));
}

void LocalValues::KeepForNextAccount() {
    Preferences::Delete(KeysKey);  // otherwise the next start, without a journal, would delete the values
    // Lets the next TakeChanges return the copy again, though no value has changed.
    hasChanged = true;
}

}  // namespace ombrik
