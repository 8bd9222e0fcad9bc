/*
 * Switches between game modes by awaiting the old one's exit and handing its data to the new one's
 * entry. Updates and pauses go to whichever mode is active, and to none after a stop.
 */
#include "framework/GameModeService.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GameModeService)

Task<> GameModeService::Start(std::shared_ptr<IGameMode> gameMode) {
    try {
        // Thrown inside the try, so a missing mode is logged like other failures and the active
        // one is not exited.
        if (!gameMode) throw InvalidArgumentError("there is none.");
        IGameMode::TransitionData data;
        if (const auto active = _activeGameMode) data = co_await active->OnExit();
        // Set between exit and entry: a failed exit keeps the old mode, a failed entry leaves the
        // new one active.
        _activeGameMode = gameMode;
        co_await gameMode->OnEnter(data);
    } catch (const std::exception& error) {
        Log::Error(std::string("Game mode could not be started: ") + error.what());
        Log::Exception(std::current_exception());
    }
}

Task<> GameModeService::Stop() {
    try {
        const auto active = _activeGameMode;
        if (!active) throw InvalidOperationError("no game mode is active.");
        co_await active->OnExit();
        // A second Stop in a row therefore logs an error.
        _activeGameMode = nullptr;
    } catch (const std::exception& error) {
        Log::Error(std::string("Game mode could not be stopped: ") + error.what());
        Log::Exception(std::current_exception());
    }
}

void GameModeService::Update(float deltaTime) {
    if (const auto active = _activeGameMode) active->Update(deltaTime);
}

// Both hold the mode until it has answered, since another one may be set meanwhile.

Task<> GameModeService::Pause() {
    if (const auto active = std::dynamic_pointer_cast<IPausable>(_activeGameMode)) co_await active->Pause();
}

Task<> GameModeService::Resume() {
    if (const auto active = std::dynamic_pointer_cast<IPausable>(_activeGameMode)) co_await active->Resume();
}

}  // namespace ombrik
