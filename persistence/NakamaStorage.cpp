/*
 * Holds the records in memory and brings them to the disk through JournalFile. Load fills them
 * from the journal, the records' own files or old preferences; from then on Edit marks changes,
 * and TakeImage copies the whole state for one write. Commit has that image written on a worker
 * thread, CommitNow on the calling one, and Note then takes the outcome back into the records.
 * WriteAll leaves the main thread only for the write itself, so the records have no lock and
 * belong to that thread. Load must come before a record's key is used.
 */
#include "persistence/NakamaStorage.h"

#include <algorithm>
#include <utility>

#include "persistence/RecordText.h"
#include "persistence/session/NakamaLog.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Numbers.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"

namespace ombrik {

namespace {

// Preferences that earlier versions of the program, without a journal, read.
constexpr const char* LastSeenDataVersionsPrefix = "NakamaLastSeenCloudVersions_";
constexpr const char* LastSavedTimestampPrefix = "SavedDataTimestamp_";

constexpr std::int64_t LongAgo = 1;

// A missing text matches no hash, and an empty hash matches no text, since a SHA-256 in hex has 64
// digits. Choose then goes on to its last line.
bool HasHash(const std::optional<std::string>& text, const std::string& hash) {
    return text && Sha256Hex(*text) == hash;
}

// The text that was saved. If its hash is damaged, the journal's text counts if it can be read.
std::optional<std::string> Choose(const std::string& hash, std::optional<std::string> inJournal,
                                  const std::optional<std::string>& mirror) {
    if (HasHash(inJournal, hash)) return inJournal;
    if (HasHash(mirror, hash)) return mirror;
    // Neither text has the right hash here. The mirror is taken if the journal has no text, or has
    // one that can't be read while a mirror exists; otherwise the journal's text stays.
    return !inJournal || (mirror && !IsReadable(inJournal)) ? mirror : inJournal;
}

}  // namespace

void NakamaStorage::LogInfo(const std::string& message) { NakamaLog::LogInfo("[Storage] " + message); }

NakamaStorage::NakamaStorage(std::string deviceId)
    : _deviceId(std::move(deviceId)), _file(std::make_shared<JournalFile>(_deviceId)) {
    // Creates both entries, so that Get and Edit find them even before Load.
    _records[JournalFile::LocalSave];
    _records[JournalFile::LocalValues];
}

std::string NakamaStorage::PreferenceOf(const char* prefix, const std::string& key) const {
    return prefix + key + "_" + _deviceId;
}

void NakamaStorage::Load(const std::vector<std::string>& keys, std::set<std::string> idleKeys) {
    _keys = keys;
    _idleKeys = std::move(idleKeys);
    std::optional<Journal> journal = _file->Read();
    const bool isWhole = journal && journal->IsWhole();
    if (journal && !isWhole)
        Log::Error("The journal is damaged. What it lacks is read from the records' own files.");
    // Without a whole journal one has to be written, even if no record changes.
    _hasChanged = !isWhole;
    // Each call moves its entry out of the journal. What is left after the last one belongs to
    // classes unknown here and goes to _others, so the order of these steps matters.
    LoadRecord(JournalFile::LocalSave, journal, isWhole);
    LoadRecord(JournalFile::LocalValues, journal, isWhole);
    for (const std::string& key : keys) LoadRecord(key, journal, isWhole);
    // A damaged journal counts like none here, as soon as one of `keys` has a text.
    _isOlder = !isWhole &&
               std::ranges::any_of(keys, [&](const std::string& key) { return Get(key).Text.has_value(); });
    if (!journal) return;
    if (isWhole) User = journal->User;  // of a damaged one it may be wrong; the next login tells
    _others = std::move(journal->Records);
}

// Moves the entry out of `journal`.
void NakamaStorage::LoadRecord(const std::string& key, std::optional<Journal>& journal, bool isWhole) {
    StoredRecord& record = _records[key];
    const bool isLeftOut = journal && !journal->Records.contains(key);
    // A whole journal that lacks a key is believed, except for the local save, whose own file is
    // still asked. A damaged journal may have lost the entry, so there the file is asked for every
    // key.
    if (!journal || (isLeftOut && (!isWhole || key == JournalFile::LocalSave))) {
        record = LoadOlder(key);
    } else if (const auto found = journal->Records.find(key); found != journal->Records.end()) {
        record.Entry = std::move(found->second);
        journal->Records.erase(found);
        // The hash and the text are taken out of the entry: the text lives in record.Text alone,
        // and the hash only serves this check.
        const std::string hash = std::exchange(record.Entry.Hash, {});
        const auto mirror = _file->ReadMirror(key);
        record.Text = Choose(hash, std::exchange(record.Entry.Text, std::nullopt), mirror);
        record.IsMirrored = record.Text == mirror;
        if (!hash.empty() && !HasHash(record.Text, hash)) {
            Log::Error("What was saved of " + key + " is damaged. If the server has it, its copy counts.");
            // A fresh entry has no version and counts as new, so that the server's copy can win.
            // Unsent changes keep their entry, because the server doesn't have them.
            if (!record.Entry.Unsent) record.Entry = {.IsNew = true};
        }
        // Makes the record look older than any real save, as the server may have a newer one.
        if (_file->IsBehind()) record.Entry.SavedAt = LongAgo;
    }  // a file without an entry in a whole journal is of a record that was given up
    // Without a text there is nothing to send, so the Unsent mark and version that LoadOlder may
    // have set are dropped.
    if (!record.Text) record.Entry = {.IsNew = true};
    _hasChanged |= record.Text && !record.IsMirrored;  // the record's own file is missing or damaged
}

// A record that an earlier version saved, without a journal. The server may not have it, so it counts as unsent.
StoredRecord NakamaStorage::LoadOlder(const std::string& key) const {
    StoredRecord record;
    record.Text = _file->ReadMirror(key);
    record.IsMirrored = true;
    record.Entry.Unsent = true;
    record.Entry.Version = Preferences::GetText(PreferenceOf(LastSeenDataVersionsPrefix, key));
    const std::string time = Preferences::GetText(PreferenceOf(LastSavedTimestampPrefix, key), "0");
    // "0" also stands for a preference that doesn't exist: the record then counts as saved now. A
    // time that can't be parsed becomes 0, the oldest.
    record.Entry.SavedAt = time == "0" ? Clock::UtcNow().ToUnixSeconds() : ParseInt64(time).value_or(0);
    return record;
}

// Marks the change before it is made, so call it only to change something, and Get to read. The
// key must be known.
StoredRecord& NakamaStorage::Edit(const std::string& key) {
    _hasChanged = true;
    return _records.at(key);
}

void NakamaStorage::Change(const std::string& key, std::string text, std::int64_t now, bool isIdle) {
    if (Get(key).Text == text) return;
    StoredRecord& record = Edit(key);
    record.Text = std::move(text);
    record.IsMirrored = false;
    if (std::ranges::find(_keys, key) == _keys.end()) return;  // only records are sent to the server
    JournalEntry& entry = record.Entry;
    // Example: the player changes a record at 100 and the game changes it at 200, before it is
    // sent. Time 100 stays and the record still counts as played. Had it been sent in between, it
    // would be idle since 200. The test needs the old Unsent, which is therefore set only below.
    if (!isIdle || entry.IsIdle || !entry.Unsent) {  // the game doesn't hide what the player has changed
        entry.SavedAt = now;
        entry.IsIdle = isIdle;
    }
    entry.Unsent = true;
}

void NakamaStorage::Replace(const std::string& key, std::optional<std::string> text,
                            const std::string& version) {
    StoredRecord& record = Edit(key);
    // Resets the whole record, including IsMirrored, so that the next write also renews its own
    // file. The text has to be set after this, or it would be wiped.
    record = {.Entry = {.Version = version, .SavedAt = Clock::UtcNow().ToUnixSeconds(), .IsNew = !text}};
    record.Text = std::move(text);
}

void NakamaStorage::Compare(const std::string& key, const std::optional<std::string>& text,
                            const std::string& version) {
    StoredRecord& record = Edit(key);
    JournalEntry& entry = record.Entry;
    entry.Version = version;
    entry.IsNew = false;
    if (text) entry.Sent = {Sha256Hex(*text)};
    // Without a text from the server, whatever we have counts as different and is to be sent.
    const bool isUnsent = record.Text && record.Text != text;
    // A difference that no Change has reported can't be put down to the player. A record that was
    // already unsent keeps its mark.
    if (isUnsent && !entry.Unsent) entry.IsIdle = true;
    entry.Unsent = isUnsent;
}

std::optional<std::int64_t> NakamaStorage::PlayedAt() const {
    std::optional<std::int64_t> last;
    for (const std::string& key : _keys) {
        const JournalEntry& entry = Get(key).Entry;
        // Example: unsent changes at 100 and 200 by the player and an idle one at 300 give 200.
        if (!entry.Unsent || entry.IsIdle || _idleKeys.contains(key)) continue;
        last = std::max(last.value_or(entry.SavedAt), entry.SavedAt);
    }
    return last;
}

void NakamaStorage::CountAsIdle() {
    // Also marks records that are already sent. That changes nothing for PlayedAt, which skips
    // them, and the next Change sets the mark anew.
    for (const std::string& key : _keys) Edit(key).Entry.IsIdle = true;
}

void NakamaStorage::CountAsPlayed(std::int64_t since) {
    for (const std::string& key : _keys) {
        const JournalEntry& entry = Get(key).Entry;
        // A change at exactly `since` counts as played. Edit is called only for a match, so that
        // otherwise nothing has to be written.
        if (entry.Unsent && entry.IsIdle && entry.SavedAt >= since) Edit(key).Entry.IsIdle = false;
    }
}

void NakamaStorage::SetAside(const std::string& key, const std::string& reason) {
    StoredRecord& record = Edit(key);
    // The record must have a text.
    _file->SetAside(key, *record.Text, reason);
    record.IsMirrored = false;
}

JournalFile::Image NakamaStorage::TakeImage() {
    // Cleared before the copy is used: a change during the write sets it again and gets into the
    // next image.
    _hasChanged = false;
    // The rising number keeps a late write from replacing a newer journal. The image starts with
    // _others, so that unknown records survive each write.
    JournalFile::Image image{++_imageNumber, {User, _others}};
    for (const auto& [key, record] : _records) {
        if (!record.Text) continue;
        JournalEntry& entry = image.Content.Records[key];
        entry = record.Entry;
        entry.Text = record.Text;
        if (!record.IsMirrored) image.Keys.push_back(key);
    }
    return image;
}

void NakamaStorage::Note(const JournalFile::Image& image, const JournalFile::Result& result) {
    _isDiskFull = !result.IsSafe;
    // What failed to reach the disk counts as changed again, so that the next commit retries it.
    if (_isDiskFull) _hasChanged = true;
    for (const std::string& key : result.Keys) {
        LogInfo("Saved to local: " + key);
        StoredRecord& record = _records.at(key);
        // The record may have changed while the worker wrote. Then its file holds an older text
        // and must be written again.
        if (record.Text == image.Content.Records.at(key).Text) record.IsMirrored = true;
    }
}

Task<bool> NakamaStorage::Commit() {
    if (!_nextCommit) _nextCommit.emplace();
    // Taken before WriteAll starts, which moves the source out of _nextCommit. Callers that come
    // before that share one task.
    const Task<bool> task = _nextCommit->Task();
    if (!_isWriting) WriteAll().Forget();
    return task;
}

// Whoever commits during a write waits for the next one, which takes all changes until then.
Task<> NakamaStorage::WriteAll() {
    // Keeps the object alive while the coroutine waits, even if its owner lets go of it.
    const auto self = shared_from_this();
    _isWriting = true;
    while (_nextCommit) {
        const TaskSource<bool> commit = *std::exchange(_nextCommit, std::nullopt);
        // With no changes there is nothing to write, and the commit succeeds. With changes after
        // closing nothing is written, and it gives false.
        JournalFile::Result result{.IsSafe = !_hasChanged};
        if (_hasChanged && !_isClosed) {
            const JournalFile::Image image = TakeImage();
            co_await tasks::OnWorker();
            result = _file->Write(image);
            co_await tasks::OnMainThread();
            Note(image, result);
        }
        commit.TrySetResult(result.IsSafe);
    }
    _isWriting = false;
}

// Only when the game pauses or ends, since preferences don't reach the disk before that.
void NakamaStorage::WritePreferences() const {
    for (const std::string& key : _keys) {
        const JournalEntry& entry = Get(key).Entry;
        Preferences::SetText(PreferenceOf(LastSeenDataVersionsPrefix, key), entry.Version);
        Preferences::SetText(PreferenceOf(LastSavedTimestampPrefix, key), std::to_string(entry.SavedAt));
    }
}

bool NakamaStorage::CommitNow() {
    if (!_isClosed) WritePreferences();
    // A background write isn't confirmed yet, so during one the full image is written again, even
    // without new changes. Its higher number makes it win whichever ends last.
    if (_isClosed || (!_hasChanged && !_isWriting)) return true;
    const JournalFile::Image image = TakeImage();
    const JournalFile::Result result = _file->Write(image);
    Note(image, result);
    return result.IsSafe;
}

void NakamaStorage::Close() {
    // Has to come first, since CommitNow writes nothing once _isClosed is set.
    CommitNow();
    _isClosed = true;
}

void NakamaStorage::Clear() {
    const StoredRecord& local = Get(JournalFile::LocalSave);
    // The text is handed over only if the local save's own file doesn't hold it yet. Unlike Close,
    // this writes no pending changes first.
    _file->Clear(local.Text && !local.IsMirrored ? &*local.Text : nullptr);
    _isClosed = true;
}

}  // namespace ombrik
