#pragma once

#include <filesystem>

#include "battlefield/stage/GameStateManager.h"
#include "benchmarks/CpuTime.h"
#include "framework/BaseGameContext.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/CheatSettings.h"

namespace ombrik {

inline void Pass(int frames) {
    for (; frames > 0; --frames) {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(1.0 / 60);
    }
}

inline bool IsInLobby() {
    const auto state = GameStateManager::Instance();
    return state && state->CurrentGameState() == GameState::Pregame;
}

// Enters the lobby with a player who has won some levels.
inline void EnterLobby() {
    Log::SetPrintedLevel(LogLevel::Exception);
    Files::SetDataFolder(std::filesystem::temp_directory_path() / "ombrik-lobby-benchmark");
    Files::DeleteFolder("");
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    while (!Scenes::Find("MainScene")) Pass(1);
    GetData<GameParams>()->AnalyticsTracking = 3;
    GetData<GameVariables>()->FirstTutorial = true;
    BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
    while (GameStateManager::Instance()) Pass(1);
    while (!IsInLobby()) Pass(1);
    Pass(300);
}

inline double SecondsFor(int frames) {
    Pass(2);
    const double begin = CpuTime();
    for (int frame = 0; frame < frames; ++frame) Engine::Step(1.0 / 60);
    return CpuTime() - begin;
}

}  // namespace ombrik
