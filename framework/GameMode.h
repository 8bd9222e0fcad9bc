#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/IService.h"

namespace ombrik {

// The settings with which a mode is created.
class IGameModeSettings {
public:
    virtual ~IGameModeSettings() = default;
};
class NullGameModeSettings : public IGameModeSettings {};

// What a mode hands to the next one.
class IGameModeTransitionData {
public:
    virtual ~IGameModeTransitionData() = default;
};
class NullGameModeData : public IGameModeTransitionData {};

// A sub-service of a game mode, which is started, updated and ended with the mode.
class IGameModeService : public IService {
public:
    virtual Task<> OnEnter() = 0;
    virtual Task<> OnExit() = 0;
};

// A mode of the framework: entered with what the one before hands over, ticked while it is active. (The lobby
// and the runs are switched by ModeManager, not here.)
class IGameMode : public IInitializable, public IUpdate {
public:
    using TransitionData = std::shared_ptr<IGameModeTransitionData>;

    virtual std::string Name() const = 0;
    virtual bool IsRunning() const = 0;  // from its entry to its exit
    virtual const std::vector<Ref<IGameModeService>>& Subservices() const = 0;
    virtual Task<> OnEnter(TransitionData data) = 0;
    virtual Task<TransitionData> OnExit() = 0;
};

// Passes all that happens to it on to its sub-services.
class BaseGameMode : public IGameMode, public IPausable {
public:
    explicit BaseGameMode(std::shared_ptr<IGameModeSettings> settings = nullptr)
        : _settings(std::move(settings)) {}

    const std::shared_ptr<IGameModeSettings>& Settings() const { return _settings; }
    bool IsRunning() const override { return _isRunning; }
    const std::vector<Ref<IGameModeService>>& Subservices() const override { return _subservices; }
    // The first sub-service of exactly that class, or null.
    template <class T>
    Ref<T> GetGameModeService() const {
        for (const auto& service : _subservices) {
            const IGameModeService& candidate = *service;
            if (typeid(candidate) == typeid(T)) return service.template As<T>();
        }
        return nullptr;
    }

    // A failure is logged; the next call tries again.
    Task<> InitializeAsync() override;
    Task<> InitializeAsync(std::shared_ptr<IInitializeData> data);
    bool IsInitialized() const override { return _isInitialized; }

    Task<> OnEnter(TransitionData data) override;
    Task<TransitionData> OnExit() override;
    void Update(float deltaTime) override;
    Task<> Pause() override;
    Task<> Resume() override;

protected:
    std::vector<Ref<IGameModeService>> _subservices;
    TransitionData _gameModeData = std::make_shared<NullGameModeData>();
    std::shared_ptr<IInitializeData> _initializeData;

private:
    std::shared_ptr<IGameModeSettings> _settings;
    bool _isInitialized = false;
    bool _isRunning = false;
};

class NullGameMode : public BaseGameMode {
public:
    NullGameMode() : BaseGameMode(std::make_shared<NullGameModeSettings>()) {}
    std::string Name() const override { return "NullGameMode"; }
};

// Active from the end of start-up on.
class MainMenuGameMode : public BaseGameMode {
public:
    std::string Name() const override { return "MainMenuGameMode"; }
};

}  // namespace ombrik
