#include "persistence/DataWriter.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "persistence/session/NakamaServer.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/system/Device.h"
#include "server_client/messages/Storage.h"

namespace ombrik {

namespace {

constexpr std::size_t SentLimit = 32;  // hashes that are kept, to recognise requests that arrive late
constexpr auto AllInOne = std::numeric_limits<std::size_t>::max();

std::size_t SizeOf(const WriteStorageObject& object) {
    constexpr std::size_t frame = 50;
    return object.Collection->size() + object.Key->size() + object.Value->size() + object.Version->size() +
           frame;
}

}  // namespace

DataWriter::DataWriter(std::shared_ptr<NakamaStorage> storage, std::shared_ptr<DataReader> reader,
                       Ref<NakamaServer> server)
    : _storage(std::move(storage)), _reader(std::move(reader)), _server(server) {}

bool DataWriter::IsDone() const {
    return std::ranges::none_of(_storage->Keys(),
                                [&](const std::string& key) { return _storage->Get(key).Entry.Unsent; });
}

void DataWriter::Tick() {
    if (!_isSending && Clock::UnscaledTime() - _lastTime >= WriteToCloudCooldownInSeconds)
        ForceWriteDataToCloud().Forget();
}

Task<bool> DataWriter::ForceWriteDataToCloud() {
    const auto self = shared_from_this();
    co_await tasks::Until([self] { return !self->_isSending; });
    const bool hasWork = !IsDone() || !KeysToReadFirst().empty();
    if (!_storage->IsClosed() && _server->IsOnline() && hasWork) co_await SendAll();
    co_return IsDone();
}

Task<> DataWriter::SendAll() {
    _isSending = true;
    _lastTime = Clock::UnscaledTime();
    try {
        while (co_await SendNext()) {
        }
    } catch (const std::exception& error) {
        NakamaLog::LogFailure("Failed to write.", error);
    }
    _isSending = false;
}

// Records that have to be read before anything is sent: all, as long as the owner of these records is unclear, and
// those whose copy on the server hasn't been read since the start, because another device may have changed it.
std::vector<std::string> DataWriter::KeysToReadFirst() const {
    if (!_reader->BelongsToUser()) return _storage->Keys();
    std::vector<std::string> keys;
    for (const std::string& key : _storage->Keys()) {
        const StoredRecord& record = _storage->Get(key);
        if (!record.IsRead || (record.IsPostponed && _reader->CanReplace())) keys.push_back(key);
    }
    return keys;
}

// Records that were saved together are sent together, if they fit.
std::vector<WriteStorageObject> DataWriter::NextBatch(std::size_t sizeLimit) const {
    std::vector<std::string> unsent;
    for (const std::string& key : _storage->Keys()) {
        const StoredRecord& record = _storage->Get(key);
        if (record.Entry.Unsent && record.Text && !record.IsPostponed) unsent.push_back(key);
    }
    const auto timeOf = [&](const std::string& key) { return _storage->Get(key).Entry.SavedAt; };
    std::ranges::stable_sort(unsent, {}, timeOf);

    std::vector<WriteStorageObject> batch;
    std::size_t size = 0;
    for (std::size_t i = 0; i < unsent.size();) {
        const std::size_t first = batch.size();
        const std::int64_t time = timeOf(unsent[i]);
        for (; i < unsent.size() && timeOf(unsent[i]) == time; ++i) {
            const StoredRecord& record = _storage->Get(unsent[i]);
            batch.push_back({NakamaStorage::CollectionName, unsent[i], record.Text, record.Entry.Version});
            size += SizeOf(batch.back());
        }
        if (size <= sizeLimit) continue;
        if (first > 0) {
            batch.resize(first);
        } else {
            while (batch.size() > 1 && size > sizeLimit) {
                size -= SizeOf(batch.back());
                batch.pop_back();
            }
        }
        break;
    }
    return batch;
}

void DataWriter::NoteAsSent(const std::vector<WriteStorageObject>& batch) {
    for (const WriteStorageObject& object : batch) {
        NakamaStorage::LogInfo(
            fmt::format("Writing to Cloud: {}  {} bytes", *object.Key, object.Value->size()));
        auto& sent = _storage->Edit(*object.Key).Entry.Sent;
        const std::string hash = Sha256Hex(*object.Value);
        std::erase(sent, hash);
        sent.push_back(hash);
        if (sent.size() > SentLimit) sent.erase(sent.begin());
    }
}

Task<bool> DataWriter::SendNext() {
    if (const auto keys = KeysToReadFirst(); !keys.empty()) {
        if (!co_await _reader->Read(keys) || _storage->IsClosed()) co_return false;
        if (!KeysToReadFirst().empty()) co_return false;
    }
    const bool isAlone = _storage->IsDiskFull();
    const std::vector<WriteStorageObject> batch = NextBatch(isAlone ? AllInOne : WriteToCloudBatchSizeLimit);
    if (batch.empty()) co_return false;
    NoteAsSent(batch);
    const bool isSafe = co_await _storage->Commit();
    if (_storage->IsClosed()) co_return false;
    if (!isSafe && !isAlone) co_return true;

    std::optional<StorageObjectAcks> answer;
    bool isRefused = false;
    try {
        answer = co_await _server->Client().WriteStorageObjectsAsync(WriteStorageObjectsRequest{batch});
    } catch (const ApiResponseException& error) {
        if (error.GrpcStatusCode == GrpcStatusCode::UNAUTHENTICATED) {
            NakamaLog::LogWarning("The session is over, or the account has been left: nothing is sent.");
            co_return false;
        }
        if (error.GrpcStatusCode != GrpcStatusCode::INVALID_ARGUMENT) throw;
        isRefused = true;
    }
    if (_storage->IsClosed()) co_return false;
    if (isRefused) co_return co_await ReadAgain(batch);
    if (answer && Acknowledge(batch, *answer)) co_return true;
    NakamaLog::LogError("Failed to write multiple objects, no acks received");
    co_return false;
}

// Called when the server has another version: another device has written, or an earlier request of this one
// has arrived late.
Task<bool> DataWriter::ReadAgain(std::vector<WriteStorageObject> batch) {
    const std::string first = *batch.front().Key;
    NakamaStorage::LogInfo("Version mismatch on writing: " + first + " and what goes with it");
    if (!co_await _reader->Read(_storage->Keys()) || _storage->IsClosed()) co_return false;
    const bool isSame = std::ranges::all_of(batch, [&](const WriteStorageObject& object) {
        const StoredRecord& record = _storage->Get(*object.Key);
        return record.Entry.Version == object.Version && !record.IsPostponed;
    });
    if (isSame) Log::Error("The server refuses " + first + " and what was saved with it.");
    co_return !isSame;
}

bool DataWriter::Acknowledge(const std::vector<WriteStorageObject>& batch, const StorageObjectAcks& answer) {
    bool hasArrived = false;
    for (const StorageObjectAck& ack : answer.Acks) {
        const auto object = std::ranges::find(batch, ack.Key, &WriteStorageObject::Key);
        if (object == batch.end()) continue;
        hasArrived = true;
        NakamaStorage::LogInfo("Saved to Cloud: " + *ack.Key);
        StoredRecord& record = _storage->Edit(*ack.Key);
        _storage->SetVersion(*ack.Key, ack.Version.value_or(""));
        record.Entry.IsNew = false;
        if (record.Text == object->Value) record.Entry.Unsent = false;  // otherwise it has changed since
    }
    _storage->Commit().Forget();
    return hasArrived;
}

}  // namespace ombrik
