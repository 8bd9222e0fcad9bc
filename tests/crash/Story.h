#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

#include "platform/data/Random.h"
#include "tests/crash/World.h"

namespace ombrik::crash {

// Something was lost. Says what.
class Loss : public Error {
public:
    using Error::Error;
};

// One device as its story knows it: what may be on its disk.
struct DeviceState {
    Files::Path Folder;
    std::string Name;
    std::int64_t Skew = 0;
    bool HasFullDisk = false;          // now and then
    std::vector<Values> Possible{{}};  // the last that was certainly saved, and all that were begun since

    // Among the possible ones. On a full disk only the server has the records, and never what stays here.
    std::vector<Values>::iterator Find(const Values& values);
};

// A server, two devices of one player, and what happens to them.
class Story {
public:
    struct Kind {
        const char* Name;
        void (Story::*Tell)();  // raises a Loss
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
    // Ends it by force after that time; 0 lets it end by itself.
    std::vector<Report> End(const Process& process, int milliseconds);

    // Dies somewhere, or quits.
    Life WildLife(DeviceState& device);
    void Play(DeviceState& device, const Life& life);
    void PlayWildly(DeviceState& device);
    // Checks what a life found and notes what it did. Only another device's doing is a reason to load again.
    void Check(DeviceState& device, const std::vector<Report>& reports);
    // Starts with a good connection, until the server has everything. Returns what is there in the end.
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
