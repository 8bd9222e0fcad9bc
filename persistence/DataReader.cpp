#include "persistence/DataReader.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

#include "persistence/OwedPurchases.h"
#include "persistence/RecordText.h"
#include "persistence/local/LocalValues.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaServer.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/DateTime.h"
#include "platform/data/Json.h"
#include "platform/system/Device.h"
#include "platform/system/Http.h"
#include "server_client/ApiResponseException.h"
#include "server_client/messages/Diagnostics.h"
#include "server_client/messages/Storage.h"

namespace ombrik {

namespace {

constexpr double LongestLogin = 10;    // seconds
constexpr double LongestSilence = 20;  // seconds after which no answer is expected any more
// Seconds after a touch. Without a connection nobody hears of a short visit elsewhere, and to ask would only cost time in
// which nothing counts.
constexpr double ShortestVisitElsewhere = 20, LongestFight = 240;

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

// Seconds; 0 if the server doesn't tell the time.
Task<std::int64_t> ClockAheadOfOurs(Ref<NakamaServer> server) {
    try {
        const auto time = co_await server->Client().ServerTimeAsync();
        if (time && time->EpochSeconds > 0) co_return time->EpochSeconds - Clock::UtcNow().ToUnixSeconds();
    } catch (const std::exception& error) {
        NakamaLog::LogWarning(fmt::format("The server doesn't tell the time. {}", error.what()));
    }
    co_return 0;
}

bool IsReadable(const std::optional<std::string>& text) {
    try {
        Json::Parse(text.value_or("")).AsObject();
        return true;
    } catch (const Error&) {
        return false;
    }
}

int LevelIn(const std::optional<std::string>& text) {
    GameParams progress;
    if (IsReadable(text)) ReadRecord(progress, *text);
    return progress.AnalyticsTracking;
}

}  // namespace

const StorageObject* DataReader::Answer::Find(const std::string& key) const {
    const auto found = std::ranges::find(Objects, key, &StorageObject::Key);
    return found == Objects.end() ? nullptr : &*found;
}

DataReader::DataReader(std::shared_ptr<NakamaStorage> storage, Ref<NakamaServer> server)
    : _storage(std::move(storage)), _server(server) {
    Wake();
}

const std::string& DataReader::LevelKey() { return GameParams::StaticType().Name(); }

// The player

void DataReader::Wake() {
    ++_question;
    _reading.reset();
    _isCurrent = _isTouched = false;
    _lastTouch = Clock::UnscaledTime();
    _countsFrom = _lastTouch + LongestSilence;
}

void DataReader::Touch() {
    _lastTouch = Clock::UnscaledTime();
    _isTouched = true;
    if (!_isCurrent && !_unheardTouch) _unheardTouch = Clock::UtcNow().ToUnixSeconds();
}

bool DataReader::MayComeFromElsewhere() const {
    const bool canAsk = _isCurrent && _server->IsOnline();
    return Clock::UnscaledTime() - _lastTouch > (canAsk ? ShortestVisitElsewhere : LongestFight);
}

bool DataReader::IsHere() const {
    return _isTouched && Clock::UnscaledTime() - _lastTouch <= ShortestVisitElsewhere;
}

bool DataReader::IsPlaying() const { return IsHere() && Clock::UnscaledTime() >= _countsFrom && !_waiting; }

// The question

bool DataReader::BelongsToUser() {
    if (_storage->User.empty()) _storage->User = _server->UserId();
    return _storage->User == _server->UserId();
}

bool DataReader::HasToAsk() { return !_isCurrent || !BelongsToUser(); }

Task<bool> DataReader::Read() {
    if (!_reading || _reading->IsDone()) _reading = Ask(++_question);
    return *_reading;
}

void DataReader::ReadAnew() {
    if (_reading && !_reading->IsDone()) _reading = Ask(++_question);
}

Task<bool> DataReader::Ask(int question) {
    const auto self = shared_from_this();
    if (_storage->IsClosed() || !_server->IsOnline()) co_return false;
    const std::string userId = _server->UserId();
    // The server has merged a guest's account into the one to which his login leads. His purchases haven't arrived there
    // yet.
    if (!BelongsToUser() && !_server->IsLinked()) OwedPurchases::NoteArrived("");
    auto objects = co_await ReadObjects(_server, userId, _storage->Keys());
    if (question != _question) co_return false;
    if (userId != _server->UserId())
        co_return co_await Ask(question);  // a new login has led to another account
    if (!objects) co_return false;
    Answer answer{std::move(*objects)};
    if (_storage->PlayedAt()) answer.ClockAhead = co_await ClockAheadOfOurs(_server);
    if (question != _question || _storage->IsClosed() || userId != _server->UserId()) co_return false;
    Decide(answer);
    _isCurrent = true;
    _countsFrom = Clock::UnscaledTime();
    co_return true;
}

// The decision

void DataReader::Decide(const Answer& answer) {
    Flush();
    const auto& keys = _storage->Keys();
    // The account was deleted on another device, and this one has a new one, to which none of his identities leads.
    const bool isNew = !BelongsToUser() && answer.Objects.empty();
    if (isNew) _server->SetProvidersUnlinked();
    const bool isMoved = !BelongsToUser() && !isNew;
    const bool isContested = isMoved || std::ranges::any_of(keys, [&](const std::string& key) {
                                 return IsFromAnotherDevice(key, answer.Find(key));
                             });
    const bool isBeaten = isMoved || (isContested && !IsAhead(answer));
    std::vector<std::string> replaced;
    for (const std::string& key : keys) {
        const StorageObject* object = answer.Find(key);
        const StoredRecord& record = _storage->Get(key);
        const bool isLost = object && record.Entry.IsNew && record.Text != object->Value;
        const bool isDamaged = object && !IsReadable(object->Value);
        if (isDamaged) Log::Error("The server's copy of " + key + " can't be read.");
        if ((isBeaten || isLost) && (isMoved || !isDamaged)) replaced.push_back(key);
    }
    if (!replaced.empty() && !CanReplace()) {
        if (isBeaten) _storage->CountAsIdle();
        _waiting = answer;
        _storage->Commit().Forget();
        return;
    }
    if (isMoved) LocalValues::ChangeAccount("", _server->UserId());
    if (isContested) NoteLoss(answer, isMoved, isBeaten);
    const StorageObject* wallet = answer.Find(CurrencySave::StaticType().Name());
    OwedPurchases::NoteArrived(wallet && IsReadable(wallet->Value) ? *wallet->Value : "");
    _waiting.reset();
    if (isMoved) _storage->ForgetOthers();
    _storage->User = _server->UserId();
    for (const std::string& key : keys) {
        const StorageObject* object = answer.Find(key);
        const std::string version = object ? object->Version.value_or("") : "";
        const auto text = object && IsReadable(object->Value) ? object->Value : std::nullopt;
        if (std::ranges::find(replaced, key) != replaced.end())
            _storage->Replace(key, text, version);
        else if (version.empty() || version != _storage->Get(key).Entry.Version)
            _storage->Compare(key, text, version);
    }
    const auto touch = std::exchange(_unheardTouch, std::nullopt);
    if (!isBeaten && touch) _storage->CountAsPlayed(*touch);  // what he did before the answer counts now
    if (isNew) _storage->CountAsPlayed(0);  // else nobody would send it before his next touch
    if (!replaced.empty()) {
        NakamaStorage::LogInfo(fmt::format("Replaced by the server's copies: {}", fmt::join(replaced, " ")));
        OnReplaced(replaced);
    }
    _storage->Commit().Forget();
}

void DataReader::EndWaiting() {
    if (_waiting && CanReplace()) Decide(Answer(*_waiting));
}

// A text that we have sent ourselves is no other device's, also if the answer to that was lost.
bool DataReader::IsFromAnotherDevice(const std::string& key, const StorageObject* object) const {
    const StoredRecord& record = _storage->Get(key);
    if (!object || record.Entry.IsNew || object->Value == record.Text || !IsReadable(object->Value))
        return false;
    const std::string version = object->Version.value_or("");
    return (version.empty() || version != record.Entry.Version) &&
           std::ranges::count(record.Entry.Sent, Sha256Hex(*object->Value)) == 0;
}

// Whether our side counts though another device has written. Both began with the same level.
bool DataReader::IsAhead(const Answer& answer) const {
    const auto playedAt = _storage->PlayedAt();
    const StorageObject* theirs = answer.Find(LevelKey());
    const int here = LevelIn(_storage->Get(LevelKey()).Text);
    const int there = theirs ? LevelIn(theirs->Value) : 0;
    if (here > there && !_waiting)
        return true;  // also in a fight in which he hasn't pressed anything for long
    // Each write of whoever plays gives that record another version, though its text may be the same.
    const std::string known = _storage->Get(LevelKey()).Entry.Version;
    const bool isOnlySeenThere = theirs && !known.empty() && theirs->Version == known;
    if (isOnlySeenThere && !CanReplace()) return true;  // a run goes on
    std::int64_t last = theirs ? TimeOf(*theirs) : 0;
    if (!theirs || _storage->IsOlder())  // then nothing says who has played, and each write counts
        for (const StorageObject& object : answer.Objects) last = std::max(last, TimeOf(object));
    return playedAt && here == there && *playedAt + answer.ClockAhead >= last;
}

std::string DataReader::OurWallet() const {
    const std::string& key = CurrencySave::StaticType().Name();
    const bool isInstalled = std::ranges::count(_storage->Keys(), key) > 0;
    return isInstalled ? _storage->Get(key).Text.value_or("") : "";
}

// What is owed to the player must reach the disk together with the choice, also before the records are loaded.
void DataReader::NoteLoss(const Answer& answer, bool isMoved, bool isBeaten) {
    const StorageObject* object = answer.Find(CurrencySave::StaticType().Name());
    const std::string ours = OurWallet(), theirs = object ? object->Value.value_or("") : "";
    // An account that the player has given up on another device went with all that had arrived there.
    const std::string known = isMoved ? LocalValues::GetText(OwedPurchases::ArrivedKey) : theirs;
    OwedPurchases::Compare(isBeaten ? ours : theirs, isBeaten ? known : ours, _server->UserId());
    if (isBeaten && !isMoved && (_waiting || _storage->PlayedAt())) LocalValues::SetInt(HasLostKey, 1);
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
