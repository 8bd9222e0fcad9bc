/*
 * Brings the whole game from an empty data folder to its home page, for benchmarks that need a
 * real lobby. A NewInstallation has to be created first and to outlive everything else, since it
 * empties the data folder and resets the engine at both ends. EnterLobby then boots the game,
 * changes the player's records and restarts it, while Pass and PassUntil drive the frames.
 * SecondsFor measures frames once the game stands. Engine, files, preferences and display are
 * global, so there can be one such game at a time.
 */
#pragma once

#include <filesystem>
#include <functional>

#include "battlefield/stage/GameStateManager.h"
#include "benchmarks/CpuTime.h"
#include "framework/BaseGameContext.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/CheatSettings.h"

namespace ombrik {

// Gives work pending for the main thread a millisecond before each frame. Timed loops call
// Engine::Step directly, so that this wait isn't measured.
inline void Pass(int frames) {
    for (; frames > 0; --frames) {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(1.0 / 60);
    }
}

// Gives up after 10,000 frames, about 167 seconds of game time. The condition is asked before each
// frame and once more at the end, so it mustn't change anything; if it holds already, no frame
// passes.
template <class Condition>
void PassUntil(Condition condition) {
    for (int i = 0; i < 10'000 && !condition(); ++i) Pass(1);
    if (!condition()) throw Error("The game doesn't go on.");
}

// The game as it is on a new device, with a data folder of its own, until the benchmark ends.
class NewInstallation {
public:
    NewInstallation() {
        Engine::Reset();
        Log::SetPrintedLevel(LogLevel::Exception);
        // Must come before the deletion, which would otherwise empty the data folder that was set
        // before. Preferences are read again last, so that none of the old ones stay in memory.
        Files::SetDataFolder(std::filesystem::temp_directory_path() / "ombrik-benchmark");
        Files::DeleteFolder("");
        Preferences::Reload();
    }
    ~NewInstallation() {
        // The engine goes first, so that no running game still uses the files when they are
        // deleted.
        Engine::Reset();
        Files::DeleteFolder("");
        Display::Close();
    }
    // The destructor of a copy would delete the data while the first one is still in use.
    NewInstallation(const NewInstallation&) = delete;
    NewInstallation& operator=(const NewInstallation&) = delete;
};

// Gives the player more gears, of all kinds, until there are so many.
inline void FillCollection(std::int64_t count) {
    const auto save = GetData<GearData>();
    const auto& kinds = GetGearService()->GearSettings;
    while (std::ssize(save->Gears) < count) {
        const auto gear = std::make_shared<GearSerializer>();
        // Goes round the kinds by the number of gears owned: with 5 kinds, the eighth gear is of
        // kind 7 % 5 = 2. There must be at least one kind. A save that has enough gears stays as
        // it is.
        gear->Id = static_cast<int>(kinds[save->Gears.size() % kinds.size()]->Id);
        gear->Level = gear->Rank = 1;
        save->Add(gear);
    }
}

// Enters the lobby with a player who has won some levels. `grow` may change the player's records before.
inline void EnterLobby(int wonLevels = 3, const std::function<void()>& grow = {}) {
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    PassUntil([] { return GameStateManager::Instance(); });
    // The records change only when the first stage stands, and the restart below begins the game
    // anew with them.
    GetData<GameParams>()->AnalyticsTracking = wonLevels;
    GetData<GameVariables>()->FirstTutorial = true;
    if (grow) grow();
    BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
    // The stage has to be gone before the menu is waited for.
    PassUntil([] { return !GameStateManager::Instance(); });
    PassUntil([] { return GetOpenMainMenu(); });
    Pass(300);
}

inline double SecondsFor(int frames) {
    // Two frames outside the measurement take up what the caller has just changed.
    Pass(2);
    const double begin = CpuTime();
    for (int frame = 0; frame < frames; ++frame) Engine::Step(1.0 / 60);
    return CpuTime() - begin;
}

}  // namespace ombrik
