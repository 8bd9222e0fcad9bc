#pragma once

#include "benchmarks/Lobby.h"

namespace ombrik {

// The lobby of a player with so many gears.
class Collector {
public:
    explicit Collector(std::int64_t gears) {
        EnterLobby(3, [gears] { FillCollection(gears); });
    }

    static void Load() { GetGearService()->OnBeforeSceneLoadAsync("").Forget(); }

private:
    NewInstallation _installation;
};

}  // namespace ombrik
