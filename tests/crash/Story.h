#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

#include "platform/data/Random.h"
#include "tests/crash/World.h"

namespace ombrik::crash {

// Values were lost. The message says which.
class Loss : public Error {
public:
    using Error::Error;
};

// What the story knows about a device: which values can be on its disk.
struct DeviceState {
    Files::Path Folder;
    std::string Name;
    std::int64_t Skew = 0;
    bool HasFullDisk = false;          // some writes fail
    std::vector<Values> Possible{{}};  // the last values that are certainly saved, and all newer ones

    // Searches the possible values. If the disk was full, those count too that the server has, without the
    // ones that stay on the device.
    std::vector<Values>::iterator Find(const Values& values);
};

// A server, two devices of one player, and what happens to them.
class Story {
public:
    struct Kind {
        const char* Name;
        void (Story::*Tell)();  // raises a Loss if something is wrong
        bool IsOneAccount = true;
    };
    static const std::vector<Kind> Kinds;

    Story(const Kind& kind, int seed, World& world, Files::Path folder);
    ~Story();

    int Lives() const { return _lives; }

private:
    void PlayAlone();
    void PlayOnAFullDisk();
    void TakeTurns();
    void PlayTogether();
    void LookAtTheOther();
    void LoseTheJournal();
    void DamageAFile();
    void DamagePreferences();
    void LogOut();
    void Merge();

    struct Process {
        pid_t Id;
        int Reports;
    };
    Process Begin(const Life& life);
    // Kills the process after that time, or with 0 waits for its end. Returns its reports.
    std::vector<Report> End(const Process& process, int milliseconds);

    // A random life, which may end with a crash.
    Life WildLife(DeviceState& device);
    void Play(DeviceState& device, const Life& life);
    void PlayWildly(DeviceState& device);
    // Checks the values that a life has found, and notes those that it has made. A reload is only right if
    // another device has changed something.
    void Check(DeviceState& device, const std::vector<Report>& reports);
    // Lets the device run with a good connection until everything is on the server, and returns its values.
    Values Settle(DeviceState& device);
    void ExpectOn(DeviceState& device, const Values& expected);

    World& _world;
    Files::Path _folder;
    Random _random;
    int _seed;
    int _lives = 0;
    pid_t _server;
    DeviceState _first;
    DeviceState _second;
};

}  // namespace ombrik::crash
