#include "persistence/DataReader.h"

#include <fmt/format.h>

#include <algorithm>

#include "persistence/RecordText.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaServer.h"
#include "platform/core/Log.h"
#include "platform/data/DateTime.h"
#include "platform/data/Json.h"
#include "platform/system/Device.h"
#include "platform/system/Http.h"
#include "server_client/ApiResponseException.h"
#include "server_client/messages/Storage.h"

namespace ombrik {

namespace {

constexpr double LongestLogin = 10;  // seconds

// The session may have expired since the last start, which a device with a slow clock doesn't notice. If the
// server refuses the request, there is a new session soon, with which it is sent again.
Task<std::optional<StorageObjects>> Ask(Ref<NakamaServer> server, ReadStorageObjectsRequest request) {
    bool isSessionOver = false;
    try {
        co_return co_await server->Client().ReadStorageObjectsAsync(request);
    } catch (const ApiResponseException& refusal) {
        isSessionOver = refusal.GrpcStatusCode == GrpcStatusCode::UNAUTHENTICATED;
        if (!isSessionOver) throw;
    }
    const Task<> patience = tasks::DelayRealtime(LongestLogin);
    co_await tasks::Until([=] { return !server || server->IsUserAuthenticated() || patience.IsDone(); });
    if (!server || !server->IsUserAuthenticated())
        throw NoAnswerError("The session is over, and no new one comes.");
    co_return co_await server->Client().ReadStorageObjectsAsync(request);
}

Task<std::optional<std::vector<StorageObject>>> ReadObjects(Ref<NakamaServer> server, std::string userId,
                                                            std::vector<std::string> keys) {
    ReadStorageObjectsRequest request;
    for (const std::string& key : keys)
        request.ObjectIds.push_back({NakamaStorage::CollectionName, key, userId});
    try {
        const auto answer = co_await Ask(server, std::move(request));
        if (!answer) throw Error("The answer is empty.");
        for (const StorageObject& object : answer->Objects) {
            if (object.UserId.value_or(userId) != userId)
                throw Error("The answer has another player's records.");
        }
        co_return answer->Objects;
    } catch (const std::exception& error) {
        NakamaLog::LogFailure("The server's copies can't be read.", error);
    }
    co_return std::nullopt;
}

std::int64_t TimeOf(const StorageObject& object) {
    const auto time = DateTime::TryParseIso(object.UpdateTime.value_or(""));
    if (!time) {
        Log::Warning("[CloudSave] Failed to parse Nakama update time: " + object.UpdateTime.value_or(""));
        return 0;
    }
    return time->ToUnixSeconds();
}

// The reason why a text can't be a record; empty if it can.
std::string DamageOf(const std::string& text) {
    try {
        Json::Parse(text).AsObject();
        return {};
    } catch (const Error& error) {
        return error.what();
    }
}

}  // namespace

DataReader::DataReader(std::shared_ptr<NakamaStorage> storage, Ref<NakamaServer> server)
    : _storage(std::move(storage)), _server(server) {}

bool DataReader::BelongsToUser() {
    if (_storage->User.empty()) _storage->User = _server->UserId();
    return _storage->User == _server->UserId();
}

Task<bool> DataReader::Read(std::vector<std::string> keys) {
    const auto self = shared_from_this();
    if (!_server->IsOnline()) co_return false;
    if (!BelongsToUser()) keys = _storage->Keys();
    const std::string userId = _server->UserId();
    const auto objects = co_await ReadObjects(_server, userId, keys);
    if (!objects || _storage->IsClosed() || userId != _server->UserId()) co_return false;
    Reconcile(keys, *objects);
    co_return true;
}

void DataReader::Reconcile(const std::vector<std::string>& keys, const std::vector<StorageObject>& objects) {
    Flush();
    const bool mayReplace = CanReplace();
    const bool isMoved = !BelongsToUser() && !objects.empty();
    if (isMoved && !mayReplace) return;  // nothing may go to another account; the next read comes here too
    if (isMoved) _storage->ForgetOthers();
    _storage->User = _server->UserId();

    std::vector<std::string> replaced;
    for (const std::string& key : keys) {
        const auto found = std::ranges::find(objects, key, &StorageObject::Key);
        const StorageObject* object = found == objects.end() ? nullptr : &*found;
        StoredRecord& record = _storage->Edit(key);
        record.IsRead = true;
        record.IsPostponed = false;
        if (!isMoved && !ServerCounts(key, object)) continue;
        if (mayReplace) {
            _storage->Replace(key, object ? object->Value : std::nullopt,
                              object ? object->Version.value_or("") : "");
            replaced.push_back(key);
            NakamaStorage::LogInfo("Replaced by the server's copy: " + key);
        } else {
            record.IsPostponed = true;
        }
    }
    if (!replaced.empty()) OnReplaced(replaced);
    _storage->Commit().Forget();
}

bool DataReader::ServerCounts(const std::string& key, const StorageObject* object) {
    StoredRecord& record = _storage->Edit(key);
    if (!object) {
        record.Entry.IsNew = false;
        record.Entry.Unsent = record.Text.has_value();
        record.Entry.Version.clear();
        return false;
    }
    const std::string version = object->Version.value_or("");
    if (!version.empty() && version == record.Entry.Version) return false;
    NakamaStorage::LogInfo("Version mismatch: " + key);

    // A damaged copy isn't taken over: the game would discard it at each start. The next save replaces it on the server.
    if (const std::string damage = DamageOf(object->Value.value_or("")); !damage.empty()) {
        Log::Error(fmt::format("The server's copy of {} can't be read: {}", key, damage));
        record.Entry.IsNew = false;
        record.Entry.Unsent = record.Text.has_value();
        _storage->SetVersion(key, version);
        return false;
    }

    const bool isOurs = std::ranges::count(record.Entry.Sent, Sha256Hex(object->Value.value_or(""))) > 0;
    if (isOurs) {
        record.Entry.IsNew = false;
        if (record.Text == object->Value) record.Entry.Unsent = false;
    } else if (!record.Entry.Unsent || record.Entry.IsIdle || record.Entry.IsNew ||
               record.Entry.SavedAt < TimeOf(*object)) {
        return true;
    }
    _storage->SetVersion(key, version);
    return false;
}

Task<std::shared_ptr<SharedData>> DataReader::LoadSharedDataAsync(std::string userId) {
    const auto objects = co_await ReadObjects(_server, userId, {SharedData::StaticType().Name()});
    if (!objects || objects->empty() || objects->front().Value.value_or("").empty()) co_return nullptr;
    auto shared = std::make_shared<SharedData>();
    try {
        ReadRecord(*shared, *objects->front().Value);
    } catch (const JsonError& error) {
        Log::Error(fmt::format("The shared record of {} can't be read. {}", userId, error.what()));
    }
    co_return shared;
}

}  // namespace ombrik
