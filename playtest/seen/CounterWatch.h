#pragma once

#include <map>
#include <set>
#include <string>

namespace ombrik {

// Notices counters of the lobby that run back though nothing was paid: they had told of a reward before its icons flew.
class CounterWatch {
public:
    void Look();  // after each frame
    // A line for each, since the last call.
    std::string Take();

private:
    struct Reading {
        double Shown = 0, Owned = 0;
    };
    std::map<int, Reading> _readings;  // of each counter
    std::set<std::string> _found;
};

}  // namespace ombrik
