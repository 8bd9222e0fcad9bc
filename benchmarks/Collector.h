#pragma once

#include "framework/screens/MainMenuScreen.h"
#include "items/gears/GearService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"

namespace ombrik {

// The collection's page in the scene Treasury.
class Collector {
public:
    explicit Collector(std::int64_t gears) {
        Engine::Reset();
        Log::SetPrintedLevel(LogLevel::Exception);
        Files::SetDataFolder(std::filesystem::temp_directory_path() / "ombrik-items-benchmark");
        Files::DeleteFolder("");
        Scenes::Load("Treasury");
        while (!GetOpenMainMenu()) Step();
        for (int frame = 0; frame < 100; ++frame) Step();  // until the first gears are there

        const auto save = GetData<GearData>();
        const auto& kinds = GetGearService()->GearSettings;
        while (std::ssize(save->Gears) < gears) {
            const auto gear = std::make_shared<GearSerializer>();
            gear->Id = static_cast<int>(kinds[save->Gears.size() % kinds.size()]->Id);
            gear->Level = gear->Rank = 1;
            save->Add(gear);
        }
        Load();
        GetOpenMainMenu()->SimulateClickOnTab(TabId::CustomGears, false);
        for (int frame = 0; frame < 300; ++frame) Step();  // until everything is saved
    }
    ~Collector() {
        Engine::Reset();
        Files::DeleteFolder("");
    }

    static void Load() { GetGearService()->OnBeforeSceneLoadAsync("").Forget(); }

private:
    static void Step() {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(1.0 / 60);
    }
};

}  // namespace ombrik
