#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <string>

#include "platform/system/Files.h"

namespace ombrik::crash {

// Shared memory of all processes of a story. Its time passes in leaps, and each device has its own clock.
struct World {
    std::atomic<std::int64_t> Seconds{0};
    std::atomic<int> Port{0};
    std::atomic<bool> IsCalm{true};  // no request is lost, refused or late
    // The device that is killed at its next request; half of the time after the server has handled it.
    std::atomic<int> Victim{0};
    std::atomic<int> RequestsToLive{0};
};

// Values that are saved together: one number in each of several records, one in the file that never leaves
// the device, and one in the synchronised preferences.
struct Values {
    std::array<int, 6> Records{};
    int Local = 0;
    int Preference = 0;

    bool operator==(const Values&) const = default;
};
std::string ToText(const Values& values);

// What a device reports to its story.
struct Report {
    enum class Kind { Loaded, Begun, Saved, Sent, Moving } What;
    ombrik::crash::Values Values;
};

// The game server of a story behind a relay that loses requests and answers, refuses, and delivers some requests long
// after the device has given up. Runs until it is killed.
[[noreturn]] void Serve(World& world, const Files::Path& folder, int seed, bool isShared);

// What happens to the account at the end of a life.
enum class AccountChange { None, LogOut, KeepCurrent, KeepOther };

// One life of a device: a start of the game until it quits or dies.
struct Life {
    Files::Path Folder;
    std::string Device;
    int Seed = 0;
    int Actions = 0;           // with 0 it only loads, sends what is waiting, and ends
    std::int64_t Skew = 0;     // seconds by which the device's clock is wrong
    bool IsOnline = true;      // at the start
    bool IsIdle = false;       // doesn't change any values
    bool HasFullDisk = false;  // some writes fail
    AccountChange Change = AccountChange::None;
    int WritesToLive = 0;  // killed at this write to the disk; 0: never
};
[[noreturn]] void Live(World& world, const Life& life, int reports);

}  // namespace ombrik::crash
