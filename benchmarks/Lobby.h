#pragma once

#include <filesystem>
#include <functional>

#include "battlefield/stage/GameStateManager.h"
#include "benchmarks/CpuTime.h"
#include "framework/BaseGameContext.h"
#include "framework/screens/MainMenuScreen.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/CheatSettings.h"

namespace ombrik {

inline void Pass(int frames) {
    for (; frames > 0; --frames) {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(1.0 / 60);
    }
}

template <class Condition>
void PassUntil(Condition condition) {
    for (int i = 0; i < 10'000 && !condition(); ++i) Pass(1);
    if (!condition()) throw Error("The game doesn't go on.");
}

// Prepares an empty data folder, as for a new player. Call this before EnterLobby.
inline void InstallAnew() {
    Engine::Reset();
    Log::SetPrintedLevel(LogLevel::Exception);
    Files::SetDataFolder(std::filesystem::temp_directory_path() / "ombrik-lobby-benchmark");
    Files::DeleteFolder("");
    Preferences::Reload();
}

// Enters the lobby with a player who has won some levels. `grow` may change the player's records before.
inline void EnterLobby(int wonLevels = 3, const std::function<void()>& grow = {}) {
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    PassUntil([] { return GameStateManager::Instance(); });
    GetData<GameParams>()->AnalyticsTracking = wonLevels;
    GetData<GameVariables>()->FirstTutorial = true;
    if (grow) grow();
    BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
    PassUntil([] { return !GameStateManager::Instance(); });
    PassUntil([] { return GetOpenMainMenu(); });
    Pass(300);
}

inline double SecondsFor(int frames) {
    Pass(2);
    const double begin = CpuTime();
    for (int frame = 0; frame < frames; ++frame) Engine::Step(1.0 / 60);
    return CpuTime() - begin;
}

}  // namespace ombrik
