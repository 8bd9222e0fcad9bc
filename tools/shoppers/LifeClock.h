#pragma once

#include "platform/data/DateTime.h"

namespace ombrik {

// The clock of a player's device. Between two of his lives pass seconds, hours or days, so each begins at another time: some in
// the weeks in which the tower is open. Now and then the clock is wrong: by a year, by a day ahead or an hour back.
class LifeClock {
public:
    // Each life has a number: those of a player follow each other. The clock runs with the game's frames from now on.
    explicit LifeClock(int life);
    ~LifeClock();

    DateTime Now() const;
    bool IsRight() const { return _isRight; }
    void Jump(TimeSpan span) { _start += span, _isRight = false; }

private:
    DateTime _start;
    bool _isRight = true;
};

}  // namespace ombrik
