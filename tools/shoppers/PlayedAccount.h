#pragma once

#include <sys/types.h>

#include <cstdio>
#include <string>
#include <vector>

#include "tools/shoppers/AccountBook.h"
#include "tools/shoppers/Device.h"
#include "tools/shoppers/World.h"

namespace ombrik {

// An account with its game server and two devices, each in a process of its own. Only one device plays at a time, for one deed,
// and all else stands still: so a seed repeats a story exactly.
class PlayedAccount {
public:
    // What the devices and the server keep is in that folder.
    PlayedAccount(Files::Path folder, int seed, double now);
    ~PlayedAccount();
    PlayedAccount(const PlayedAccount&) = delete;
    PlayedAccount& operator=(const PlayedAccount&) = delete;

    double Now() const { return _world.Seconds; }
    void Pass(double seconds);
    void LoseAnswers(Loss loss) { _world.Loses = loss; }

    void Start(int device, bool isConnected = true);
    void Kill(int device);
    bool IsRunning(int device) const { return _games[device].Id != 0; }
    void Replace(int device);  // by a new one; only the store knows the player there
    // Raises an Error if the game breaks.
    void Do(int device, Deed::Kind what, double seconds = 0);

    AccountBook Book;
    std::vector<std::string> Story;  // in words

private:
    struct Game {
        pid_t Id = 0;
        int Deeds = -1;
        std::FILE* Reports = nullptr;
    };
    void Order(int device, const Deed& deed);
    void Listen(int device);  // until it stands still again

    World& _world = World::Make();
    const Files::Path _folder;
    int _seed;
    pid_t _server;
    Game _games[2];
};

}  // namespace ombrik
