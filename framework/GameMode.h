#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/IService.h"

namespace ombrik {

// What a mode hands to the next one.
class IGameModeTransitionData {
public:
    virtual ~IGameModeTransitionData() = default;
};
class NullGameModeData : public IGameModeTransitionData {};

// Follows its game mode through its life.
class IGameModeService : public IService {
public:
    virtual Task<> OnEnter() = 0;
    virtual Task<> OnExit() = 0;
};

// A mode of the framework: entered with what the one before hands over, ticked while it is active. (The lobby
// and the runs are switched by ModeManager, not here.)
class BaseGameMode : public IInitializable, public IUpdate, public IPausable {
public:
    using TransitionData = std::shared_ptr<IGameModeTransitionData>;

    virtual std::string Name() const = 0;
    const std::vector<Ref<IGameModeService>>& Subservices() const { return _subservices; }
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
    bool IsInitialized() const override { return _isInitialized; }

    virtual Task<> OnEnter(TransitionData data);
    virtual Task<TransitionData> OnExit();
    void Update(float deltaTime) override;
    Task<> Pause() override;
    Task<> Resume() override;

protected:
    std::vector<Ref<IGameModeService>> _subservices;
    TransitionData _gameModeData = std::make_shared<NullGameModeData>();

private:
    bool _isInitialized = false;
};

class NullGameMode : public BaseGameMode {
public:
    std::string Name() const override { return "NullGameMode"; }
};

// Active from the end of start-up on.
class MainMenuGameMode : public BaseGameMode {
public:
    std::string Name() const override { return "MainMenuGameMode"; }
};

}  // namespace ombrik
