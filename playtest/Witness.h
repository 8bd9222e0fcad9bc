#pragma once

#include <array>

#include "framework/notifications/NotificationEvent.h"
#include "platform/core/Log.h"
#include "platform/core/Ref.h"
#include "playtest/levels/RunReport.h"
#include "progression/quests/QuestGoals.h"

namespace ombrik {

class QuestSO;
enum class GameState;

// Sees what happens while somebody plays, and touches nothing.
class Witness : public Object {
    DESCRIBED_CLASS(Witness, Object)

public:
    Witness();

    // After each frame. Raises an Error when the log has one, or when nothing has changed for three minutes of game time, or
    // a fight lasts ten. So it does when a lesson leaves the player before a blocked screen, or points beside its target.
    void Watch();
    // A run of which it tells nothing yet.
    void ExpectRun() {
        _report = {};
        _hasBegun = _hasEnded = false;
    }
    const RunReport& Report() const { return _report; }

    void WatchLog();      // only for errors, while the game starts
    void HavePatience();  // nothing has to change yet

private:
    void WatchRun(GameState state);
    void WatchField(GameState state);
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
    int _remaining = 0;  // enemies that are still to come
    std::array<double, 6> _trace{};  // differs whenever the run goes on
    double _lastChange = 0, _lastPeace = 0;
    double _lastWayOut = 0, _lastGoodFinger = 0;  // of lessons
    GameState _phaseOfLesson{};
};

}  // namespace ombrik
