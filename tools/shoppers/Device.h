#pragma once

#include <string>

#include "platform/system/Files.h"
#include "tools/shoppers/World.h"
#include "trials/Lives.h"

namespace ombrik {

// What happens to a device. Between two of these its game stands still.
struct Deed {
    enum class Kind {
        Grow,         // makes the account: wins some levels, and gets something to spend
        Play,         // an errand
        Touch,        // a press that does nothing
        Wait,         // for `Seconds`, without a press
        LogIn,        // with the player's address: finds his account, and keeps that
        LogInInVain,  // the same, but the server's answer gets lost
        LogInHere,    // the same, but gives it up for what this device has
        LogOut,
        DeleteAccount,
        PutAside,  // from then on nothing runs until it is taken up
        TakeUp,
        GoOn,  // unless it is put aside, its game runs while the other one is played
        Disconnect,
        Connect,
        BeginRun,  // during which no other records can be loaded
        WinRun,
    } What = Kind::Wait;
    double Seconds = 0;
};

// Starts the game of a device, does the deeds that come through that pipe, and reports, as for an AccountBook. Each ends with
// "done". Runs until it is killed.
[[noreturn]] void RunDevice(World& world, const Files::Path& folder, int seed, bool isConnected, int deeds,
                            const LifeReport& report);

}  // namespace ombrik
