#include "persistence/JournalFile.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>

#include "platform/core/Log.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Preferences.h"

namespace ombrik {

namespace {

constexpr const char* LocalDataFolderPrefix = "NakamaLocal_";
constexpr const char* JournalName = "Journal.json";
constexpr const char* BehindName = "Behind";  // an empty file, which can be written even to a full disk

Files::Path FolderOf(const std::string& deviceId) { return LocalDataFolderPrefix + deviceId; }

// The time of the last save; -1 if there are no records.
std::int64_t LastTimeIn(const Files::Path& folder) {
    std::int64_t last = Files::Exists(folder / BehindName) ? 0 : -1;  // 0: there may be no journal
    try {
        if (const auto text = Files::Read(folder / JournalName)) {
            for (const auto& [key, entry] : ReadJson<Journal>(*text).Records)
                last = std::max(last, entry.SavedAt);
        }
    } catch (const Error&) {
        return 0;  // the mirror files still have the records
    }
    return last;
}

void WriteJournal(const Files::Path& folder, Journal journal) {
    journal.Seal();
    Files::Write(folder / JournalName, JsonWriter({.OmitDefaults = true}).Write(journal).ToText());
}

void KeepDamaged(const Files::Path& file, const std::string& reason) {
    Log::Error(fmt::format("Saved progress can't be read: {}: {}", file.string(), reason));
    Guarded("setting a damaged file aside", [&] {
        Log::Information(fmt::format("The damaged file is kept as {}", Files::SetAside(file).string()));
    });
}

}  // namespace

JournalFile::JournalFile(const std::string& deviceId, Codec codec)
    : _folder(FolderOf(deviceId)), _encryptionHandler(std::move(codec)) {}

bool JournalFile::Exists(const std::string& deviceId) { return Files::Exists(FolderOf(deviceId)); }

std::optional<std::string> JournalFile::FindDevice() {
    std::optional<std::string> device;
    std::int64_t latest = -1;
    for (const Files::Path& folder : Files::List("")) {
        const std::string name = folder.filename().string();
        if (!name.starts_with(LocalDataFolderPrefix)) continue;
        const std::int64_t last = LastTimeIn(folder);
        if (last <= latest) continue;
        latest = last;
        device = name.substr(std::strlen(LocalDataFolderPrefix));
    }
    return device;
}

bool JournalFile::IsBehind() const { return Files::Exists(_folder / BehindName); }

Files::Path JournalFile::MirrorOf(const std::string& key) const {
    return key == LocalSave ? Files::Path(LocalSave) : _folder / (key + ".data");
}

std::optional<Journal> JournalFile::Read() const {
    const Files::Path file = _folder / JournalName;
    try {
        if (const auto text = Files::Read(file)) return ReadJson<Journal>(*text);
    } catch (const Error& error) {
        KeepDamaged(file, error.what());
    }
    return std::nullopt;
}

std::optional<std::string> JournalFile::ReadMirror(const std::string& key) const {
    const Files::Path file = MirrorOf(key);
    try {
        const auto content = Files::Read(file);
        if (!content || key == LocalSave) return content;
        if (content->empty()) throw FormatError("The file is empty.");
        return _encryptionHandler->Decrypt(*content);
    } catch (const Error& error) {
        KeepDamaged(file, error.what());
        return std::nullopt;
    }
}

void JournalFile::SetAside(const std::string& key, const std::string& text, const std::string& reason) const {
    WriteMirror(key, text);
    KeepDamaged(MirrorOf(key), reason);
}

bool JournalFile::WriteMirror(const std::string& key, const std::string& text) const {
    try {
        Files::Write(MirrorOf(key), key == LocalSave ? text : _encryptionHandler->Encrypt(text));
        return true;
    } catch (const FileError& error) {
        Log::Error(error.what());  // nothing is lost: the text stays in the journal
        return false;
    }
}

JournalFile::Result JournalFile::Write(const Image& image) {
    const std::lock_guard lock(_mutex);
    if (_isCleared || image.Number <= _lastNumber) return {.IsSafe = !_isCleared && _isFindable};
    try {
        WriteJournal(_folder, image.Content);
    } catch (const std::exception& error) {
        Log::Error(fmt::format("Progress can't be saved now. {}", error.what()));
        if (!IsBehind()) Guarded("a full disk", [&] { Files::Write(_folder / BehindName, ""); });
        return {};
    }
    if (IsBehind()) Guarded("a full disk", [&] { Files::Delete(_folder / BehindName); });
    _lastNumber = image.Number;
    if (!_isFindable) _isFindable = Preferences::Flush();
    Result result{.IsSafe = _isFindable};
    for (const std::string& key : image.Keys) {
        if (WriteMirror(key, *image.Content.Records.at(key).Text)) result.Keys.push_back(key);
    }
    return result;
}

void JournalFile::Clear(const std::string* localSave) {
    const std::lock_guard lock(_mutex);
    _isCleared = true;
    if (localSave) WriteMirror(LocalSave, *localSave);
    Preferences::Flush();
    Guarded("clearing saved progress", [&] { WriteJournal(_folder, {}); });
    Guarded("clearing saved progress", [&] { Files::DeleteFolder(_folder); });
}

}  // namespace ombrik
