#pragma once

#include <atomic>

#include "platform/system/Files.h"

namespace ombrik {

// What the game server and the devices of a player share, in the memory of all their processes.
struct World {
    std::atomic<double> Seconds = 0;  // since 1970: the clock of all. It only advances while a device plays.
    std::atomic<int> Port = 0;        // of the game server; 0 until it is there
    std::atomic<bool> LosesAnswers = false;  // some of those of the server, which has done what was asked

    static World& Make();
};

// Is the game server, with its file in that folder, until it is killed.
[[noreturn]] void ServeAccount(World& world, const Files::Path& folder);

}  // namespace ombrik
