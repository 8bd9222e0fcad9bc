#pragma once

#include <string>

#include "playtest/lessons/LessonSight.h"
#include "playtest/players/Hand.h"

namespace ombrik {

// What a player does while a lesson runs: he reads, presses the button of the speech box, taps where the fingertip is on the
// screen, and drags from where the finger on the board starts to where it ends. A finger that points wrongly leaves him standing.
class Pupil {
public:
    explicit Pupil(const Hand& hand) : _hand(hand) {}

    // Does the next thing that the lesson asks for, or waits with it. Returns false when it leaves the player alone.
    bool Follow();
    // No lesson runs, or it has had nothing to say for a moment.
    bool IsFree() const;

    std::function<void()> LessonShows;  // called when he is about to do what it shows; may be empty

private:
    void LookAround() const;
    void Read(const std::string& text);
    void Tap(Vec2 place);
    void FollowOnBoard();
    void Repeat(Vec2 place);

    const Hand& _hand;
    std::string _text;  // the last one that he has read
    Vec2 _lastPlace;
    int _repetitions = 0;
    double _idle = 0;  // seconds
    std::optional<TutorialId> _lesson;
    double _lastWord = 0;  // of that lesson: when
};

}  // namespace ombrik
