/*
 * Drives a mode's sub-services one after another in list order, each awaited before the next.
 * Updates and pauses reach just those that implement the matching interface.
 */
#include "framework/GameMode.h"

#include "platform/core/Log.h"

namespace ombrik {

Task<> BaseGameMode::InitializeAsync() {
    if (_isInitialized) co_return;
    try {
        for (const auto& service : _subservices) co_await service->InitializeAsync();
        // Set after the last sub-service has succeeded. After a failure the next call begins again
        // with the first one, including those already initialised.
        _isInitialized = true;
    } catch (const std::exception& error) {
        Log::Error(std::string("Error initializing game mode: ") + error.what());
        Log::Exception(std::current_exception());
    }
}

Task<> BaseGameMode::InitializeAsync(std::shared_ptr<IInitializeData> data) {
    _initializeData = std::move(data);
    return InitializeAsync();
}

Task<> BaseGameMode::OnEnter(TransitionData data) {
    _isRunning = true;
    // Kept for OnExit, which returns the same data unless a derived class has replaced it.
    _gameModeData = std::move(data);
    for (const auto& service : _subservices) co_await service->OnEnter();
}

Task<BaseGameMode::TransitionData> BaseGameMode::OnExit() {
    for (const auto& service : _subservices) co_await service->OnExit();
    // Cleared last, so the mode still counts as running while its sub-services exit.
    _isRunning = false;
    co_return _gameModeData;
}

void BaseGameMode::Update(float deltaTime) {
    for (const auto& service : _subservices) {
        if (const auto update = service.As<IUpdate>()) update->Update(deltaTime);
    }
}

Task<> BaseGameMode::Pause() {
    for (const auto& service : _subservices) {
        if (const auto pausable = service.As<IPausable>()) co_await pausable->Pause();
    }
}

Task<> BaseGameMode::Resume() {
    for (const auto& service : _subservices) {
        if (const auto pausable = service.As<IPausable>()) co_await pausable->Resume();
    }
}

}  // namespace ombrik
