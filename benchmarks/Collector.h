#pragma once

#include "benchmarks/Lobby.h"

namespace ombrik {

// The collection's page in the scene Treasury.
class Collector {
public:
    explicit Collector(std::int64_t gears) {
        Scenes::Load("Treasury");
        PassUntil([] { return GetOpenMainMenu(); });
        Pass(100);  // until the first gears are there
        FillCollection(gears);
        Load();
        GetOpenMainMenu()->SimulateClickOnTab(TabId::CustomGears, false);
        Pass(300);  // until everything is saved
    }

    static void Load() { GetGearService()->OnBeforeSceneLoadAsync("").Forget(); }

private:
    NewInstallation _installation;
};

}  // namespace ombrik
