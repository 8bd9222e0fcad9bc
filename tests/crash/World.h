#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <string>

#include "platform/system/Files.h"

namespace ombrik::crash {

// What the processes of one story share. The true time passes in leaps; devices have clocks of their own.
struct World {
    std::atomic<std::int64_t> Seconds{0};
    std::atomic<int> Port{0};
    std::atomic<bool> IsCalm{true};  // no request is lost, refused or late
    // Ends that device at this request; half of the time the server has answered it already.
    std::atomic<int> Victim{0};
    std::atomic<int> RequestsToLive{0};
};

// What is saved together: one number in each of some records, one in the file that never leaves the device, and one in the
// preferences that travel along.
struct Values {
    std::array<int, 6> Records{};
    int Local = 0;
    int Preference = 0;

    bool operator==(const Values&) const = default;
};
std::string ToText(const Values& values);

// What a device tells its story before it dies.
struct Report {
    enum class Kind { Loaded, Begun, Saved, Sent, Moving } What;
    ombrik::crash::Values Values;
};

// The game server of a story behind a relay that loses requests and answers, refuses, and delivers some requests long
// after the device has given up. Runs until it is killed.
[[noreturn]] void Serve(World& world, const Files::Path& folder, int seed, bool isShared);

// What a player may do with the account at the end of a life, and with the one of the other device.
enum class AccountChange { None, LogOut, KeepCurrent, KeepOther };

// One life of a device: a start of the game until it quits or dies.
struct Life {
    Files::Path Folder;
    std::string Device;
    int Seed = 0;
    int Actions = 0;           // a life without any only looks, sends what there is and ends
    std::int64_t Skew = 0;     // of the device's clock
    bool IsOnline = true;      // at the start
    bool IsIdle = false;       // changes nothing
    bool HasFullDisk = false;  // now and then
    AccountChange Change = AccountChange::None;
    int WritesToLive = 0;  // ends at this step on the disk; 0: never
};
[[noreturn]] void Live(World& world, const Life& life, int reports);

}  // namespace ombrik::crash
