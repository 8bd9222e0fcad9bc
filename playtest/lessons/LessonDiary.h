#pragma once

#include <map>
#include <optional>
#include <vector>

#include "common/names/TutorialId.h"
#include "framework/notifications/NotificationEvent.h"
#include "platform/core/Ref.h"

namespace ombrik {

class Hand;

// Notes what a new player has learnt: when, and how long it has held him.
class LessonDiary : public Object {
    DESCRIBED_CLASS(LessonDiary, Object)

public:
    LessonDiary(const Hand& hand, std::vector<TutorialId> lessons);  // which he is to learn
    void Watch();                                                    // after each frame

    bool HasLearntAll() const;
    // What the lobby presents by itself is over.
    void NoteLobbyVisit();

    void Forget(double seconds) { _start += seconds; }  // that just passed in a way that no player sees

    // Returns whether he has learnt all, and quickly. `isNew` tells of his first run too.
    bool Print(bool isNew, bool isTold) const;

private:
    struct Entry {
        int Level = 0;       // when it began
        double Seconds = 0;  // in which it had something to say
        int Touches = 0;
    };
    void NoteMerge(NotificationEventData);

    const Hand& _hand;
    const std::vector<TutorialId> _lessons;
    double _start;
    std::map<TutorialId, Entry> _entries;
    std::optional<TutorialId> _current;  // that has something to say
    int _touches = 0;
    // Moments in seconds from the start; 0 until they come.
    double _firstFight = 0, _firstMerge = 0, _firstWin = 0, _firstReward = 0;
    double _visitStart = -1, _longestVisit = 0;
    int _longestVisitLevel = 0;
};

}  // namespace ombrik
