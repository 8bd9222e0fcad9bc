#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

namespace ombrik {

class PlayedGame;

// A stop of the walk through the lobby: the name of the class to look at, and how to open it.
struct LobbyStop {
    std::string Name;
    std::function<void()> Open;
    double SettlesAfter = 2;
    bool IsInMotion = false;      // parts move in from beyond the edges, so it isn't searched for faults
    std::function<void()> Leave;  // undoes changes that would affect other stops; may be empty
};
std::vector<LobbyStop> LobbyStops();  // these together:
std::vector<LobbyStop> HomeStops();
std::vector<LobbyStop> CollectionStops();
std::vector<LobbyStop> ShopStops();

void CloseAllPopups(PlayedGame& game);

// The classes of the lobby's screens and popups, each of which needs a stop.
std::set<std::string> ClassesThatNeedAStop();

}  // namespace ombrik
