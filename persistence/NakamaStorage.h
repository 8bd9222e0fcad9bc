#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "persistence/JournalFile.h"
#include "platform/core/Task.h"

namespace ombrik {

// The state of one record on the device.
struct StoredRecord {
    std::optional<std::string> Text;  // as it was last saved; empty if it never was
    JournalEntry Entry;               // all but its text
    bool IsMirrored = false;          // the record's own file holds the text
};

// The device's copy of all records: what the disk holds, and what is on its way there. Changes count at once in
// memory; Commit brings them to the disk, together.
class NakamaStorage : public std::enable_shared_from_this<NakamaStorage> {
public:
    static constexpr const char* CollectionName = "PlayerData";  // where the server keeps records

    explicit NakamaStorage(std::string deviceId);

    // `idleKeys` are those of records that don't count as playing.
    void Load(const std::vector<std::string>& keys, std::set<std::string> idleKeys = {});
    // An earlier version saved the records, without a journal: they don't tell which of them the player has changed.
    bool IsOlder() const { return _isOlder; }

    std::string User;  // to whom the records belong; empty before the first login
    const std::vector<std::string>& Keys() const { return _keys; }
    const StoredRecord& Get(const std::string& key) const { return _records.at(key); }
    StoredRecord& Edit(const std::string& key);

    // Sets the record's text. Ignored if it is the same as before. With `isIdle` the game has changed it, not the player.
    void Change(const std::string& key, std::string text, std::int64_t now, bool isIdle = true);
    // Replaces the record by the server's copy. Without a text it begins anew.
    void Replace(const std::string& key, std::optional<std::string> text, const std::string& version);
    // Notes which copy the server has; without a text none that can be read. If ours differs, it is still to be sent.
    void Compare(const std::string& key, const std::optional<std::string>& text, const std::string& version);
    // When the player last changed something that is still to be sent, by the device's clock. Empty if he hasn't, or has
    // only looked around.
    std::optional<std::int64_t> PlayedAt() const;
    // The first makes all changes that are still to be sent idle ones, the second those since that time the player's.
    void CountAsIdle();
    void CountAsPlayed(std::int64_t since);
    // Keeps the record's text in a file of its own, because it can't be read completely.
    void SetAside(const std::string& key, const std::string& reason);
    // Forgets records of classes that this program doesn't have. For a logout.
    void ForgetOthers() { _others.clear(); }

    // True once everything that has changed so far is on the disk. A failure is logged, and the next call tries
    // again.
    Task<bool> Commit();
    // The same, but blocks until the disk has it.
    bool CommitNow();
    // The last writes to the disk have failed: after a crash only the server has the records.
    bool IsDiskFull() const { return _isDiskFull; }

    // Ends all use of the records in this session. Answers that arrive later change nothing.
    void Close();
    void Clear();  // also deletes them
    bool IsClosed() const { return _isClosed; }

    static void LogInfo(const std::string& message);  // about records that are read, saved and sent

private:
    JournalFile::Image TakeImage();
    void Note(const JournalFile::Image& image, const JournalFile::Result& result);
    Task<> WriteAll();
    std::string PreferenceOf(const char* prefix, const std::string& key) const;
    void WritePreferences() const;
    void LoadRecord(const std::string& key, std::optional<Journal>& journal, bool isWhole);
    StoredRecord LoadOlder(const std::string& key) const;

    const std::string _deviceId;
    const std::shared_ptr<JournalFile> _file;
    std::vector<std::string> _keys;
    std::set<std::string> _idleKeys;
    OrderedMap<std::string, StoredRecord> _records;
    OrderedMap<std::string, JournalEntry> _others;  // of classes that this program doesn't have
    std::int64_t _imageNumber = 0;
    std::optional<TaskSource<bool>> _nextCommit;
    bool _isOlder = false;
    bool _hasChanged = false;
    bool _isWriting = false;
    bool _isDiskFull = false;
    bool _isClosed = false;
};

}  // namespace ombrik
