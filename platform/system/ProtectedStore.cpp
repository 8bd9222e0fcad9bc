#include "platform/system/ProtectedStore.h"

#include <fmt/format.h>

#include <mutex>

#include "platform/core/Log.h"
#include "platform/data/Json.h"
#include "platform/system/Files.h"

namespace ombrik {

namespace {

constexpr const char* FileName = "protected.json";

std::mutex mutex;  // guards the file, which is read and written anew each time: it is small and seldom used

std::optional<Json::Members> unwritten;  // what the file should hold, after a failure

Json::Members ReadAll() {
    if (unwritten) return *unwritten;
    const auto text = Files::Read(FileName);
    if (!text) return {};
    try {
        const Json json = Json::Parse(*text);
        for (const auto& member : json.AsObject()) member.second.AsString();
        return json.AsObject();
    } catch (const JsonError&) {
        // The message of the error might show a part of what is protected.
        const Files::Path kept = Files::SetAside(FileName);
        Log::Error(
            fmt::format("The protected store is damaged and starts anew; the old file is kept as \"{}\".",
                        kept.string()));
        return {};
    }
}

// An old file goes when the new one can't be written: what was deleted must not come back.
void WriteAll(const Json::Members& members) {
    try {
        Files::Write(FileName, Json(members).ToText(), FileAccess::OwnerOnly);
        unwritten.reset();
    } catch (const FileError& error) {
        Log::Error(fmt::format("The protected store was not saved. {}", error.what()));
        unwritten = members;
        Guarded("the protected store", [] { Files::Delete(FileName); });
    }
}

}  // namespace

std::optional<std::string> ProtectedStore::Get(std::string_view key) {
    std::lock_guard lock(mutex);
    const Json store = ReadAll();
    const Json* value = store.Find(key);
    return value ? std::optional(value->AsString()) : std::nullopt;
}

void ProtectedStore::Set(std::string_view key, std::string_view value) {
    std::lock_guard lock(mutex);
    Json store = ReadAll();
    store.Set(std::string(key), value);
    WriteAll(store.AsObject());
}

void ProtectedStore::Delete(std::string_view key) {
    std::lock_guard lock(mutex);
    Json::Members members = ReadAll();
    if (std::erase_if(members, [&](const Json::Member& member) { return member.first == key; }) == 0) return;
    WriteAll(members);
}

}  // namespace ombrik
