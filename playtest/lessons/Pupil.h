#pragma once

#include <string>

#include "playtest/lessons/LessonSight.h"
#include "playtest/players/Hand.h"

namespace ombrik {

// A player during a lesson: reads, presses the button of the speech box, taps where a finger points, and drags where a
// finger moves on the board. If a finger points at the wrong place, the lesson doesn't go on.
class Pupil {
public:
    explicit Pupil(const Hand& hand) : _hand(hand) {}

    // Does the next thing that the lesson shows, or waits. Returns false if the lesson shows nothing to do.
    bool Follow();
    // Whether no lesson runs, or the lesson has shown nothing for a moment.
    bool IsFree() const;

    std::function<void()> LessonShows;  // called before the player follows a lesson; may be empty

private:
    void LookAround() const;
    void Read(const std::string& text);
    void Tap(Vec2 place);
    void FollowOnBoard();
    void Repeat(Vec2 place);

    const Hand& _hand;
    std::string _text;  // the last text that was read
    Vec2 _lastPlace;
    int _repetitions = 0;
    double _idle = 0;  // seconds
    std::optional<TutorialId> _lesson;
    double _lastWord = 0;  // when that lesson last showed something
};

}  // namespace ombrik
