#pragma once

#include <array>

#include "framework/notifications/NotificationEvent.h"
#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/core/Ref.h"
#include "playtest/levels/RunReport.h"
#include "progression/quests/QuestGoals.h"

namespace ombrik {

class QuestSO;
enum class GameState;

// A fight has lasted five minutes.
class EndlessFight : public Error {
public:
    using Error::Error;
};

// Watches the game while it is played, reports each run, and finds errors. It never changes the game.
class Witness : public Object {
    DESCRIBED_CLASS(Witness, Object)

public:
    Witness();

    // Call it after each frame. Raises an Error when the log has one, when nothing has changed for three minutes of
    // game time, when a fight lasts five minutes, and when a lesson points beside its target, blocks the screen
    // without showing what to do, or speaks of something that isn't there.
    void Watch();
    // Begins a new report.
    void ExpectRun() {
        _report = {};
        _hasBegun = _hasEnded = false;
    }
    const RunReport& Report() const { return _report; }

    void WatchLog();      // only looks for errors in the log, while the game starts
    void HavePatience();  // begins to count the time without a change anew

    std::string ExpectedError;  // how an error in the log begins that doesn't count; may be empty

private:
    void WatchRun(GameState state);
    void WatchField(GameState state);
    void NoteFinale();
    void NoteCrossing();
    void NoteEnd(bool isWon);
    void WatchForHang(GameState state);
    void WatchLesson(GameState state);
    void NoteReroll(NotificationEventData) { ++_report.Rerolls; }
    void NoteForQuests(QuestGoalTypeTag goal, int amount, int subType);

    LogCapture _log;
    RunReport _report;
    std::vector<Ref<QuestSO>> _quests;
    bool _hasBegun = false, _hasEnded = false, _isShopOpen = false;
    double _start = 0, _gap = 0;
    int _coins = 0, _health = 0;
    std::string _nearest;            // the kind of the enemy that was nearest to the castle
    int _remaining = 0;              // enemies of the fight that haven't appeared yet
    double _combat = 0;              // seconds of the current fight
    double _deserted = 0;            // of these, without any enemy but the one that has to fall
    int _fight = 0;                  // index of the last one that was fought
    std::array<double, 6> _trace{};  // see TraceOf
    double _lastChange = 0, _lastPeace = 0;
    // when a lesson last showed what to do, and last pointed at its target
    double _lastWayOut = 0, _lastGoodFinger = 0;
    bool _isFingerWrong = false;
    std::string _sentence;  // of the lesson
    GameState _phaseOfLesson{};
};

}  // namespace ombrik
