#pragma once

#include <atomic>

#include "platform/system/Files.h"

namespace ombrik {

// Which answers of the game server get lost. It has done what was asked.
enum class Loss { None, Some, SinceMerge };  // since accounts were merged: all, with that one

// What the game server and the devices of a player share, in the memory of all their processes.
struct World {
    std::atomic<double> Seconds = 0;  // since 1970: the clock of all. It only advances while a device plays.
    std::atomic<int> Port = 0;        // of the game server; 0 until it is there
    std::atomic<Loss> Loses = Loss::None;

    static World& Make();
};

// Is the game server, with its file in that folder, until it is killed.
[[noreturn]] void ServeAccount(World& world, const Files::Path& folder);

}  // namespace ombrik
