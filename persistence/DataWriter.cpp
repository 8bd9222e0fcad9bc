#include "persistence/DataWriter.h"

#include <fmt/format.h>

#include <algorithm>

#include "persistence/OwedPurchases.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaServer.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Type.h"
#include "platform/system/Device.h"
#include "server_client/messages/Storage.h"

namespace ombrik {

namespace {

constexpr std::size_t SentLimit = 32;  // hashes that a record keeps, to know a write that arrives late

}  // namespace

DataWriter::DataWriter(std::shared_ptr<NakamaStorage> storage, std::shared_ptr<DataReader> reader,
                       Ref<NakamaServer> server)
    : _storage(std::move(storage)), _reader(std::move(reader)), _server(server) {}

bool DataWriter::IsDone() const {
    return std::ranges::none_of(_storage->Keys(),
                                [&](const std::string& key) { return _storage->Get(key).Entry.Unsent; });
}

void DataWriter::Tick() {
    if (_isSending || Clock::UnscaledTime() - _lastTime < WriteToCloudCooldownInSeconds) return;
    if (_isForced || _storage->PlayedAt() || (_reader->IsHere() && !IsDone())) {
        SendAll().Forget();
    } else if (_reader->HasToAsk()) {
        _lastTime = Clock::UnscaledTime();
        _reader->Read().Forget();
    }
}

Task<bool> DataWriter::ForceWriteDataToCloud() {
    const auto self = shared_from_this();
    _isForced = true;
    co_await tasks::Until([self] { return !self->_isSending; });
    co_await SendAll();
    co_return IsDone();
}

Task<> DataWriter::SendAll() {
    const auto self = shared_from_this();
    if (_storage->IsClosed() || !_server->IsOnline()) co_return;
    _isSending = true;
    _lastTime = Clock::UnscaledTime();
    try {
        while (co_await SendNext()) {
        }
    } catch (const std::exception& error) {
        NakamaLog::LogFailure("Failed to write.", error);
        _reader->AskAgain();
    }
    _isSending = false;
    if (IsDone()) _isForced = false;
}

std::vector<WriteStorageObject> DataWriter::NextBatch() const {
    std::vector<WriteStorageObject> batch;
    const bool hasPlayed = _storage->PlayedAt().has_value();
    for (const std::string& key : _storage->Keys()) {
        const StoredRecord& record = _storage->Get(key);
        const bool isAlwaysSent =
            key == CurrencySave::StaticType().Name() || (hasPlayed && key == DataReader::LevelKey());
        if (record.Text && (record.Entry.Unsent || isAlwaysSent))
            batch.push_back({NakamaStorage::CollectionName, key, record.Text, record.Entry.Version});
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
    if (_reader->HasToAsk() && !co_await _reader->Read()) co_return false;
    if (_storage->IsClosed() || _reader->IsWaiting()) co_return false;
    if (IsDone()) co_return false;  // the read has found that earlier writes have arrived
    const std::vector<WriteStorageObject> batch = NextBatch();
    NoteAsSent(batch);
    co_await _storage->Commit();
    if (_storage->IsClosed()) co_return false;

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
    _reader->ReadAnew();
    if (isRefused) co_return co_await ReadAgain(batch);
    if (answer && Acknowledge(batch, *answer)) co_return true;
    NakamaLog::LogError("Failed to write multiple objects, no acks received");
    co_return false;
}

// The server has refused a write since it has another version of a record: another device has written, or an earlier write
// of this one has arrived late.
Task<bool> DataWriter::ReadAgain(std::vector<WriteStorageObject> batch) {
    NakamaStorage::LogInfo("Version mismatch on writing");
    if (!co_await _reader->Read() || _storage->IsClosed() || _reader->IsWaiting()) co_return false;
    const bool isSame = std::ranges::all_of(batch, [&](const WriteStorageObject& object) {
        return _storage->Get(*object.Key).Entry.Version == object.Version;
    });
    if (isSame) Log::Error("The server refuses " + *batch.front().Key + " and what was sent with it.");
    co_return !isSame;
}

bool DataWriter::Acknowledge(const std::vector<WriteStorageObject>& batch, const StorageObjectAcks& answer) {
    bool hasArrived = false;
    for (const StorageObjectAck& ack : answer.Acks) {
        const auto object = std::ranges::find(batch, ack.Key, &WriteStorageObject::Key);
        if (object == batch.end()) continue;
        hasArrived = true;
        NakamaStorage::LogInfo("Saved to Cloud: " + *ack.Key);
        // If a read has finished since this write, its version is newer, and stays.
        if (_storage->Get(*ack.Key).Entry.Version != object->Version) continue;
        _storage->Compare(*ack.Key, object->Value, ack.Version.value_or(""));
        const bool isOurs = _storage->User == _server->UserId();  // a login may have led to another account
        if (isOurs && ack.Key == CurrencySave::StaticType().Name())
            OwedPurchases::NoteArrived(*object->Value);
    }
    _storage->Commit().Forget();
    return hasArrived;
}

}  // namespace ombrik
