/*
 * Keeps the player's records as objects and passes their texts to a storage that it shares with
 * the reader and the writer. Install fills the list, LoadAll reads the device and asks the server,
 * and only then do saves reach the queue that Flush empties. Since reader and writer see texts and
 * not objects, a flush has to come before anything that compares, commits or sends. Detach ends
 * the loaded state, and with it the effect of further saves.
 */
#include "persistence/DataManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "persistence/DataReader.h"
#include "persistence/DataWriter.h"
#include "persistence/NakamaStorage.h"
#include "persistence/OwedPurchases.h"
#include "persistence/RecordText.h"
#include "persistence/local/LocalValues.h"
#include "persistence/local/SavedTogether.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaServer.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Type.h"
#include "server_client/messages/Storage.h"

namespace ombrik {

DataManager::DataManager(Ref<NakamaServer> server)
    : _storage(std::make_shared<NakamaStorage>(server->DeviceId())),
      _reader(std::make_shared<DataReader>(_storage, server)),
      _writer(std::make_shared<DataWriter>(_storage, _reader, server)) {
    _reader->Flush = [this] { Flush(); };
    // During the start the server's copies may replace records at any time; later the owner's
    // CanReplace decides, if it is set.
    _reader->CanReplace = [this] { return !_isLoaded || !CanReplace || CanReplace(); };
    _reader->OnReplaced = [this](const std::vector<std::string>& keys) { TakeReplaced(keys); };
}

// Harmless after an earlier Dispose: the records are no longer loaded then, so nothing is flushed
// again.
DataManager::~DataManager() { Dispose(); }

void DataManager::Install(std::unique_ptr<ServerBaseData> record, std::function<void()> onLoaded) {
    if (_isLoaded) return;
    const Type* type = &record->GetType();
    _keys.push_back(record->Key());
    _loadDataCallbacks[type] = std::move(onLoaded);
    _records[type] = std::move(record);
}

Ref<ServerBaseData> DataManager::GetData(const Type& type) const {
    if (!_isLoaded) return nullptr;
    const auto found = _records.find(&type);
    return found == _records.end() ? nullptr : found->second.get();
}

Task<> DataManager::LoadAll(double longestInSeconds) {
    const auto self = shared_from_this();
    std::set<std::string> idleKeys;
    for (const auto& [type, record] : _records)
        if (!record->CountsAsPlaying()) idleKeys.insert(record->Key());
    _storage->Load(_keys, std::move(idleKeys));
    LocalValues::Restore(_storage->Get(JournalFile::LocalValues).Text);
    // Filled before the server is asked, so that the device's own state is there if no answer
    // comes in time.
    for (const auto& [type, record] : _records) Fill(*record);
    const Task<bool> reading = _reader->Read();
    const Task<> time = tasks::DelayRealtime(longestInSeconds);
    // With a limit of 5 seconds, an answer after 3 ends the wait at 3. A later one isn't
    // cancelled: if it replaces records, TakeReplaced then takes the path for a running game.
    co_await tasks::Until([=] { return reading.IsDone() || time.IsDone(); });
    if (_storage->IsClosed()) co_return;
    // Set before the callbacks, since GetData returns null until then. A callback can find other
    // records whose OnLoaded hasn't run yet.
    _isLoaded = true;
    for (const auto& [type, record] : _records) {
        Register(*record);
        if (const auto& action = _loadDataCallbacks[type]) action();
    }
}

void DataManager::Fill(ServerBaseData& record) {
    const std::string& key = record.Key();
    const auto& text = _storage->Get(key).Text;
    try {
        if (!text) return record.Init();
        const std::vector<std::string> problems = ReadRecord(record, *text);
        if (problems.empty()) return;
        _storage->SetAside(key, problems.front());
        // What could be read is kept. The old time of saving stays with it, so the repair doesn't
        // pass for a newer save.
        _storage->Change(key, WriteRecord(record), _storage->Get(key).Entry.SavedAt);
    } catch (const Error& error) {
        _storage->SetAside(key, error.what());
        // Marked as new, the record gives way to a differing copy of the server whatever the
        // reader's verdict is.
        _storage->Edit(key) = {.Entry = {.IsNew = true}};
        record.Init();
    }
}

void DataManager::Register(ServerBaseData& record) {
    record.OnSave = [this](ServerBaseData& saved) {
        const Type* type = &saved.GetType();
        // Three saves between two flushes make one entry, and the text is made at the flush, so it
        // has the latest values.
        if (std::ranges::find(_queue, type) == _queue.end()) _queue.push_back(type);
    };
    Guarded(record.Key() + ".OnLoaded", [&] { record.OnLoaded(); });
}

void DataManager::ReplaceData(std::unique_ptr<ServerBaseData> record) {
    auto& place = _records[&record->GetType()];
    if (place) {
        place->OnSave = nullptr;
        // The old object may be the caller, so it lives on until the next Tick clears the list.
        _detached.push_back(std::move(place));
    }
    place = std::move(record);
    // Has to come before Save, which reaches the queue through OnSave.
    if (_isLoaded) Register(*place);
    place->Save();
}

std::unique_ptr<ServerBaseData> DataManager::CreateFromRawData(const std::string& key,
                                                               const std::string& text) const {
    const auto found =
        std::ranges::find(_records, key, [](const auto& entry) { return entry.first->Name(); });
    if (found == _records.end()) return nullptr;
    std::unique_ptr<Described> made = found->first->Create();
    std::unique_ptr<ServerBaseData> record(dynamic_cast<ServerBaseData*>(made.release()));
    try {
        // Problems are only logged: the caller gets the record with whatever could be read, also
        // after a parse error, and owns it. It isn't installed.
        for (const std::string& problem : ReadRecord(*record, text)) Log::Error(problem);
    } catch (const Error& error) {
        Log::Error(fmt::format("Data {} json parse error\n {}", key, error.what()));
    }
    return record;
}

Task<std::shared_ptr<SharedData>> DataManager::LoadSharedData(std::string userId) {
    return _reader->LoadSharedDataAsync(std::move(userId));
}

void DataManager::Tick() {
    if (!_isLoaded) return;
    const auto self = shared_from_this();  // newer copies of the server may end it here
    _detached.clear();
    Flush();
    _storage->Commit().Forget();
    // Copies that were held back are judged against the texts just flushed.
    _reader->EndWaiting();
    _writer->Tick();
}

// If a record can't be written, its last text is kept, and the others are written all the same.
void DataManager::Flush() {
    // Runs before the queue is taken, so that records saved by it still belong to this flush.
    if (_isLoaded && SavedTogether::Renew)
        Guarded("renewing what belongs to the records", SavedTogether::Renew);
    FlushLocal();
    const std::int64_t now = Clock::UtcNow().ToUnixSeconds();
    const bool isIdle = !_reader->IsPlaying();
    // The queue is emptied first: a record saved during the loop waits for the next flush. It
    // holds types, so a record replaced meanwhile is written in its new form.
    for (const Type* type : std::exchange(_queue, {})) {
        const ServerBaseData& record = *_records.at(type);
        Guarded("writing " + record.Key(),
                [&] { _storage->Change(record.Key(), WriteRecord(record), now, isIdle); });
    }
}

Task<bool> DataManager::SavePendingData() {
    Flush();
    const Task<bool> saving = _storage->Commit();
    // The result tells only about the disk; nobody waits for the server here.
    _writer->ForceWriteDataToCloud().Forget();
    return saving;
}

bool DataManager::SavePendingDataNow() {
    Flush();
    return _storage->CommitNow();
}

void DataManager::Touch() {
    if (!_isLoaded) return;
    // Asked before the reader notes this touch, which would reset the pause that is measured here.
    if (_reader->MayComeFromElsewhere()) Wake();
    _reader->Touch();
}

void DataManager::Wake() {
    if (!_isLoaded) return;
    // Has to precede the reader's Wake, which forgets the touches: afterwards the waiting records
    // would be written as idle.
    Flush();
    _reader->Wake();
    _reader->Read().Forget();
}

void DataManager::PutAside() {
    SavePendingDataNow();
    // If nothing was played or pressed here, nothing is sent.
    if (_isLoaded && (_storage->PlayedAt() || _reader->IsTouched()))
        _writer->ForceWriteDataToCloud().Forget();
}

bool DataManager::IsDiskFull() const { return _storage->IsDiskFull(); }

Task<bool> DataManager::SendPendingData() {
    Flush();
    return _writer->ForceWriteDataToCloud();
}

// Waits for the records that are saved in the same frame, so that both reach the disk together.
void DataManager::SaveLocalFile(std::string text) { _localFile = std::move(text); }

void DataManager::FlushLocal() {
    // Before the load the journal hasn't been read: written now, it would have no records, and all progress were lost.
    if (!_isLoaded) return;
    // Taken out as it is written, so the same text isn't written again by the next flush.
    if (_localFile) _storage->Change(JournalFile::LocalSave, *std::exchange(_localFile, std::nullopt), 0);
    if (const auto values = LocalValues::TakeChanges())
        _storage->Change(JournalFile::LocalValues, *values, 0);
}

std::optional<std::string> DataManager::LocalFile() const {
    // A text that still waits is newer than the one in the storage.
    return _localFile ? _localFile : _storage->Get(JournalFile::LocalSave).Text;
}

void DataManager::SetLocalFileAside(const std::string& reason) {
    _storage->SetAside(JournalFile::LocalSave, reason);
    _storage->Edit(JournalFile::LocalSave) = {};
}

void DataManager::EndFrame() {
    if (!_localFile) return;
    Flush();
    _storage->Commit().Forget();
}

// The storage has the server's copies. During a start their records are filled anew; later the whole game is loaded again.
void DataManager::TakeReplaced(const std::vector<std::string>& keys) {
    if (_isLoaded) {
        // The waiting records are dropped without a flush, or they would overwrite the copies that
        // the storage has just received.
        Detach();
        _storage->Close();
        if (OnReplaced) OnReplaced();
        return;
    }
    for (auto& [type, record] : _records) {
        if (std::ranges::find(keys, record->Key()) == keys.end()) continue;
        // A fresh object keeps no values of the old one. Callbacks are found by type, so they
        // still run for it.
        std::unique_ptr<Described> made = type->Create();
        record.reset(dynamic_cast<ServerBaseData*>(made.release()));
        Fill(*record);
    }
}

void DataManager::Detach() {
    // Must come before _isLoaded is cleared, as it does nothing afterwards. Waiting records are
    // lost here, so callers that want them flush first.
    FlushLocal();
    _queue.clear();
    _isLoaded = false;
    for (const auto& [type, record] : _records) record->OnSave = nullptr;
}

void DataManager::ClearData() {
    Detach();
    LocalValues::ChangeAccount(_storage->User, "");
    LocalValues::KeepForNextAccount();
    _storage->Clear();
}

void DataManager::ClearOldDataAndWriteNewOne(const std::string& userId,
                                             const std::vector<StorageObject>& records) {
    // The reader compares purchases by the texts in the storage, so the latest currency record has
    // to be there before the account changes.
    Flush();
    _reader->TakeAccount({userId, records});
    Detach();
    _storage->Close();
}

void DataManager::Dispose() {
    if (_isLoaded) Flush();
    Detach();
    _storage->Close();
}

}  // namespace ombrik
