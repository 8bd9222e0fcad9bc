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

// Reads the server's copies, and decides whose count. An account is one thing: all its records follow one decision.
//
//     another device has written    the player has played here    then
//     no                            yes or no                     ours count, and what the server lacks is sent
//     yes                           no                            the server's count; what it lacks begins anew
//     yes                           yes                           those of whoever has won more levels; if that is even,
//                                                                 of whoever played later
//
// Whoever has only looked around hasn't played. In the middle of a run he has, though nothing of it is written yet.
//
// Only what is damaged, here or there, is mended record by record. What was bought on the side that loses is delivered
// again, see OwedPurchases. Records of another account always give way to those that the server has.
//
// The player may come back to this device after he has played on another one. Then he hasn't played here until the server
// has answered, or can't: whatever he does before that, and what the game or the store changes without a press of his,
// outdoes nobody. What they change is written to the server now and then; the time at which he has played there is that of
// the record with his level, which is written whenever he has.
class DataReader : public std::enable_shared_from_this<DataReader> {
public:
    // A local value: 1 once the player has lost something here because another device counts.
    static constexpr const char* HasLostKey = "HasLostToOtherDevice";

    static const std::string& LevelKey();  // of the record that is written whenever the player has played

    DataReader(std::shared_ptr<NakamaStorage> storage, Ref<NakamaServer> server);

    // The player may have been elsewhere: the server has to be asked, and he hasn't touched the game yet.
    void Wake();
    void Touch();
    bool IsTouched() const { return _isTouched; }
    bool IsHere() const;                // he has just touched the game
    bool MayComeFromElsewhere() const;  // since he last touched the game
    // Whether what changes now is his doing.
    bool IsPlaying() const;

    bool HasToAsk();
    void AskAgain() { _isCurrent = false; }  // the connection was lost
    // Asks the server, and decides. False if there was no answer. Whoever calls it during a question gets the same answer.
    Task<bool> Read();
    // The server has answered a write: what is being read may be older than that, and is read once more.
    void ReadAnew();
    // The server's copies count, and wait until they may replace ours. Until then nothing is sent.
    bool IsWaiting() const { return _waiting.has_value(); }
    void EndWaiting();  // if that is allowed now
    // Another player's shared record; null, with the reason in the log, when there is none.
    Task<std::shared_ptr<SharedData>> LoadSharedDataAsync(std::string userId);

    // Set by the owner of the live records.
    std::function<void()> Flush;       // called before the decision, so that all changes until then count
    std::function<bool()> CanReplace;  // while it returns false, newer copies of the server wait
    std::function<void(const std::vector<std::string>& keys)> OnReplaced;  // by the server's copies

private:
    struct Answer {
        const StorageObject* Find(const std::string& key) const;  // null if the server doesn't have it
        std::vector<StorageObject> Objects;
        std::int64_t ClockAhead = 0;  // seconds by which the server's clock is ahead of the device's
    };

    // Whether the records on this device belong to the account that is signed in. Records of nobody do from now on.
    bool BelongsToUser();
    Task<bool> Ask(int question);
    void Decide(const Answer& answer);
    bool IsFromAnotherDevice(const std::string& key, const StorageObject* object) const;
    bool IsAhead(const Answer& answer) const;
    std::string OurWallet() const;
    void NoteLoss(const Answer& answer, bool isMoved, bool isBeaten);

    const std::shared_ptr<NakamaStorage> _storage;
    const Ref<NakamaServer> _server;
    std::optional<Task<bool>> _reading;
    int _question = 0;        // an answer to an earlier one may be outdated
    bool _isCurrent = false;  // the server has answered since the last wake
    // In real time since the start of the program.
    double _lastTouch;
    double _countsFrom;  // what the player does earlier outdoes nobody
    bool _isTouched = false;
    std::optional<std::int64_t> _unheardTouch;  // the first one of which no answer has told whether it counts
    std::optional<Answer> _waiting;
};

}  // namespace ombrik
