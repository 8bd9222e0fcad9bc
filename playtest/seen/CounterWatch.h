#pragma once

#include <map>
#include <set>
#include <string>

#include "platform/core/Event.h"

namespace ombrik {

// Notices what the lobby shows only for a moment: icons of rewards on their way, and where they arrive. Also counters that run
// back though nothing was paid: they had told of a reward before its icons flew.
class CounterWatch {
public:
    void Look();  // after each frame
    // A line of it, below what has been done since the last call.
    std::string Take();

private:
    void LookAtIcons();

    struct Reading {
        double Shown = 0, Owned = 0;
    };
    std::map<int, Reading> _readings;           // of each counter
    std::map<int, ScopedConnection> _arrivals;  // at whatever attracts icons
    std::set<std::string> _found;
};

}  // namespace ombrik
