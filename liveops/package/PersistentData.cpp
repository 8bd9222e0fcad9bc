/*
 * Keeps values by key in memory and mirrors them in one JSON file. The constructor reads the file
 * once; later reads come from memory, and a change marks the content and posts a save to the main
 * thread. The posted save shares ownership of the content, so it can still run after the
 * blackboard is gone. The destructor writes waiting changes at once, which leaves such a late save
 * nothing to do.
 */
#include "liveops/package/PersistentData.h"

#include "platform/core/Log.h"
#include "platform/data/Split.h"
#include "platform/data/TextCase.h"
#include "platform/system/MainThread.h"

namespace ombrik::Tesker {

struct PersistentData::Content {
    explicit Content(const std::string& fileName) : File(fileName + ".json") {}

    void Save() {
        if (!IsChanged) return;
        IsChanged = false;
        Json::Members members;
        for (const auto& [key, value] : Values) members.emplace_back(key, value);
        Guarded("a blackboard", [&] { File.WriteCache(Json(std::move(members)).ToText({.Indent = 2})); });
    }

    CacheSystem File;
    std::map<std::string, std::string> Values;
    bool IsChanged = false;
};

namespace {

// Keys that differ only in case or outer blanks are one entry: " Coins " and "coins" are the same.
std::string Normalised(std::string_view key) { return ToLower(TrimView(key)); }

}  // namespace

PersistentData::PersistentData(const std::string& fileName) : _content(std::make_shared<Content>(fileName)) {
    std::string text;
    Guarded("a blackboard", [&] { text = _content->File.ReadCache(); });
    if (text.empty()) return;
    try {
        const Json json = Json::Parse(text);
        for (const auto& [key, value] : json.AsObject()) _content->Values[key] = value.AsString();
    } catch (const JsonError& error) {
        // The error may come after some members were read, so those are dropped too.
        _content->Values.clear();
        Log::Error("Content deserialization failed with content:\n" + text +
                   "\nDue to this failure return content will be empty.");
    }
}

PersistentData::~PersistentData() { _content->Save(); }

void PersistentData::TrySave() {
    // If the flag was set already, a save is waiting and will write this change as well.
    if (std::exchange(_content->IsChanged, true)) return;
    MainThread::Post([content = _content] { content->Save(); });
}

bool PersistentData::HasKey(std::string_view key) const { return _content->Values.contains(Normalised(key)); }

void PersistentData::Set(std::string_view key, const Json& value) {
    if (value.IsNull() || key.empty()) return;
    // Values are kept as JSON text: the number 5 becomes "5", and a string keeps its quotes. `Get`
    // parses this text back, while `GetAll` hands it out as it is.
    _content->Values[Normalised(key)] = value.ToText();
    TrySave();
}

Json PersistentData::Get(std::string_view key) const {
    const auto found = _content->Values.find(Normalised(key));
    if (found == _content->Values.end() || found->second.empty()) return {};
    try {
        return Json::Parse(found->second);
    } catch (const JsonError& error) {
        Log::Error(error.what());
        return {};
    }
}

std::map<std::string, std::string> PersistentData::GetAll() const { return _content->Values; }

void PersistentData::Remove(std::string_view key) {
    if (_content->Values.erase(Normalised(key)) > 0) TrySave();
}

void PersistentData::Clear() { _content->File.DeleteCache(); }

}  // namespace ombrik::Tesker
