#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

namespace ombrik {

// Where the walk through the lobby stops: the name of a class, and how a player gets to see it.
struct LobbyStop {
    std::string Name;
    std::function<void()> Open;
    double SettlesAfter = 2;
    bool IsInMotion = false;      // things come from beyond the edges: only for the pictures
    std::function<void()> Leave;  // takes back what others shall not see; may be empty
};
std::vector<LobbyStop> LobbyStops();

// The classes of some folders that a player sees by themselves.
std::set<std::string> ClassesThatNeedAStop();

}  // namespace ombrik
