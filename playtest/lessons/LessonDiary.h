#pragma once

#include <map>
#include <optional>
#include <vector>

#include "common/names/TutorialId.h"
#include "framework/notifications/NotificationEvent.h"
#include "platform/core/Ref.h"

namespace ombrik {

class Hand;

// Notes when a new player has had each lesson, and how long it took.
class LessonDiary : public Object {
    DESCRIBED_CLASS(LessonDiary, Object)

public:
    LessonDiary(const Hand& hand, std::vector<TutorialId> lessons);  // `lessons`: those to be learnt
    void Watch();                                                    // call it after each frame

    bool HasLearntAll() const;
    // Call it when the lobby has presented all its news.
    void NoteLobbyVisit();

    void Forget(double seconds) { _start += seconds; }  // leaves out time that real players wouldn't spend

    // Prints the notes. Returns whether all lessons were learnt, and quickly enough. `isNew`: includes the first run.
    bool Print(bool isNew, bool isTold) const;

private:
    struct Entry {
        int Level = 0;       // the player's level when the lesson began
        double Seconds = 0;  // while the lesson showed something
        int Touches = 0;
    };
    void NoteMerge(NotificationEventData);

    const Hand& _hand;
    const std::vector<TutorialId> _lessons;
    double _start;
    std::map<TutorialId, Entry> _entries;
    std::optional<TutorialId> _current;  // the lesson that shows something now
    int _touches = 0;
    // In seconds since the start; 0 until they have happened.
    double _firstFight = 0, _firstMerge = 0, _firstWin = 0, _firstReward = 0;
    double _visitStart = -1, _longestVisit = 0;
    int _longestVisitLevel = 0;
};

}  // namespace ombrik
