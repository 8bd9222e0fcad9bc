#include "persistence/JournalFile.h"

#include <fmt/format.h>

#include "platform/core/Log.h"
#include "platform/data/Base64.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"

namespace ombrik {

namespace {

constexpr const char* journalName = "Journal.json";

void WriteJournal(const Files::Path& folder, const Journal& journal) {
    Files::Write(folder / journalName, JsonWriter({.OmitDefaults = true}).Write(journal).ToText());
}

void KeepDamaged(const Files::Path& file, const std::string& reason) {
    Log::Error(fmt::format("Saved progress can't be read: {}: {}", file.string(), reason));
    Guarded("setting a damaged file aside", [&] {
        Log::Information(fmt::format("The damaged file is kept as {}", Files::SetAside(file).string()));
    });
}

}  // namespace

JournalFile::JournalFile(const std::string& deviceId) : _folder("NakamaLocal_" + deviceId) {}

Files::Path JournalFile::MirrorOf(const std::string& key) const {
    return key == LocalSave ? Files::Path(LocalSave) : _folder / (key + ".data");
}

std::optional<Journal> JournalFile::Read() const {
    const Files::Path file = _folder / journalName;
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
        return DecodeBase64(*content);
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
        Files::Write(MirrorOf(key), key == LocalSave ? text : EncodeBase64(text));
        return true;
    } catch (const FileError& error) {
        Log::Error(error.what());  // nothing is lost: the text stays in the journal
        return false;
    }
}

JournalFile::Result JournalFile::Write(const Image& image) {
    const std::lock_guard lock(_mutex);
    if (_isCleared || image.Number <= _lastNumber) return {.IsSafe = !_isCleared};
    try {
        WriteJournal(_folder, image.Content);
    } catch (const std::exception& error) {
        Log::Error(fmt::format("Progress can't be saved now. {}", error.what()));
        return {};
    }
    _lastNumber = image.Number;
    Result result{.IsSafe = true};
    for (const std::string& key : image.Keys) {
        if (WriteMirror(key, *image.Content.Records.at(key).Text)) result.Keys.push_back(key);
    }
    return result;
}

void JournalFile::Clear(const std::string* localSave) {
    const std::lock_guard lock(_mutex);
    _isCleared = true;
    if (localSave) WriteMirror(LocalSave, *localSave);
    Guarded("clearing saved progress", [&] { WriteJournal(_folder, {}); });
    Guarded("clearing saved progress", [&] { Files::DeleteFolder(_folder); });
}

}  // namespace ombrik
