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
// After so many seconds without a touch the player may have played on another device. Without a connection nobody can ask,
// and what he does until the question fails counts for nothing: then only a pause that is longer than any fight tells that.
constexpr double ShortestVisitElsewhere = 20, LongestFight = 240;

Task<std::optional<std::vector<StorageObject>>> ReadObjects(Ref<NakamaServer> server, std::string userId,
                                                            std::vector<std::string> keys) {
    ReadStorageObjectsRequest request;
    for (const std::string& key : keys)
        request.ObjectIds.push_back({NakamaStorage::CollectionName, key, userId});
    try {
        const auto answer = co_await server->Client().ReadStorageObjectsAsync(request);
        if (!answer) throw Error("The answer is empty.");
        for (const StorageObject& object : answer->Objects) {
            if (!object.Key) throw Error("The answer has a record without a name.");
            if (object.UserId.value_or(userId) != userId)
                throw Error("The answer has another player's records.");
        }
        co_return answer->Objects;
    } catch (const ApiResponseException& refusal) {
        if (refusal.GrpcStatusCode == GrpcStatusCode::UNAUTHENTICATED)
            NakamaLog::LogWarning("The session is over: the server's copies are read with the next one.");
        else
            NakamaLog::LogFailure("The server's copies can't be read.", refusal);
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

int LevelIn(const std::optional<std::string>& text) {
    GameParams progress;
    if (IsReadable(text)) ReadRecord(progress, *text);
    return progress.AnalyticsTracking;
}

}  // namespace

const StorageObject* ServerCopies::Find(const std::string& key) const {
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
    const std::string userId = _server->UserId(), token = _server->Client().Session()->Token;
    // The server has merged the account of a guest into the one to which his login leads. His purchases come later.
    if (!BelongsToUser() && !_server->IsLinked()) OwedPurchases::NoteArrived("");
    auto objects = co_await ReadObjects(_server, userId, _storage->Keys());
    if (!objects) {  // a device with a slow clock doesn't notice that its session is over; there is a new one soon
        const Task<> patience = tasks::DelayRealtime(LongestLogin);
        co_await tasks::Until([=, this] {
            return _storage->IsClosed() || _server->IsUserAuthenticated() || patience.IsDone();
        });
    }
    if (question != _question || _storage->IsClosed()) co_return false;
    if (_server->Client().Session()->Token != token)
        co_return co_await Ask(question);  // maybe another user's
    if (!objects) co_return false;
    for (StorageObject& object : *objects) {
        if (IsReadable(object.Value)) continue;
        Log::Error("The server's copy of " + *object.Key + " can't be read.");
        object.Value.reset();
    }
    ServerCopies theirs{userId, std::move(*objects)};
    if (_storage->PlayedAt()) theirs.ClockAhead = co_await ClockAheadOfOurs(_server);
    if (question != _question || _storage->IsClosed() || userId != _server->UserId()) co_return false;
    Decide(theirs);
    _isCurrent = true;
    _countsFrom = Clock::UnscaledTime();
    co_return true;
}

// The verdict

Verdict DataReader::Judge(const ServerCopies& theirs) const {
    if (!_storage->User.empty() && _storage->User != theirs.UserId)
        return theirs.Objects.empty() ? Verdict::NewAccount : Verdict::OtherAccount;
    const bool hasOtherWritten = std::ranges::any_of(
        _storage->Keys(), [&](const std::string& key) { return IsFromAnotherDevice(key, theirs.Find(key)); });
    if (!hasOtherWritten) return Verdict::Unchallenged;
    return IsAhead(theirs) ? Verdict::Ours : Verdict::Theirs;
}

// A text that we have sent ourselves is no other device's, also if the answer to that was lost.
bool DataReader::IsFromAnotherDevice(const std::string& key, const StorageObject* object) const {
    const StoredRecord& record = _storage->Get(key);
    if (!object || !object->Value || object->Value == record.Text || record.Entry.IsNew) return false;
    const std::string version = object->Version.value_or("");
    return (version.empty() || version != record.Entry.Version) &&
           std::ranges::count(record.Entry.Sent, Sha256Hex(*object->Value)) == 0;
}

// Whether this device counts though another one has written. Both began with the same level.
bool DataReader::IsAhead(const ServerCopies& theirs) const {
    const auto playedAt = _storage->PlayedAt();
    const StorageObject* progress = theirs.Find(LevelKey());
    const int here = LevelIn(_storage->Get(LevelKey()).Text);
    const int there = progress ? LevelIn(progress->Value) : 0;
    if (here > there && !_waiting) return true;  // though nobody has pressed anything for long, as in a fight
    // Whoever plays writes the level each time, which gives it another version even if it is the same.
    const std::string known = _storage->Get(LevelKey()).Entry.Version;
    const bool isOnlySeenThere = progress && !known.empty() && progress->Version == known;
    if (isOnlySeenThere && !CanReplace()) return true;  // the player is in a run here, and nobody plays there
    std::int64_t last = progress ? TimeOf(*progress) : 0;
    if (!progress || _storage->IsOlder())  // nothing tells who has played: each write counts
        for (const StorageObject& object : theirs.Objects) last = std::max(last, TimeOf(object));
    return playedAt && here == there && *playedAt + theirs.ClockAhead >= last;
}

// What follows from it

void DataReader::Decide(const ServerCopies& theirs) {
    Flush();
    const Verdict verdict = Judge(theirs);
    const std::vector<std::string> replaced = FindReplaced(verdict, theirs);
    if (replaced.empty()) {
        Apply(verdict, theirs, {});
    } else if (CanReplace()) {
        Apply(verdict, theirs, replaced);
        NakamaStorage::LogInfo(fmt::format("Replaced by the server's copies: {}", fmt::join(replaced, " ")));
        OnReplaced(replaced);
    } else {
        if (verdict == Verdict::Theirs || verdict == Verdict::OtherAccount) _storage->CountAsIdle();
        _waiting = theirs;
    }
    _storage->Commit().Forget();
}

void DataReader::EndWaiting() {
    if (_waiting && CanReplace()) Decide(ServerCopies(*_waiting));
}

// The records that the server's copies replace. They also replace those that are damaged here, whatever the verdict is.
std::vector<std::string> DataReader::FindReplaced(Verdict verdict, const ServerCopies& theirs) const {
    std::vector<std::string> replaced;
    for (const std::string& key : _storage->Keys()) {
        const StorageObject* object = theirs.Find(key);
        const StoredRecord& record = _storage->Get(key);
        const bool isLost = object && record.Entry.IsNew && record.Text != object->Value;
        const bool isBeaten = verdict == Verdict::Theirs || isLost;
        if (verdict == Verdict::OtherAccount || (isBeaten && (!object || object->Value)))
            replaced.push_back(key);
    }
    return replaced;
}

void DataReader::Apply(Verdict verdict, const ServerCopies& theirs,
                       const std::vector<std::string>& replaced) {
    if (verdict == Verdict::NewAccount)
        _server->SetProvidersUnlinked();  // another device has deleted the old one
    if (verdict == Verdict::OtherAccount) {
        LocalValues::ChangeAccount("", theirs.UserId);
        _storage->ForgetOthers();
    }
    NotePurchases(verdict, theirs);
    _waiting.reset();
    _storage->User = theirs.UserId;
    for (const std::string& key : _storage->Keys()) {
        const StorageObject* object = theirs.Find(key);
        const std::string version = object ? object->Version.value_or("") : "";
        const auto text = object ? object->Value : std::nullopt;
        if (std::ranges::find(replaced, key) != replaced.end())
            _storage->Replace(key, text, version);
        else if (version.empty() || version != _storage->Get(key).Entry.Version)
            _storage->Compare(key, text, version);
    }
    const auto touch = std::exchange(_unheardTouch, std::nullopt);
    const bool oursCount = verdict != Verdict::Theirs && verdict != Verdict::OtherAccount;
    if (oursCount && touch) _storage->CountAsPlayed(*touch);         // what he did before the server's answer
    if (verdict == Verdict::NewAccount) _storage->CountAsPlayed(0);  // so that the server gets it at once
}

void DataReader::TakeAccount(const ServerCopies& theirs) {
    OwedPurchases::NoteArrived("");  // what the player has bought here goes with him
    Apply(Verdict::OtherAccount, theirs, _storage->Keys());
}

// Debts reach the disk in one write with the records that count, also before these are loaded.
void DataReader::NotePurchases(Verdict verdict, const ServerCopies& theirs) const {
    const std::string& key = CurrencySave::StaticType().Name();
    if (std::ranges::count(_storage->Keys(), key) == 0) return;
    const StorageObject* object = theirs.Find(key);
    const std::string ours = _storage->Get(key).Text.value_or("");
    const std::string other = object ? object->Value.value_or("") : "";
    if (verdict == Verdict::Ours) OwedPurchases::Compare(other, ours, theirs.UserId);
    if (verdict == Verdict::Theirs) OwedPurchases::Compare(ours, other, theirs.UserId);
    // If the player has given the account up on another device, he has given up all purchases that had arrived there.
    if (verdict == Verdict::OtherAccount)
        OwedPurchases::Compare(ours, LocalValues::GetText(OwedPurchases::ArrivedKey), theirs.UserId);
    if (verdict == Verdict::Theirs && (_waiting || _storage->PlayedAt())) LocalValues::SetInt(HasLostKey, 1);
    OwedPurchases::NoteArrived(other);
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
