#include "framework/GameModeService.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GameModeService)

Task<> GameModeService::Start(std::shared_ptr<BaseGameMode> gameMode) {
    try {
        BaseGameMode::TransitionData data;
        if (const auto active = _activeGameMode) data = co_await active->OnExit();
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
        _activeGameMode = nullptr;
    } catch (const std::exception& error) {
        Log::Error(std::string("Game mode could not be stopped: ") + error.what());
        Log::Exception(std::current_exception());
    }
}

void GameModeService::Update(float deltaTime) {
    if (const auto active = _activeGameMode) active->Update(deltaTime);
}

Task<> GameModeService::Pause() { return _activeGameMode ? _activeGameMode->Pause() : Task<>::Completed(); }

Task<> GameModeService::Resume() { return _activeGameMode ? _activeGameMode->Resume() : Task<>::Completed(); }

}  // namespace ombrik
