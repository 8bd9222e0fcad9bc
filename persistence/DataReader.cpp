#include "persistence/DataReader.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "persistence/OwedPurchases.h"
#include "persistence/RecordText.h"
#include "persistence/local/LocalValues.h"
#include "persistence/records/ItemSaves.h"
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

bool IsWallet(const std::string& key) { return key == CurrencySave::StaticType().Name(); }

bool FollowsWallet(const std::string& key) {
    constexpr std::array records{"GearData",     "BlessingsData", "RewardsSave",
                                 "IapOfferSave", "LiveOpsSave",   "DailyChestSave"};
    return std::ranges::find(records, key) != records.end();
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

void DataReader::Reconcile(std::vector<std::string> keys, const std::vector<StorageObject>& objects) {
    Flush();
    const bool mayReplace = CanReplace();
    const bool isMoved = !BelongsToUser() && !objects.empty();
    if (isMoved && !mayReplace) return;  // nothing may go to another account; the next read comes here too
    if (isMoved) _storage->ForgetOthers();
    _storage->User = _server->UserId();

    std::vector<std::string> replaced;
    Winner wallet = Winner::None;
    std::ranges::stable_partition(keys, &IsWallet);  // first, since others follow it
    for (const std::string& key : keys) {
        const auto found = std::ranges::find(objects, key, &StorageObject::Key);
        const StorageObject* object = found == objects.end() ? nullptr : &*found;
        StoredRecord& record = _storage->Edit(key);
        record.IsRead = true;
        record.IsPostponed = false;
        const Winner winner = isMoved ? Winner::Server : Compare(key, object, wallet);
        if (IsWallet(key)) wallet = winner;
        if (winner == Winner::Ours) {
            if (IsWallet(key)) ComparePurchases(*object->Value, *record.Text);
            _storage->SetVersion(key, object->Version.value_or(""));
        } else if (winner == Winner::Server && mayReplace) {
            if (IsWallet(key) && record.Text)
                ComparePurchases(*record.Text, object ? object->Value.value_or("") : "");
            _storage->Replace(key, object ? object->Value : std::nullopt,
                              object ? object->Version.value_or("") : "");
            replaced.push_back(key);
            NakamaStorage::LogInfo("Replaced by the server's copy: " + key);
        } else if (winner == Winner::Server) {
            record.IsPostponed = true;
        }
    }
    if (!replaced.empty()) OnReplaced(replaced);
    _storage->Commit().Forget();
}

DataReader::Winner DataReader::Compare(const std::string& key, const StorageObject* object, Winner wallet) {
    StoredRecord& record = _storage->Edit(key);
    if (!object) {
        record.Entry.IsNew = false;
        record.Entry.Unsent = record.Text.has_value();
        record.Entry.Version.clear();
        return Winner::None;
    }
    const std::string version = object->Version.value_or("");
    if (!version.empty() && version == record.Entry.Version) return Winner::None;
    NakamaStorage::LogInfo("Version mismatch: " + key);

    // A damaged copy isn't taken over: the game would discard it at each start. The next save replaces it on the server.
    if (const std::string damage = DamageOf(object->Value.value_or("")); !damage.empty()) {
        Log::Error(fmt::format("The server's copy of {} can't be read: {}", key, damage));
        record.Entry.IsNew = false;
        record.Entry.Unsent = record.Text.has_value();
        _storage->SetVersion(key, version);
        return Winner::None;
    }

    if (std::ranges::count(record.Entry.Sent, Sha256Hex(*object->Value)) > 0) {
        record.Entry.IsNew = false;
        if (record.Text == object->Value) record.Entry.Unsent = false;
        _storage->SetVersion(key, version);
        return Winner::None;
    }
    if (!record.Entry.Unsent || record.Entry.IsIdle || record.Entry.IsNew) return Winner::Server;
    if (wallet != Winner::None && FollowsWallet(key)) return wallet;
    return record.Entry.SavedAt < TimeOf(*object) ? Winner::Server : Winner::Ours;
}

// Debts must reach the disk together with the choice, also before the records are loaded.
void DataReader::ComparePurchases(const std::string& beaten, const std::string& chosen) {
    OwedPurchases::Compare(beaten, chosen, _storage->User);
    if (const auto values = LocalValues::TakeChanges())
        _storage->Change(JournalFile::LocalValues, *values, 0);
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
