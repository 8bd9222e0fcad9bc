#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "persistence/NakamaStorage.h"
#include "platform/core/Ref.h"

namespace ombrik {

class NakamaServer;
class SharedData;
struct StorageObject;

// What the server has of an account.
struct ServerCopies {
    const StorageObject* Find(const std::string& key) const;  // null if there is none
    std::string UserId;
    std::vector<StorageObject> Objects;
    std::int64_t ClockAhead = 0;  // seconds by which the server's clock is ahead of the device's
};

// Whose records count. An account is one thing: all of them follow one verdict.
//
//     another device has written    the player has played here    then
//     no                            yes or no                     Unchallenged: what the server lacks is sent
//     yes                           no                            Theirs: the server's count; what it lacks begins anew
//     yes                           yes                           Ours or Theirs, of whoever has won more levels; if that is
//                                                                 even, of whoever played later
//
// Whoever has only looked around hasn't played. In the middle of a run he has, though nothing of it is written yet.
//
// If the device finds itself with another account, it takes what that has (OtherAccount), and gives it what it has itself if
// that is empty (NewAccount).
enum class Verdict { Unchallenged, Ours, Theirs, OtherAccount, NewAccount };

// Reads the server's copies, and does what follows from the verdict. Only what is damaged, here or there, is mended record
// by record. What was bought on the side that loses is delivered again, see OwedPurchases.
//
// A player who comes back to this device may have played on another one meanwhile. So what he does here before the server
// has answered, or can't any more, doesn't count as playing, and neither does what the game or the store changes by itself.
// The server knows when he has played elsewhere by the record with his level: whoever has played writes that, too.
class DataReader : public std::enable_shared_from_this<DataReader> {
public:
    // A local value: 1 once the player has lost something here because another device counts.
    static constexpr const char* HasLostKey = "HasLostToOtherDevice";

    static const std::string& LevelKey();  // the record with the level is written whenever he has played

    DataReader(std::shared_ptr<NakamaStorage> storage, Ref<NakamaServer> server);

    // The player may have been elsewhere: the server has to be asked, and he hasn't touched the game yet.
    void Wake();
    void Touch();
    bool IsTouched() const { return _isTouched; }
    bool IsHere() const;                // the player has touched the game a moment ago
    bool MayComeFromElsewhere() const;  // it is long since the last touch
    // Whether a change of a record now means that the player has played.
    bool IsPlaying() const;

    bool HasToAsk();
    void AskAgain() { _isCurrent = false; }  // the connection was lost
    // Asks the server, and decides. False if there was no answer. Whoever calls it during a question gets the same answer.
    Task<bool> Read();
    // Call it after a write: copies that are being read may be older than it, and are read once more.
    void ReadAnew();
    // The server's copies count, but wait for the end of a run. Until then nothing is sent.
    bool IsWaiting() const { return _waiting.has_value(); }
    void EndWaiting();  // takes them if the run has ended
    // For a merge of accounts: gives the device to that one, with its records.
    void TakeAccount(const ServerCopies& theirs);
    // Another player's shared record; null, with the reason in the log, when there is none.
    Task<std::shared_ptr<SharedData>> LoadSharedDataAsync(std::string userId);

    // Set by the owner of the live records.
    std::function<void()> Flush;       // called before the decision, so that all changes until then count
    std::function<bool()> CanReplace;  // while it returns false, newer copies of the server wait
    std::function<void(const std::vector<std::string>& keys)> OnReplaced;  // by the server's copies

    Verdict Judge(const ServerCopies& theirs) const;

private:
    // Whether the records on this device belong to the account that is signed in. Those of nobody do from now on.
    bool BelongsToUser();
    Task<bool> Ask(int question);
    void Decide(const ServerCopies& theirs);
    void Apply(Verdict verdict, const ServerCopies& theirs, const std::vector<std::string>& replaced);
    bool IsFromAnotherDevice(const std::string& key, const StorageObject* object) const;
    bool IsAhead(const ServerCopies& theirs) const;
    std::vector<std::string> FindReplaced(Verdict verdict, const ServerCopies& theirs) const;
    void NotePurchases(Verdict verdict, const ServerCopies& theirs) const;

    const std::shared_ptr<NakamaStorage> _storage;
    const Ref<NakamaServer> _server;
    std::optional<Task<bool>> _reading;
    int _question = 0;        // the number of the latest read; the answer to an earlier one is ignored
    bool _isCurrent = false;  // the server has answered since the last wake
    // In real time since the start of the program.
    double _lastTouch;
    double _countsFrom;  // what the player does earlier doesn't count as playing
    bool _isTouched = false;
    std::optional<std::int64_t> _unheardTouch;  // the first one; the server's next answer says if it counts
    std::optional<ServerCopies> _waiting;
};

}  // namespace ombrik
