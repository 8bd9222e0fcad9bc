#pragma once

#include "platform/data/DateTime.h"

namespace ombrik {

// The clock of a player's device. Between two lives pass seconds, hours or days, so that each begins at another time,
// sometimes while the tower is open. Sometimes the clock is wrong: by a year, by a day ahead or by an hour back.
class LifeClock {
public:
    // The lives of a player have successive numbers. From here on the clock advances with the game's frames.
    explicit LifeClock(int life);
    explicit LifeClock(DateTime start);  // it is right
    ~LifeClock();

    DateTime Now() const;
    bool IsRight() const { return _isRight; }
    void Jump(TimeSpan span) { _start += span, _isRight = false; }

private:
    DateTime _start;
    bool _isRight = true;
};

}  // namespace ombrik
