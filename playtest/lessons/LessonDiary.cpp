/*
 * Measures how fast a player gets through the lessons, and judges it. Watch notes the first fight
 * and win in each frame and samples the lesson on every sixth, while the first merge comes as a
 * notification. Times count from _start, which Forget moves on. Print compares the notes with
 * LessonPlan and, if it is to tell them, with time limits.
 */
#include "playtest/lessons/LessonDiary.h"

#include <fmt/format.h>

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/PlayerLevel.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "playtest/lessons/LessonPlan.h"
#include "playtest/lessons/LessonSight.h"
#include "playtest/players/Hand.h"

namespace ombrik {

DESCRIBE(LessonDiary)

LessonDiary::LessonDiary(const Hand& hand, std::vector<TutorialId> lessons)
    : _hand(hand), _lessons(std::move(lessons)), _start(Clock::UnscaledTime()) {
    GetNotificationService()->Subscribe(NotificationGameplay::GearMerged, this, &LessonDiary::NoteMerge);
}

void LessonDiary::NoteMerge(NotificationEventData) {
    if (_firstMerge == 0) _firstMerge = Clock::UnscaledTime() - _start;
}

void LessonDiary::Watch() {
    const auto phase = GameStateManager::Instance();
    if (!phase || NakamaManager::ReloadingGame()) return;
    const GameState state = phase->CurrentGameState();
    const double now = Clock::UnscaledTime() - _start;
    const auto note = [&](double& moment, bool hasCome) {
        // 0 stands for "not yet", so only the first time is kept.
        if (moment == 0 && hasCome) moment = now;
    };
    note(_firstFight, state == GameState::Combat);
    note(_firstWin, state == GameState::WinGame);
    // -1 means outside the lobby; 0 wouldn't do, as a visit may begin at the very start. Loading
    // the lobby belongs to the visit.
    if (state != GameState::Pregame && state != GameState::PregameLoading)
        _visitStart = -1;
    else if (_visitStart < 0)
        _visitStart = now;

    constexpr int interval = 6;  // in frames
    if (Clock::FrameCount() % interval != 0) return;
    // The reward counts as received once a run has been won and nothing is pending in the lobby
    // any more.
    note(_firstReward, _firstWin > 0 && state == GameState::Pregame &&
                           GetItemService()->Reward().GetPendingRewards().empty());
    const LessonSight sight = LessonSight::Now();
    const int touches = _hand.Touches() - std::exchange(_touches, _hand.Touches());
    // Touches since the last look belong to the lesson shown then, so this comes before _current
    // changes. If the hand goes from 9 to 12, that lesson gets 3. Its entry exists, because the
    // look that set _current also made it.
    if (_current) _entries.at(*_current).Touches += touches;
    _current = sight.TellsSomething() ? sight.Lesson : std::nullopt;
    if (!sight.Lesson) return;
    // An existing entry is left alone, so Level stays that of the first look.
    Entry& entry = _entries.try_emplace(*sight.Lesson, Entry{.Level = PlayerLevel()}).first->second;
    if (_current) entry.Seconds += interval * Hand::Frame;
}

bool LessonDiary::HasLearntAll() const { return std::ranges::all_of(_lessons, LessonPlan::HasLearnt); }

void LessonDiary::NoteLobbyVisit() {
    if (_visitStart < 0) return;
    // Forget shortens a visit in progress too, since it moves _start but not _visitStart.
    const double seconds = Clock::UnscaledTime() - _start - _visitStart;
    if (seconds <= _longestVisit) return;
    _longestVisit = seconds;
    _longestVisitLevel = PlayerLevel();
}

bool LessonDiary::Print(bool isNew, bool isTold) const {
    bool isFine = true;
    for (const TutorialId id : _lessons) {
        if (LessonPlan::HasLearnt(id)) continue;
        // An entry means that the lesson was seen but not learnt.
        fmt::print("The lesson {} {}.\n", NameOf(id), _entries.contains(id) ? "doesn't end" : "never comes");
        isFine = false;
    }
    // Without isTold the verdict rests on the lessons alone, not on the times.
    if (!isTold) return isFine;
    fmt::print("{:<22}level  seconds  touches\n", "lesson");
    for (const auto& [id, entry] : _entries)
        fmt::print("{:<22}{:>5}{:>9.0f}{:>9}\n", NameOf(id), entry.Level, entry.Seconds, entry.Touches);
    const auto say = [&](const std::string& what, double seconds, double most) {
        // 0 seconds means that it never happened, which fails as well. With a limit of 15, 14
        // passes and 16 doesn't.
        const bool isGood = seconds > 0 && seconds <= most;
        fmt::print("{:<27}{:>9.0f}{}\n", what, seconds,
                   isGood ? "" : fmt::format("  and should take at most {:.0f}", most));
        isFine &= isGood;
    };
    if (isNew) {
        say("first fight", _firstFight, 15);
        say("first merge", _firstMerge, 3 * 60);
        say("first won run", _firstWin, 6 * 60);
        say("first reward", _firstReward, 6 * 60);
    }
    if (_longestVisit > 0) say(fmt::format("longest visit, at {}", _longestVisitLevel), _longestVisit, 45);
    return isFine;
}

}  // namespace ombrik
